#include "game/garage/unboxing/reward_stand.h"

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/scene/scenes.h"
#include "engine/ui/world_text.h"
#include "game/data/config/cars.h"
#include "game/data/config/equipment.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/config/tiers.h"
#include "game/garage/display_models.h"
#include "game/garage/unboxing/tier_outliner.h"
#include "game/ui/panel.h"

COMPONENT(RewardStand)

using BoxType = Reward::BoxType;

const RewardStand::Look& RewardStand::LookOf(Reward::Type type) const {
    for (const Look& look : _looks)
        if (look.type == type) return look;
    static const Look none;
    return none;
}

std::string RewardStand::ArtOf(BoxType box) {
    auto& boxes = GiftBoxesConfig::Instance();
    if (box == BoxType::none) return "";
    if (box == BoxType::Video || box == BoxType::Cards) {
        const auto* row = boxes.GetVisualBoxByType(box);
        return row ? row->Path : "";
    }
    const auto* row = boxes.GetGiftBoxByType(box);
    return row ? row->Path : "";
}

std::string RewardStand::ArtOf(const Reward& reward) const {
    if (reward.type == Reward::Type::Equipment) {
        const auto* row = EquipmentsManager::GetAbstractEquipmentBy(reward.equipment, reward.id);
        return row ? row->pathOnlyArt : "";
    }
    if (reward.type != Reward::Type::Car && reward.type != Reward::Type::Card_UPG_Car) return LookOf(reward.type).art;
    const auto* car = CarsData::Instance().GetCarData(reward.id);
    return car ? car->pathOnlyArt : "";
}

void RewardStand::Prepare(BoxType box, const std::vector<Reward>& rewards) const {
    DisplayModels::Prepare(ArtOf(box));
    for (const Reward& reward : rewards) DisplayModels::Prepare(ArtOf(reward));
}

void RewardStand::ShowBox(BoxType type, bool openWithKey) {
    Clear();
    _shownBox = &Templates::Copy(*_box, &GetTransform());
    DisplayModels::Make(ArtOf(type), _shownBox->GetTransform());
    if (openWithKey && GiftBoxesConfig::Instance().GetGiftBoxByType(type)->KeyUnlock == Keys::Silver)
        _shownBox->Find("Key")->GetInChildren<Model>()->SetFile("key_silver");
    _shownBox->SetActive(true);
    _shownBox->Get<Animator>()->Play(openWithKey ? "opens_with_key" : "opens");
}

void RewardStand::ShowReward(const Reward& reward) {
    HideReward();
    const bool isItem = reward.type == Reward::Type::Equipment;
    const std::string amount = isItem && reward.count < 2 ? "" : "×" + std::to_string(reward.count);
    const Look& look = LookOf(reward.type);
    if (isItem) {
        SceneObject& art = Put(*_above, ArtOf(reward), TiersConfig::Instance().GetTierByLevel(reward.tier).colorGlow, amount);
        if (reward.tier > TiersConfig::MIN_TIER) art.Add<MeshsesTierOutliner>().Do(reward.tier);
    } else if (reward.type == Reward::Type::Car) {
        Put(*_carPlace, ArtOf(reward), look.color);
    } else if (reward.type == Reward::Type::Card_UPG_Car) {
        Put(*_beside, ArtOf(reward), look.color);
        Put(*_above, look.art, look.color, amount);
    } else {
        Put(*_above, look.art, look.color, amount);
    }
}

SceneObject& RewardStand::Put(const Transform& anchor, const std::string& art, Color color, const std::string& amount) {
    SceneObject& shown = Templates::Copy(*_reward, &GetTransform());
    _shownRewards.push_back(&shown);
    shown.GetTransform().SetLocalPosition(anchor.LocalPosition());
    shown.GetInChildren<WorldText>()->text = amount;
    for (auto& burst : shown.Get<ParticleEffect>()->bursts) burst.color = color;
    SceneObject& holder = *shown.Find("Art");
    holder.GetTransform().SetLocalScale(anchor.LocalScale());
    holder.GetTransform().SetLocalRotation(anchor.LocalRotation());
    SceneObject* model = DisplayModels::Make(art, holder.GetTransform());
    if (model && &anchor != _carPlace.Get()) DisplayModels::FitHolder(*model);
    shown.SetActive(true);
    shown.Get<Animator>()->SetBool(AnimatorParams::IsOn, true);
    return holder;
}

void RewardStand::HideReward() {
    for (const auto& shown : std::exchange(_shownRewards, {}))
        if (shown) shown->Destroy();
}

void RewardStand::Clear() {
    HideReward();
    if (_shownBox) _shownBox->Destroy();
}
