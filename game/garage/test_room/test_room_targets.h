#pragma once

#include "game/actors/actor.h"

class Car_OnCar_Effect;

/// A target in the test room: a box, or a piece of the dummy. Can slide to and fro.
class MoveRightleftObj : public Actor, public virtual IShockable {
public:
    ActorType CurrentActorType() const override { return ActorType::TestRoomBox; }
    float RadiusBody() const override { return 1; }
    void Kill() override;
    void Shock(float sec, float dmg, const Weapon& by = {}) override;

    FIELDS_OF(Actor, Speed, Delay, MinPoX, MaxPoX)

protected:
    void OnFirstFrame() override;

private:
    Routine Slide();
    Routine BeShocked(float sec, float dmg, Weapon by);

    float Speed = 0; // units per second; 0: doesn't move
    float Delay = 0; // seconds that it waits at each end
    float MinPoX = 0, MaxPoX = 0;
    RoutineHandle _shock;
};
