#include "game/level/rotator.h"

#include "engine/core/random.h"

COMPONENT(Rotator)

void Rotator::OnCreated() {
    _speed = Random::Range(SpeedMin, SpeedMax);
    const float start = Random::Range(0.0f, 360.0f);
    GetTransform().SetLocalRotation(GetTransform().LocalRotation() * Quat::Euler(RotateX ? start : 0, RotateY ? start : 0, RotateZ ? start : 0));
}
void Rotator::OnStep() {
    if (!_isRotating) return;
    GetTransform().SetLocalRotation(GetTransform().LocalRotation() * Quat::Euler(RotateX ? _speed : 0, RotateY ? _speed : 0, RotateZ ? _speed : 0));
}
