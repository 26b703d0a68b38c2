#pragma once

#include "game/actors/car_jaws.h"
#include "game/contracts/actors.h"

class Car;
class Model;

/// How a car's body moves: it leans, squats, opens its jaws, bites and looks at its prey. All of it is only shown.
class CarBodyArt : public Component {
public:
    FIELDS_OF(Component, lean, chewing)
    float lean = 10;   ///< degrees out of a turn
    float chewing = 4; ///< bites a second

protected:
    void OnFirstFrame() override;
    void OnLateFrame() override;

private:
    void Chew();
    void Lean();
    void Flash();
    void Look();
    void FindPrey();
    /// Degrees to the right, at most 30, and down.
    void LookAt(float turn, float down);

    Ref<Car> _car;
    CarJaws _jaws;
    ModelJoint _pupilLeft, _pupilRight;
    Ref<Model> _model;
    Ref<Transform> _body;
    Vec3 _size = Vec3::One();
    float _open = 0.35f, _shownOpen = -1, _leanNow = 0, _pitchNow = 0, _chew = 0, _lunge = 0, _squash = 0, _height = 0;
    float _lastHp = 0, _sinceFlash = 1;
    Ref<IActor> _prey;
    float _gaze = 0; // seconds until it looks about again
    /// The player's car among invaders, or in a match. It has a bright line then, or one would lose it.
    bool _isBeset = false;
};
