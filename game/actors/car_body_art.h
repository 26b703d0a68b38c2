#pragma once

#include "game/actors/car_face.h"
#include "game/contracts/actors.h"

class Car;
class Model;

/// Animates a car's body: it leans, squats, opens its jaws, bites and looks at its prey. Purely cosmetic.
class CarBodyArt : public Component {
public:
    FIELDS_OF(Component, lean, chewing)
    float lean = 10;   ///< largest roll toward the outside of a curve, in degrees
    float chewing = 4; ///< bites per second

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    void Chew();
    void Lean();
    void Flash();
    float FlashFor(float loss) const;
    void Look();
    void FindPrey();

    Ref<Car> _car;
    CarJaws _jaws;
    CarEyes _eyes;
    Ref<Model> _model;
    Ref<Transform> _body;
    Vec3 _size = Vec3::One();
    float _open = 0.35f, _shownOpen = -1, _leanNow = 0, _pitchNow = 0, _chew = 0, _lunge = 0, _squash = 0, _height = 0;
    float _shownHp = 0;                // hit points at the last flash
    float _flash = 0, _sinceFlash = 1; // strength of the last flash; seconds since it began
    Ref<IActor> _prey;
    float _gaze = 0; // seconds until the next search for prey
};
