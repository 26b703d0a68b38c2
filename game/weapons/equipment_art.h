#pragma once

#include "engine/render/model.h"

#include <vector>

/// Moves the parts of the model beside it: rotors, blades and drills turn all the time, a barrel jumps back at each shot. The
/// barrel of another model, such as the car's, also turns with this object.
class EquipmentArt : public Component {
public:
    void Kick() { _kick = 1; }

    float barrelTurn = 0; ///< degrees a second while it shoots
    FIELDS_OF(Component, barrelTurn, model)

protected:
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    struct Turning {
        Ref<Transform> part;
        Vec3 axis;
    };
    Ref<Model> model;
    std::vector<Turning> _turning;
    Ref<Transform> _barrel;
    Vec3 _barrelRest;
    Quat _barrelTurned; // from this object to the barrel of another model
    float _kick = 0, _angle = 0;
};
