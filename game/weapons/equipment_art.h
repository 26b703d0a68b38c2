#pragma once

#include "engine/scene/scene_object.h"

#include <vector>

/// Moves the parts of the model beside it: rotors, blades and drills turn all the time, a barrel jumps back at each shot.
class EquipmentArt : public Component {
public:
    void Kick() { _kick = 1; }

    float barrelTurn = 0; ///< degrees a second while it shoots
    FIELDS_OF(Component, barrelTurn)

protected:
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    struct Turning {
        Ref<Transform> part;
        Vec3 axis;
    };
    std::vector<Turning> _turning;
    Ref<Transform> _barrel;
    Vec3 _barrelRest;
    float _kick = 0, _angle = 0;
};
