#pragma once

#include "engine/render/model.h"
#include "engine/scene/animatable.h"
#include "game/actors/car_face.h"
#include "game/actors/car_wheels.h"

/// A car in a cut scene. It looks at the viewer, and its wheels turn and steer as it moves. The scene's animator opens its jaws by
/// animating the property `Fill` from 0 to 1; they snap shut audibly.
class CinematicCar : public Component, public IAnimatable {
public:
    /// Replaces the car's model, and its sound to match. Call this before the car's first frame.
    void SetArt(const std::string& path);
    /// Loads the models of all cars in `film` long before they are seen. Without this call the player's car has no model.
    static void PrepareAll(SceneObject& film);

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, _isPlayer, _open, _voice, _says)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    /// Returns the models that the car needs.
    std::vector<ModelKey> Prepare();

    bool _isPlayer = false; ///< this is the player's current car
    float _open = 0.35f, _openBefore = 0;
    Ref<SoundEmitter> _voice; ///< plays the car's sound that `_says` names, such as "engine"
    std::string _says;
    Vec3 _last, _ahead; // position and forward direction in the last frame
    CarJaws _jaws;
    CarEyes _eyes;
    Ref<Car_WheelsArt_Controller> _wheels;
};
