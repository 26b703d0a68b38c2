#include "game/actors/car_wheels.h"

#include "engine/physics/physics.h"
#include "engine/render/marks.h"
#include "engine/render/particles.h"
#include "engine/scene/time.h"
#include "game/actors/car.h"
#include "game/actors/offset_texture.h"
#include "game/contracts/layers.h"

COMPONENT(Car_WheelsArt_Controller)
COMPONENT(Car_WheelTrails_v2)

namespace {
/// Returns whether there is ground close below a wheel. The wheels of a car may pass the edge of a ramp before the car leaves it.
bool HasGround(Vec3 wheel) {
    RayHit hit;
    return Physics::Raycast(wheel + Vec3{0, 0.4f, 0}, {0, -1, 0}, 0.6f, hit, Physics::Mask(Layers::Ground), false);
}
}

void Car_WheelsArt_Controller::Find() {
    if (std::exchange(_isFound, true)) return;
    Object().Walk([this](SceneObject& part) {
        const std::string& name = part.Name();
        if (name.starts_with("wheel_")) _wheels.push_back({&part.GetTransform(), name.ends_with("_l"), name.find("front") != std::string::npos});
        if (part.Name().starts_with("tread_")) _treads.push_back(&part.Add<OffsetTexture>());
        return true;
    });
}
void Car_WheelsArt_Controller::SetRotate(float speed, bool goBack) {
    Find();
    if (goBack) speed = -speed;
    _spin = std::fmod(_spin + speed * SpeedMultiplier, 360.0f);
    for (const auto& tread : _treads)
        if (tread) tread->SetPercent(speed);
}
void Car_WheelsArt_Controller::OnFrame() {
    _turn += std::clamp(_targetTurn - _turn, -speedRotateTurn * Time::Delta(), speedRotateTurn * Time::Delta());
    const Quat right = Quat::Euler(_spin, 0, 0), left = Quat::Euler(0, 180, 0) * right.Inverse(), turn = Quat::Euler(0, _turn, 0);
    const Quat frontRight = turn * right, frontLeft = turn * left;
    for (const Wheel& wheel : _wheels)
        if (wheel.part) wheel.part->SetLocalRotation(wheel.isLeft ? (wheel.isFront ? frontLeft : left) : wheel.isFront ? frontRight : right);
}

void Car_WheelTrails_v2::Init(Car& car, float driftAngle, float driftEndTime, float driftEffectMinSpeed) {
    _car = &car;
    _driftAngle = driftAngle;
    _driftEndTime = driftEndTime;
    _driftEffectMinSpeed = driftEffectMinSpeed;
    if (Trails.empty())
        for (Trail* trail : Object().GetAllInChildren<Trail>())
            if (trail->isFlat) Trails.push_back(trail);
    SetDriftTrail(false);
}
void Car_WheelTrails_v2::OnStep() {
    for (const auto& trail : Trails)
        if (trail && trail->isEmitting) trail->isEmitting = HasGround(trail->GetTransform().Position());
    if (!_car || ++_checkCounter < 5) return;
    _checkCounter = 0;
    const Vec3 velocity = _car->Rigidbody()->Velocity();
    const float angle = std::acos(std::clamp(Dot(_car->Forward(), velocity.Normalized()), -1.0f, 1.0f)) * RadToDeg;
    const bool slides = _car->OnGround() && angle > _driftAngle && angle < 180 - _driftAngle;
    if (slides) _driftCounter = _driftEndTime;
    SetDriftTrail(_driftCounter > 0);
    if (Drift) Drift->SetParameter("is_ON", slides && _isDrifting ? 1 : 0); // the sound ends before the tire marks
    if (_driftCounter > 0) --_driftCounter;
}
void Car_WheelTrails_v2::SetDriftTrail(bool on) {
    if (!_car || !_car->OnGround() || _car->CurrentSqrSpeed() < _driftEffectMinSpeed) {
        _driftCounter = 0;
        on = false;
    }
    for (const auto& trail : Trails)
        if (trail) trail->isEmitting = on && HasGround(trail->GetTransform().Position());
    if (std::exchange(_isDrifting, on) == on) return;
    if (auto* dust = GetInChildren<ParticleEffect>()) on ? dust->Play() : dust->Stop();
}
