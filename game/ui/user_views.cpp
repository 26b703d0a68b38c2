#include "game/ui/user_views.h"

#include "game/ui/pictures.h"

COMPONENT(UserAvatar)
COMPONENT(UserPanel)

void UserAvatar::Show(const std::string& picture, const std::string& frameColor) {
    Pictures::Show(*Picture, picture);
    Color color;
    Frame->edgeColor = ParseValue(color, frameColor) ? std::optional(color) : std::nullopt;
}

void UserPanel::OnCreated() {
    if (_btn) _btn->onClick.Add(*this, [this] { onClick(); });
}
void UserPanel::UpdateVisual() {
    if (_avatar) _avatar->Show(*_userData);
    _txtName->SetText(_userData->Name());
}
