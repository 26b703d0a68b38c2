#include "game/level/rotator.h"

#include "engine/core/random.h"

COMPONENT(Rotator)

void Rotator::OnCreated() {
    _defRotation = GetTransform().LocalRotation();
    _speed = Random::Range(SpeedMin, SpeedMax);
    const float start = Random::Range(0.0f, 360.0f);
    GetTransform().SetLocalRotation(_defRotation * Quat::Euler(RotateX ? start : 0, RotateY ? start : 0, RotateZ ? start : 0));
}
void Rotator::OnStep() {
    if (!_isRotating) return;
    const Quat now = GetTransform().LocalRotation();
    if (_rotateToDefPos) GetTransform().SetLocalRotation(Slerp(now, _defRotation, _speed * 2 / std::max(0.01f, Angle(now, _defRotation))));
    else GetTransform().SetLocalRotation(now * Quat::Euler(RotateX ? _speed : 0, RotateY ? _speed : 0, RotateZ ? _speed : 0));
}
