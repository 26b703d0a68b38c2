#include "game/ui/icon_values.h"

#include "engine/scene/scenes.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/ui/pictures.h"
#include "game/ui/user_views.h"

COMPONENT(UIItemCount)
COMPONENT(ItemIcoValue)

void UIItemCount::SetCount(const std::string& count) { _txtCount->SetText(count); }
void UIItemCount::SetSprite(std::string picture) { Pictures::Show(*_img, picture); }

void ItemIcoValue::SetIco(std::string picture) {
    Pictures::Show(*_ico, picture);
    const float scale = _ico->IsModel() ? 1.35f : 1;
    _ico->GetTransform().SetLocalScale({scale, scale, 1});
}
UserAvatar& ItemIcoValue::MakeAvatar() {
    auto& avatar = *Templates::Make("ui/avatar", &_ico->GetTransform())->Get<UserAvatar>();
    const float scale = _ico->size.x / avatar.Get<Widget>()->size.x;
    avatar.GetTransform().SetLocalScale({scale, scale, 1});
    return avatar;
}
void ItemIcoValue::SetAvatar(const std::string& picture) { MakeAvatar().Show(picture, {}); }
void ItemIcoValue::SetFrame(const std::string& color, const std::string& avatar) {
    UserAvatar& shown = MakeAvatar();
    shown.Show(avatar, color);
    shown.EmphasizeFrame();
}
void ItemIcoValue::SetText(const std::string& text) { _txt->SetText(text); }
