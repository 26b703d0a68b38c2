#pragma once

#include "engine/scene/scene_object.h"
#include "game/weapons/hits.h"

/// A barrel, a bench, a bush: anything that a fast car or a blast breaks. What the player breaks is counted and may drop something.
class BreakableProp : public Component, public virtual IBlastable {
public:
    void OnBlast(Vec3, Teams team) override;
    FIELDS_OF(Component, refSound)

protected:
    void OnTriggerStay(Collider& other) override;

private:
    void Break(bool isByPlayer);
    std::string refSound = "event:/Objects/Break/wood";
    bool _isBroken = false;
};
