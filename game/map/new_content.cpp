#include "game/map/new_content.h"

#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/foundation/localization.h"
#include "game/map/map_controller.h"

COMPONENT(Pane_NewContent)

namespace {
struct Announcement {
    const char *title, *say, *picture;
    void (Map_Controller::*go)(); ///< opens the new place; if null, the window has only an OK button
};
constexpr Announcement Announcements[] = {{"NEW_LIBRARY", "NEW_LIBRARY_INFO", "picture:library", &Map_Controller::OnClickButtonLibrary},
                                          {"NEW_CINEMA", "NEW_CINEMA_INFO", "picture:cinema", &Map_Controller::OnClickButtonCinema},
                                          {"NEW_ARENA", "NEW_ARENA_INFO", "picture:match", &Map_Controller::OnClickButtonArena},
                                          {"NEW_LAUNCHPAD", "NEW_LAUNCHPAD_INFO", "picture:launchpad", nullptr}};
}

Pane_NewContent* Pane_NewContent::Load(Transform& parent) {
    SceneObject* made = Templates::Make("pane_new_content", &parent);
    return made ? made->Get<Pane_NewContent>() : nullptr;
}

void Pane_NewContent::Show(NewContent kind) {
    const Announcement& about = Announcements[size_t(kind)];
    Title->SetText(Localizator::ByKey(about.title));
    Say->SetText(Localizator::ByKey(about.say));
    Picture->SetPicture(about.picture);
    Close->SetText(Localizator::ByKey(about.go ? "LATER" : "OK"));
    Ok->SetText(Localizator::ByKey("GO"));
    btnOk->Object().SetActive(about.go != nullptr);
    if (!about.go) btnClose->Get<Box>()->style = "act"; // highlighted, since it's the only button
    btnClose->onClick.Add(*this, [this] { Hide(); });
    btnOk->onClick.Add(*this, [this, go = about.go] {
        Hide();
        (Map_Controller::Instance()->*go)();
    });
    AnimPanel::Show();
}
