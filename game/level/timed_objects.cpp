#include "game/level/timed_objects.h"

#include "engine/scene/scenes.h"

COMPONENT(DestroyOnTime)
COMPONENT(DisableAfterFrames)
COMPONENT(GenerateOnDisable)
COMPONENT(Particle_DestroyOnEnd)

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
