#include "game/level/arrow_to_target.h"

#include "engine/scene/time.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/level/carried_objects.h"
#include "game/level/check_points.h"
#include "game/level/collectibles.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/finish.h"
#include "game/level/level_controller.h"
#include "game/shell/game.h"

COMPONENT(ArrowSmoothShowHide)
COMPONENT(ArrowToTarget)

using MissionType = Missions_Level::Type;

namespace {
/// Taken or counted, though one still sees it go.
bool IsDone(const SceneObject& target) {
    const auto* bonus = target.Get<CollectibleObject>();
    const auto* pushed = target.Get<ObjectMoveToDestroy>();
    return (bonus && !bonus->IsActive()) || (pushed && pushed->IsDestroyed());
}
}

void ArrowSmoothShowHide::TryStartTransitionTo(State transition, State end) {
    if (CurState == transition || CurState == end) return;
    CurState = transition;
    _end = end;
}
void ArrowSmoothShowHide::OnFrame() {
    if (CurState != State::Showing && CurState != State::Hiding) return;
    const float target = CurState == State::Showing ? 1 : 0, step = Time::Delta() / _timeTransition;
    _shown = std::clamp(target, _shown - step, _shown + step);
    GetTransform().SetLocalScale(Vec3::One() * _shown);
    if (_shown == target) CurState = _end;
}

ArrowToTarget* ArrowToTarget::Instance() { return Scenes::FindFirst<ArrowToTarget>(); }

Routine ArrowToTarget::Begin() {
    while (!AbstractLevelController::Running() || !AbstractLevelController::Running()->Player()) co_await NextFrame();
    auto& level = *AbstractLevelController::Running();
    if (const auto* campaign = Level_Controller::Instance(); campaign && campaign->isTutorialLevel) co_return;
    level.onStartLevel().Add(*this, [this] {
        EnableArrow();
        ReInit();
    });
    if (const auto* campaign = Level_Controller::Instance(); campaign && campaign->Missions)
        for (auto* event : {&campaign->Missions->OnCompleteCurrentMission, &campaign->Missions->onNextStep}) event->Add(*this, [this] { ReInit(); });
    level.onEndGame().Add(*this, [this] { SetArrowTarget(nullptr); });
    if (auto* gates = Scenes::FindFirst<CheckPointsController>())
        gates->onActiveNextCheckPoint.Add(*this, [this](SceneObject& gate) { SetArrowTarget(&gate); });
    level.Player()->onActorDeath.Add(*this, [this] { DisableArrow(); });
    level.Player()->onActorRevive.Add(*this, [this] { EnableArrow(); });
}

void ArrowToTarget::EnableArrow() {
    _isActive = true;
    _arrow->Show();
}
void ArrowToTarget::DisableArrow() {
    _isActive = false;
    _arrow->Hide();
}
void ArrowToTarget::SetArrowTarget(SceneObject* target) {
    _targets.clear();
    _targetTransform = target;
    if (!target) {
        DisableArrow();
        return;
    }
    _targets.push_back(target);
    EnableArrow();
}

