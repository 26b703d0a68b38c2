#include "game/level/bonus_stands.h"

#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/car_player.h"
#include "game/data/config/game_constants.h"
#include "game/level/level_controller.h"

COMPONENT(CollectibleObjectVer2)
COMPONENT(ProgressBonus)
COMPONENT(CollectibleObject_PlaceVer2)

void CollectibleObjectVer2::OnTriggerEnter(Collider& other) {
    auto* car = _active ? other.Object().Get<Car_Player>() : nullptr;
    if (!car) return;
    _active = false;
    car->CollectObject(Type, Count);
    Collect();
    if (Place) Place->BonusCollected();
    Object().SetActive(false);
}
void CollectibleObjectVer2::Collect() {
    auto* level = Level_Controller::Instance();
    if (Type != Types::Ruby || !level) return;
    level->dictResourceTypeValue[ResourcesType::Ruby] += int(Count);
    if (level->Missions && level->Missions->IsActive(Missions_Level::Type::Ruby)) level->AddMissionCounter(Missions_Level::Type::Ruby, Count);
}
void CollectibleObjectVer2::MagnetMove(Vec3 target, float distance, float speed) {
    const Vec3 way = target - GetTransform().Position();
    const float step = Time::Delta() * distance * speed, length = way.Length();
    GetTransform().SetPosition(length <= step ? target : GetTransform().Position() + way * (step / length));
}

void CollectibleObject_PlaceVer2::OnFirstFrame() {
    if (ProgressBonusSystem) {
        ProgressBonusSystem->Object().SetActive(true);
        ProgressBonusSystem->SetAllActive();
    }
    Show(true);
}
void CollectibleObject_PlaceVer2::Show(bool hasBonus) {
    if (animator) animator->SetBool(GameConstants::AnimatorParam_IsOn, hasBonus);
    if (sparks_pickUp) sparks_pickUp->SetActive(!hasBonus);
}
void CollectibleObject_PlaceVer2::BonusCollected() {
    _return.Stop();
    _return = Start(Return());
}
Routine CollectibleObject_PlaceVer2::Return() {
    Show(false);
    const int lamps = ProgressBonusSystem ? ProgressBonusSystem->GetMaxCountProgress() : 0;
    if (lamps == 0) co_await Seconds(TimeToNext);
    else ProgressBonusSystem->SetAllDeactive();
    for (int i = 0; i < lamps; ++i) {
        ProgressBonusSystem->SetActiveIndicatorByIndex(i);
        co_await Seconds(TimeToNext / float(lamps));
    }
    if (Bonus) Bonus->SetActive(true);
    Sound::PlayOnce("event:/Objects/Mission/bonus_back", GetTransform().Position());
    Show(true);
}
