#include "game/actors/car_triggers.h"

#include "game/actors/turbo_bite.h"
#include "game/contracts/fight.h"
#include "game/contracts/layers.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/entities_enurable_handler.h"

COMPONENT(Car_EatTrigger)
COMPONENT(Car_OnGroundTrigger)
INTERFACE(IGnawable)

void Car_EatTrigger::Init(Eater eater) {
    _eater = std::move(eater);
    Activate(true);
}

void Car_EatTrigger::OnTriggerStay(Collider& other) {
    if (!_active || other.Object().Layer() == Layers::Ground) return;
    using namespace EntitiesEnurableHandler;
    // Accepts only the collider on a car's root object, or a car would be bitten once for each of its colliders. Most colliders belong
    // to no actor or to a friend: those are ruled out before the search through the level's actors.
    IActor* victim = other.Object().Get<IActor>();
    const bool isPrey = victim && IsValid(victim) && TeamsUtility::IsOpponent(_eater.team, victim->Team());
    if (isPrey && FindByInstanceId(Fight::GetActors(), other.Object().Id())) {
        const auto isAlien = [](ActorType type) { return type == ActorType::Enemy || type == ActorType::Boss || type == ActorType::Minion; };
        if (isAlien(_eater.type) && isAlien(victim->CurrentActorType())) {
            SetAnim(false);
            return;
        }
        _eater.onEat(*victim);
        SetAnim(true);
    } else if (_eater.turboBite && other.Object().Layer() == Layers::Object) {
        _eater.turboBite->BiteEnemy();
    } else if (auto* target = _eater.type == ActorType::Player ? other.Object().Get<IGnawable>() : nullptr;
               target && target->OnGnawed(_eater.damage)) {
        SetAnim(true);
    }
}

void Car_EatTrigger::SetAnim(bool active) {
    if (_eatingAnim || !_eater.animator) return;
    if (active) Start(Hold());
    _eater.animator->SetBool(GameConstants::AnimatorParam_IsAttack, active);
}
Routine Car_EatTrigger::Hold() {
    _eatingAnim = true;
    co_await Seconds(1);
    _eatingAnim = false;
    SetAnim(false);
}

void Car_OnGroundTrigger::Init(std::function<void(bool)> onGround, std::function<void(bool)> onCar, std::function<bool()> turnUpright,
                               int stepsToTurnUpright) {
    _onGroundAct = std::move(onGround);
    _onGroundAct_OnCar = std::move(onCar);
    _mustReturnAct = std::move(turnUpright);
    _framesToReturn = stepsToTurnUpright;
}

void Car_OnGroundTrigger::OnStep() {
    _isOnGround = _isOnGround_OnCar = false;
    if (!Fight::IsGamePlay() || !_mustReturnAct) return;
    _returnCounter += IsToppled() ? 2 : 1; // a car on its side is righted sooner than one in a long jump
    if (_returnCounter >= _framesToReturn && _mustReturnAct()) _returnCounter = 0;
}
void Car_OnGroundTrigger::OnTriggerStay(Collider& other) {
    const std::string& tag = other.Object().Tag();
    const bool isCar = tag == GameConstants::TagEnemy;
    if (!Fight::IsGamePlay() || IsToppled() || (!isCar && tag != GameConstants::TagGround)) return;
    _isOnGround = true;
    _isOnGround_OnCar = _isOnGround_OnCar || isCar;
    _returnCounter = 0;
}
/// True if the car lies on its side or roof. The trigger may touch the ground then, although the wheels don't.
bool Car_OnGroundTrigger::IsToppled() const { return GetTransform().Up().y < 0.5f; }
void Car_OnGroundTrigger::OnLateFrame() {
    if (!Fight::IsGamePlay() || !_onGroundAct) return;
    _onGroundAct(_isOnGround);
    _onGroundAct_OnCar(_isOnGround_OnCar);
}
void Car_OnGroundTrigger::OnTriggerExit(Collider& other) {
    if (!Fight::IsGamePlay() || !_onGroundAct) return;
    const std::string& tag = other.Object().Tag();
    if (tag == GameConstants::TagEnemy) _onGroundAct_OnCar(false);
    if (tag == GameConstants::TagEnemy || tag == GameConstants::TagGround) _onGroundAct(false);
}
