#pragma once

#include "engine/render/model.h"

#include <vector>

/// Animates the parts of a model: rotors, blades and drills always spin, and the barrel recoils at each shot. The model is the one on
/// the same object, unless `model` refers to another, for example the car's. In that case, the barrel also follows the rotation of
/// this object.
class EquipmentArt : public Component {
public:
    void Kick() { _kick = 1; }

    float barrelTurn = 0; ///< rotation of the barrel while shooting, in degrees per second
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
    Quat _barrelTurned; // rotation from this object to the barrel of `model`
    float _kick = 0, _angle = 0;
};
