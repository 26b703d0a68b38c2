#include "game/level/arrow_to_target.h"

#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "game/actors/car_player.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/level/level_controller.h"
#include "game/shell/game.h"

COMPONENT(ArrowSmoothShowHide)
COMPONENT(ArrowToTarget)

namespace {
Mission::Objects FindOpponents(const Car_Player& player) {
    Mission::Objects opponents;
    for (IActor* actor : Fight::GetActors())
        if (auto* car = dynamic_cast<Car*>(actor); car && EntitiesEnurableHandler::IsValid(actor) && actor->Team() != Teams::Undefined &&
                                                   TeamsUtility::IsOpponent(player.Team(), actor->Team()))
            opponents.push_back(&car->Object());
    return opponents;
}
/// Returns everything that the arrow may point to.
Mission::Objects FindTargets() {
    if (Game::IsArena()) return FindOpponents(*AbstractLevelController::Running()->Player());
    const auto* level = Level_Controller::Instance();
    if (!level) return {}; // the player is leaving a match
    Mission& mission = level->Missions->MainMission();
    return mission.HasArrow() ? mission.Targets() : Mission::Objects();
}
/// Returns the distance of the arrow from the car: greater where the arrow would collide with the bars above the car. In a match, they
/// have a number on each side.
float Radius(Vec3 direction) {
    constexpr float Near = 2.7f;
    const auto [beyondBars, begin] = Game::IsArena() ? std::pair(4.5f, 0.3f) : std::pair(4.2f, 0.6f);
    const Camera* camera = Camera::Main();
    if (!camera) return Near;
    Vec3 up = camera->GetTransform().Up();
    up.y = 0;
    return Near + (beyondBars - Near) * Clamp01((Dot(direction, up.Normalized()) - begin) / 0.25f);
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
    if (Game::IsArena()) EnableArrow(); // in a match, the arrow is visible even before the start
    else level.onStartLevel.Add(*this, [this] { EnableArrow(); });
    if (const auto* campaign = Level_Controller::Instance()) {
        for (auto* event : {&campaign->Missions->OnCompleteCurrentMission, &campaign->Missions->onNextStep}) event->Add(*this, [this] { ReInit(); });
        campaign->Missions->onNextTarget.Add(*this, [this] { FindTarget(); });
    }
    level.onEndGame.Add(*this, [this] {
        _targetTransform = nullptr;
        DisableArrow();
    });
    level.Player()->onActorDeath.Add(*this, [this] { DisableArrow(); });
    level.Player()->onActorRevive.Add(*this, [this] { EnableArrow(); });
}

void ArrowToTarget::DisableArrow() {
    _isActive = false;
    _arrow->Hide();
}
void ArrowToTarget::ReInit() { _targetTransform = nullptr; }

void ArrowToTarget::FindTarget() {
    constexpr float Closer = 0.6f; // replaces the current target only by one at less than this fraction of its distance
    const Ref<SceneObject> current = std::exchange(_targetTransform, nullptr);
    const auto* level = AbstractLevelController::Running();
    if (!level || !level->Player()) return;
    const Vec3 car = level->Player()->Position();
    float best = 1e8f;
    for (SceneObject* target : FindTargets()) {
        const float distance = Distance(target->GetTransform().Position(), car) * (target == current.Get() ? Closer : 1);
        if (!target->IsActive() || distance >= best) continue;
        best = distance;
        _targetTransform = target;
    }
    if (!_targetTransform) return _arrow->Hide();
    const Vec3 toTarget = _targetTransform->GetTransform().Position() - car;
    toTarget.Length() - Radius(toTarget.Flat().Normalized()) >= DistOff ? _arrow->Show() : _arrow->Hide();
}

void ArrowToTarget::Point(const Car_Player& player) {
    if (_targetTransform) {
        if (!_targetTransform->IsActive()) _arrow->Hide();
        Vec3 toTarget = _targetTransform->GetTransform().Position() - player.Position();
        toTarget.y = 0; // the arrow stays horizontal
        if (toTarget.SqrLength() > 1e-10f) _rotation = Slerp(_rotation, Quat::Look(toTarget.Normalized()), Clamp01(_speedRotation * Time::Delta()));
    }
    const Vec3 direction = _rotation * Vec3::Forward();
    _arrow->GetTransform().SetPose({player.Position() + direction * Radius(direction) + Vec3{0, 0.1f, 0}, _rotation});
    // The shape is closer to the camera and smaller. So it looks as large, but no tree or house hides it.
    constexpr float Closer = 0.5f;
    const Camera* camera = Camera::Main();
    if (!_shape || !camera) return;
    _shape->SetPosition(Lerp(_arrow->GetTransform().Position(), camera->GetTransform().Position(), Closer));
    _shape->SetLocalScale(Vec3::One() * (1 - Closer));
}
void ArrowToTarget::OnLateFrame() {
    const auto* level = AbstractLevelController::Running();
    const bool isPlaying = Game::IsArena() ? !Fight::IsOver() : Fight::IsGamePlay();
    if (!_isActive || !isPlaying || !level || !level->Player()) return;
    if (_currentFrame > MaxFrameToFindTarget) {
        _currentFrame = 0;
        FindTarget();
    } else ++_currentFrame;
    Point(*level->Player());
}
