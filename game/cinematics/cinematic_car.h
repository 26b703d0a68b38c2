#pragma once

#include "engine/render/model.h"
#include "engine/scene/animatable.h"
#include "game/actors/car_jaws.h"
#include "game/actors/car_wheels.h"

/// A car that acts: its wheels turn and steer as it moves, and an animator opens its jaws (Fill, 0 to 1). One hears
/// them snap shut.
class CinematicCar : public Component, public IAnimatable {
public:
    /// Another model in place of the present one, with its voice. To be given before its first frame.
    void SetArt(const std::string& path);
    /// Lets all below take their places long before they are seen. Without it the player's car has no model.
    static void PrepareAll(SceneObject& film);

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, _isPlayer, _open, _voice, _says)

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    /// Tells what has to be made for it.
    std::vector<ModelWish> Prepare();

    bool _isPlayer = false; ///< the car that the player drives now
    float _open = 0.35f, _openBefore = 0;
    Ref<SoundEmitter> _voice; ///< gets the sound `_says` of whatever car this is
    std::string _says;
    Vec3 _last, _ahead; // where it was, and where its nose pointed
    CarJaws _jaws;
    Ref<Car_WheelsArt_Controller> _wheels;
};
