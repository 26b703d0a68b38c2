#include "game/actors/car_scrap.h"

#include "engine/physics/body.h"
#include "engine/scene/time.h"

COMPONENT(Car_Scrap)

void Car_Scrap::Init() {
    _start = {GetTransform().LocalPosition(), GetTransform().LocalRotation()};
    _startScale = GetTransform().LocalScale();
}
void Car_Scrap::DropScrap(float force, Vec3 position, float radius) {
    if (Body* body = Get<Body>()) {
        body->SetKinematic(false);
        body->AddExplosionForce(force, position, radius);
    }
    DropWithoutForce();
}
void Car_Scrap::DropWithoutForce() {
    if (Body* body = Get<Body>()) body->SetKinematic(false);
    if (Object().IsActive()) Start(Shrink());
}
Routine Car_Scrap::Shrink() {
    co_await Seconds(TimeToOff_Sec);
    const Vec3 scale = GetTransform().LocalScale();
    for (float t = 1; t > 0; t -= Time::Delta() * Art_SpeedMultiplier) {
        GetTransform().SetLocalScale(scale * std::max(t, 0.01f));
        co_await NextFrame();
    }
}
void Car_Scrap::ResetLocation() {
    StopRoutines();
    if (Body* body = Get<Body>()) body->SetKinematic(true);
    GetTransform().SetLocalPosition(_start.position);
    GetTransform().SetLocalRotation(_start.rotation);
    GetTransform().SetLocalScale(_startScale);
}
