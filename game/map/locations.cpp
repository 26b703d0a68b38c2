#include "game/map/locations.h"

#include "engine/core/text.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/data/config/levels.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/progress.h"
#include "game/map/map_controller.h"
#include "game/ui/pictures.h"

COMPONENT(Map_UI_Locations_Button)
COMPONENT(Map_UI_Locations)

void Map_UI_Locations_Button::OnCreated() {
    Get<Button>()->onClick.Add(*this, [this] { OnPress(LocationID); });
}

void Map_UI_Locations_Button::ReInit() {
    const auto* country = FindRow(LevelsConfig::Instance().Packs, [this](const auto& pack) { return pack.Pack == LocationID; });
    Object().SetActive(country != nullptr);
    if (!country) return;
    int won = 0, possible = 0;
    for (const auto& level : country->Levels) {
        if (level.type == LevelsConfig::LevelClass::Types::Arena) continue; // arenas have no stars
        possible += int(level.Stages.size());
        if (const auto saved = Progress::levels().GetLevel(LocationID, level.Level)) won += saved->StarsCurrent;
    }
    const auto first = Progress::levels().GetLevel(LocationID, country->Levels.front().Level);
    StateAnimator->SetBool("is_UNLOCKED", first && !first->Locked);
    TxtStars->SetText(Format("{} {}/{}", Pictures::TextTag("star"), won, possible));
}

void Map_UI_Locations_Button::ShowFocus(int packInView) { Get<Box>()->style = packInView == LocationID ? "selected" : "plain"; }

void Map_UI_Locations::OnCreated() {
    for (auto* button : Object().GetAllInChildren<Map_UI_Locations_Button>())
        button->OnPress.Add(*this, [](int pack) { Map_Controller::Instance()->TurnToCountry(pack); });
}

void Map_UI_Locations::Show() {
    for (auto* button : Object().GetAllInChildren<Map_UI_Locations_Button>()) button->ReInit();
    AnimPanel::Show();
}

void Map_UI_Locations::OnFrame() {
    const int pack = Map_Controller::Instance()->Planet->LevelInView().Pack;
    for (auto* button : Object().GetAllInChildren<Map_UI_Locations_Button>()) button->ShowFocus(pack);
}
