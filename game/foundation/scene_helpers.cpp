#include "game/foundation/scene_helpers.h"

#include "engine/core/random.h"
#include "engine/input/input.h"
#include "engine/scene/time.h"
#include "game/data/config/game_constants.h"

COMPONENT(CameraRotateAround)
COMPONENT(ForceToPoint)
COMPONENT(RandomizerAlphaRange)
COMPONENT(AnimatorToggle)
COMPONENT(AnimationEventManager)
COMPONENT(OnlyArtAnimator_Controller)
COMPONENT(DisablerShadow)

void CameraRotateAround::OnFrame() {
    if (Input::Touches().empty() || Input::Touches().front().phase != TouchPhase::Moved) return;
    const Vec2 drag = Input::Touches().front().delta * (sensitivity * Time::Delta());
    Vec3 angles = GetTransform().LocalEulerAngles();
    angles.y += drag.x * sensitivity;
    GetTransform().SetLocalEulerAngles({0, angles.y, 0});
}

void ForceToPoint::DoForce() {
    if (!rb || !pointToForce) return;
    const Vec3 way = (pointToForce->Position() - GetTransform().Position()) * (isInvert ? -1.0f : 1.0f);
    if (way.Length() > 1e-5f) rb->AddForce(way.Normalized() * forcePower, ForceMode::Impulse);
    rb->AddTorque(torqueForce, ForceMode::Impulse);
}

void RandomizerAlphaRange::OnFrame() {
    const float step = speedChange * Time::Delta();
    _current = std::clamp(_target, _current - step, _current + step);
    if (_current == _target) _target = Random::Range(minAlpha, maxAlpha);
    if (auto* renderer = Get<MeshRenderer>()) renderer->look.tint.a = _current;
}

void AnimatorToggle::TriggerAnimatorBoolean() {
    propertyState = !propertyState;
    targetAnimator->SetBool(propertyName, propertyState);
}
void AnimationEventManager::AnimationEvent(const std::string& functionName) {
    if (!_receiver) return;
    for (size_t i = 0; i < _receiver->Components().size(); ++i)
        if (_receiver->Components()[i]->Call(functionName)) return;
}
void OnlyArtAnimator_Controller::OnEnabled() {
    controller->SetBool(GameConstants::AnimatorParam_IsOn, true);
    controller->Play("online");
}
void DisablerShadow::DisableAllShadow() {
    for (auto* renderer : Object().GetAllInChildren<MeshRenderer>()) renderer->castsShadow = castsShadow;
}
