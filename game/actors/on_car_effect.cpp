#include "game/actors/on_car_effect.h"

COMPONENT(Car_OnCar_Effect)

void Car_OnCar_Effect::Init(Transform& target) {
    SetEnabled(true);
    _target = &target;
    if (Particles.empty())
        for (ParticleEffect* effect : Object().GetAllInChildren<ParticleEffect>()) Particles.push_back(effect);
    SetEmition(true);
    SetOn(false);
    OnStep();
}
void Car_OnCar_Effect::OnStep() {
    if (_target) GetTransform().SetPose(_target->GetPose()); // copies the rotation, too, since flames lean toward the car's rear
}
void Car_OnCar_Effect::SetOn(bool on) {
    if (On_Obj) On_Obj->SetActive(on);
}
void Car_OnCar_Effect::SetEmition(bool on) {
    for (const auto& effect : Particles)
        if (effect) on ? effect->Play() : effect->Stop();
}
void Car_OnCar_Effect::Flash(Transform& anchor, float seconds) {
    Init(anchor);
    SetOn(true);
    Start(EndAfter(seconds));
}
Routine Car_OnCar_Effect::EndAfter(float seconds) {
    co_await Seconds(seconds);
    End();
}
void Car_OnCar_Effect::End() {
    SetEmition(false);
    if (Particles.empty() || !Object().IsActive()) Off();
    else Start(Fade());
}
Routine Car_OnCar_Effect::Fade() {
    co_await RealSeconds(1);
    Off();
}
void Car_OnCar_Effect::Off() {
    _target = nullptr;
    SetOn(false);
    SetEnabled(false);
    Object().SetActive(false);
}
