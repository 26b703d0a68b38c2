#include "game/garage/unboxing/take_panel.h"

#include "engine/scene/scenes.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/foundation/localization.h"
#include "game/ui/equipment_views.h"
#include "game/ui/pictures.h"

COMPONENT(GiftBoxes_UI_TakePanel)
COMPONENT(PanelRewardUnboxingEquipmentName)

void GiftBoxes_UI_TakePanel::OnCreated() {
    for (Button* button : {BtnTake.Get(), TapZone_Btn.Get()}) button->onClick.Add(*this, [this] { onTake(); });
}

void GiftBoxes_UI_TakePanel::Show() {
    GridResources->DestroyChildren();
    FitTaken();
    SetControls(false, false);
    SetMoreLeft(0);
    Panel::Show();
}

void GiftBoxes_UI_TakePanel::SetControls(bool button, bool anywhere) {
    BtnTake->Object().SetActive(button);
    TapZone_Btn->Object().SetActive(anywhere);
}

void GiftBoxes_UI_TakePanel::SetMoreLeft(int count) {
    Text_X_MoreLeft->Object().SetActive(count > 0);
    Text_X_MoreLeft->SetText(Localizator::ByKey("* MORE LEFT", std::to_string(count)));
}

void GiftBoxes_UI_TakePanel::AddTaken(const Reward& reward) {
    SceneObject* tile = Templates::Make("rewards/taken", GridResources.Get());
    if (!tile) return;
    auto& image = *tile->Find("Picture")->Get<Image>();
    const std::string picture = Rewards::PictureOf(reward);
    Pictures::Show(image, picture);
    if (picture.starts_with("model:")) image.size = {142, 142};
    const bool isItem = reward.type == Reward::Type::Equipment;
    if (isItem) tile->Get<RewardTile>()->Insert({reward.equipment, reward.id, reward.tier});
    const std::string amount = isItem && reward.count < 2 ? "" : "×" + std::to_string(reward.count);
    const bool isCard = reward.type == Reward::Type::Card_UPG_Car; // a card has the same picture as its car
    tile->Find("Amount")->Get<Text>()->SetText(isCard ? "<icon=id-card> " + amount : amount);
    tile->Get<Animator>()->SetTrigger(AnimatorParams::IsOn);
    FitTaken();
}

void GiftBoxes_UI_TakePanel::FitTaken() {
    constexpr int InLine = 8, InSmallLine = 12;
    constexpr float Gap = 16, Tile = 160 + Gap;
    const int count = GridResources->ChildCount(), line = count > InLine ? InSmallLine : InLine;
    const Vec2 size = {float(line) * Tile, float((count + line - 1) / line) * Tile - Gap};
    const float scale = float(InLine) / float(line);
    GridResources->Object().Get<Widget>()->size.x = size.x;
    GridResources->SetLocalScale(Vec3::One() * scale);
    GridResources->SetLocalPosition({size.x * (scale - 1) / 2, size.y * (scale - 1) / 2, 0}); // keeps the lower left corner in place
}

void PanelRewardUnboxingEquipmentName::ReInit(const Reward& reward) {
    const bool isItem = reward.type == Reward::Type::Equipment;
    std::string name;
    if (isItem) {
        if (const auto* row = EquipmentsManager::GetAbstractEquipmentBy(reward.equipment, reward.id)) name = row->Name;
        Pictures::Show(*_kind, EquipmentsManager::GetEquipmentIco(reward.equipment));
        _tier->count = reward.tier;
        _item->style = "tier" + std::to_string(reward.tier);
    } else if (reward.type == Reward::Type::Car || reward.type == Reward::Type::Card_UPG_Car) {
        if (const auto* row = CarsData::Instance().GetCarData(reward.id)) name = row->Name;
    }
    _txtName->SetText(Localizator::ByKey(name));
    _item->Object().SetActive(isItem);
    SwitchTo(!name.empty());
}
