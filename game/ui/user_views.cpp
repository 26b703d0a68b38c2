#include "game/ui/user_views.h"

#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/ui/pictures.h"

COMPONENT(UserAvatar)
COMPONENT(UserPanel)

void UserAvatar::OnCreated() {
    const float size = Get<Widget>()->size.x, inside = 0.04f * size;
    Frame->radius = Ground->radius = 0.22f * size;
    Frame->edge = 0.06f * size;
    Ground->offset = Picture->offset = {inside, inside};
}
void UserAvatar::Show(const std::string& picture, const std::string& frameColor) {
    Pictures::Show(*Picture, picture);
    Color color;
    Frame->edgeColor = ParseValue(color, frameColor) ? std::optional(color) : std::nullopt;
}
void UserAvatar::EmphasizeFrame() {
    Ground->opacity = 0;
    Picture->opacity = 0.4f;
    Frame->edge *= 2;
}

void UserPanel::OnCreated() {
    if (_btn) _btn->onClick.Add(*this, [this] { onClick(); });
}
void UserPanel::UpdateVisual() {
    _avatar->Show(*_userData);
    _txtName->SetTypedText(_userData->Name());
}