template<class T> void ArrowToTarget::AddTargets() {
    for (auto* thing : Scenes::FindAll<T>()) _targets.push_back(&thing->Object());
}
void ArrowToTarget::ReInit() {
    _buttons.Stop();
    _targets.clear();
    _targetTransform = nullptr;
    _arrowTargetType = TargetType::None;
    if (Game::IsArena()) {
        _arrowTargetType = TargetType::AliensAndEnemies;
        _isActive = true;
        return;
    }
    auto* level = Level_Controller::Instance();
    if (!level || !level->Missions || level->Missions->GetIndexUnCompleatedMission() < 0) return;
    switch (level->Missions->MainMission().MissionType) {
    case MissionType::Ruby:
        _arrowTargetType = TargetType::Ruby;
        if (level->Collectibles())
            for (const auto& bonus : level->Collectibles()->GetAllCollectible())
                if (bonus && bonus->TypeObj == CollectibleObject::Types::Ruby && bonus->IsTargetingArrow)
                    AddCollectibleObjectToTargets(bonus->Object());
        break;
    case MissionType::EnemyKilled: _arrowTargetType = TargetType::Enemy; break;
    case MissionType::BossKilled: _arrowTargetType = TargetType::Boss; break;
    case MissionType::CheckPoint:
        _arrowTargetType = TargetType::CheckPoint;
        if (auto* gates = Scenes::FindFirst<CheckPointsController>()) SetArrowTarget(gates->GetCurrentCheckPointAndActive());
        break;
    case MissionType::DestructObject:
        _arrowTargetType = TargetType::DestructObject;
        for (const auto* thing : Scenes::FindAll<DestructObject>())
            if (thing->MissionON) _targets.push_back(&thing->Object());
        break;
    case MissionType::ObjMoveDestroy:
        _arrowTargetType = TargetType::ObjMoveDestroy;
        for (const auto* thing : Scenes::FindAll<ObjectMoveToDestroy>())
            if (thing->MissionON) _targets.push_back(&thing->Object());
        break;
    case MissionType::FindKey:
        _arrowTargetType = TargetType::CardKey_Or_CarEnemyWithCardKey;
        if (level->Player()->basket) AddTargets<FinishHeliportControlPanel>();
        else AddTargets<CardKeyObject>();
        if (Car_Enemy* thief = level->AliensFactory->GetEnemyWithCardKey(); thief && _targets.empty()) _targets.push_back(&thief->Object());
        break;
    case MissionType::HelpFriend:
        _arrowTargetType = TargetType::MissionFriend;
        if (level->Player()->basket) AddTargets<FriendCopter_ForMissionGas_HelpFriend>();
        else AddTargets<Canister>();
        break;
    case MissionType::ButtonToFinish:
        _arrowTargetType = TargetType::ButtonToFinish;
        _buttons = Start(ShowButtons());
        break;
    case MissionType::SubMission_GoToHelicopter:
        _arrowTargetType = TargetType::SubMission_goToFinish;
        AddTargets<LevelFinishAfterMission>();
        break;
    default: DisableArrow(); return;
    }
    _isActive = true;
}

Routine ArrowToTarget::ShowButtons() {
    const auto& level = *Level_Controller::Instance();
    if (!level.LevelInfo || !level.LevelInfo->LevelMission.NeedArrowForMissionButtonToButton) co_return;
    while (level.CurrentTimePlaying() < level.LevelInfo->LevelMission.TimeToArrow) co_await NextFrame();
    for (auto* button : Scenes::FindAll<ButtonForMissionGoToFinishAfterButton>())
        if (!button->IsOn()) _targets.push_back(&button->Object());
}

void ArrowToTarget::FindTarget() {
    const auto& enemies = AbstractLevelController::AliensFactory;
    if (_arrowTargetType == TargetType::Enemy && enemies) {
        _targets.clear();
        for (Car_Enemy* enemy : enemies->GetAll()) _targets.push_back(&enemy->Object());
    } else if (_arrowTargetType == TargetType::Boss && enemies) {
        _targets.clear();
        if (Car_Enemy* boss = enemies->GetBoss()) _targets.push_back(&boss->Object());
    }
    if (_arrowTargetType == TargetType::AliensAndEnemies) {
        _targets.clear();
        const Car_Player& player = *AbstractLevelController::Running()->Player();
        for (IActor* actor : Fight::GetActors())
            if (auto* car = dynamic_cast<Car*>(actor); car && EntitiesEnurableHandler::IsValid(actor) && actor->Team() != Teams::Undefined &&
                                                       TeamsUtility::IsOpponent(player.Team(), actor->Team()))
                _targets.push_back(&car->Object());
    }
    const Vec3 own = _arrow->GetTransform().Position();
    float best = 1e8f;
    _targetTransform = nullptr;
    for (const auto& target : _targets) {
        if (!target || !target->IsActive() || IsDone(*target)) continue;
        const float distance = Distance(target->GetTransform().Position(), own);
        if (distance >= best) continue;
        best = distance;
        _targetTransform = target;
    }
    _targetTransform&& best >= DistOff ? _arrow->Show() : _arrow->Hide();
}

void ArrowToTarget::Point(const Car_Player& player) {
    if (_targetTransform) {
        if (!_targetTransform->IsActive()) _arrow->Hide();
        Vec3 way = _targetTransform->GetTransform().Position() - player.Position();
        way.y = 0; // it lies flat
        if (way.SqrLength() > 1e-10f) _rotation = Slerp(_rotation, Quat::Look(way.Normalized()), Clamp01(_speedRotation * Time::Delta()));
    }
    _arrow->GetTransform().SetPose({player.Position() + _rotation * Vec3{0, 0.1f, 2.7f}, _rotation});
}
void ArrowToTarget::OnLateFrame() {
    const auto* level = AbstractLevelController::Running();
    if (!_isActive || !Fight::IsGamePlay() || !level || !level->Player()) return;
    if (_currentFrame > MaxFrameToFindTarget) {
        _currentFrame = 0;
        FindTarget();
    } else ++_currentFrame;
    Point(*level->Player());
}
