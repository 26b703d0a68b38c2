#include "game/level/small_behaviours.h"

#include "engine/scene/scenes.h"

COMPONENT(DestroyOnTime)
COMPONENT(DisableAfterFrames)
COMPONENT(GenerateOnDisable)
COMPONENT(Particle_DestroyOnEnd)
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
