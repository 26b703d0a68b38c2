#include "game/level/rotator.h"

#include "engine/scene/frame.h"

#include <random>

COMPONENT(Rotator)

namespace {
std::minstd_rand rng; // a separate generator, so that decoration doesn't change the game's random numbers
const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] { rng.seed(); });
}

void Rotator::OnCreated() {
    const auto between = [](float low, float high) { return low + (high - low) * float(rng() % 4096) / 4095; };
    _speed = between(SpeedMin, SpeedMax);
    const float start = between(0, 360);
    GetTransform().SetLocalRotation(GetTransform().LocalRotation() * Quat::Euler(RotateX ? start : 0, RotateY ? start : 0, RotateZ ? start : 0));
}
void Rotator::OnStep() {
    if (!_isRotating) return;
    GetTransform().SetLocalRotation(GetTransform().LocalRotation() * Quat::Euler(RotateX ? _speed : 0, RotateY ? _speed : 0, RotateZ ? _speed : 0));
}
