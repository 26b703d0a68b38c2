#pragma once

#include "engine/physics/contact.h"
#include "game/actors/actor.h"

class DestructObject;
class Gun_RotatePlatform;

/// An alien gun at the roadside. Breaks when a car runs into it.
class AlienTurret : public Actor {
public:
    ActorType CurrentActorType() const override { return ActorType::AlienTurret; }
    float RadiusBody() const override { return 1.5f; }
    void Kill() override;

    FIELDS_OF(Actor, _destructObject, gun_Rotate_Platform)

protected:
    void OnFirstFrame() override;
    void OnContactEnter(const Contact& contact) override;

private:
    Ref<DestructObject> _destructObject;
    Ref<Gun_RotatePlatform> gun_Rotate_Platform;
};
