#include "game/level/small_behaviours.h"

#include "engine/physics/collider.h"
#include "engine/scene/scenes.h"
#include "game/level/level_controller.h"

COMPONENT(DestroyOnTime)
COMPONENT(DisableAfterFrames)
COMPONENT(GenerateOnDisable)
COMPONENT(Particle_DestroyOnEnd)
COMPONENT(CustomStudioEventHandler)
COMPONENT(Cloner)

Routine DestroyOnTime::End() {
    co_await Seconds(Time);
    Object().Destroy();
}

void GenerateOnDisable::OnDisabled() {
    const SceneObject* around = Object().Parent();
    if (InstanceToGnt.empty() || !around || !around->IsActive()) return;
    if (auto* made = Templates::Make(InstanceToGnt, GetTransform().Parent())) made->GetTransform().SetPosition(GetTransform().Position());
}

void Particle_DestroyOnEnd::OnFrame() {
    if (!_particle || _particle->IsPlaying()) return;
    if (OnDestroyFlag) Object().Destroy();
    else Object().SetActive(false);
}

void CustomStudioEventHandler::OnTriggerStay(Collider& other) {
    if (!_studioEventEmitter->IsPlaying() && Level_Controller::PlayerIn(other)) _studioEventEmitter->Play();
}
void CustomStudioEventHandler::OnTriggerExit(Collider& other) {
    if (other.Object().Get<Car_Player>()) _studioEventEmitter->Stop();
}

void Cloner::OnCreated() {
    if (!std::exchange(IsClone, false)) return; // first, or the copies would copy themselves
    Transform& own = GetTransform();
    for (int row = 0; row < Height; ++row)
        for (int column = 0; column < Width; ++column)
            if (row + column > 0)
                Templates::Copy(Object(), own.Parent())
                    .GetTransform()
                    .SetLocalPosition(own.LocalPosition() + Vec3{Offset * float(row), 0, Offset * float(column)});
}
