#pragma once

#include "engine/core/math.h"

#include <set>
#include <string>
#include <vector>

class Car;
class IActor;
class SceneObject;

/// Simulates a player in a fight, through real keys, mouse or touches: drives to the targets of the mission, uses turbo when the goal
/// is straight ahead, drops bombs on pursuers, and backs off from walls. Reacts no faster than a person, and finds hidden targets only
/// within sight.
class Driver {
public:
    enum class InputDevice { Keys, Mouse, Fingers };
    struct Habits {
        bool turbo = true, bombs = true;
        InputDevice device = InputDevice::Keys;
    };

    explicit Driver(Habits habits) : _habits(habits) {}
    Driver(const Driver&) = delete;
    ~Driver() { LetGo(); }

    /// The car that the player controls, in any kind of level; null if there is none.
    static Car* FindCar();
    /// Call once per frame of play.
    void Drive(Car& car);
    /// Releases all keys and touches.
    void LetGo();

private:
    enum class Doing { Steering, GoingStraight, Backing };

    void Begin(Doing doing, float seconds);
    void Watch(const Car& car, float seconds);
    void Steer(const Car& car);
    const SceneObject* LookAround(const Car& car);
    void Fight(const Car& car);
    void Hold(const std::string& key, bool isHeld);
    /// Presses or releases a key, or its equivalent on the mouse or touch screen.
    void Press(const std::string& key, bool isDown) const;
    void PointTo(const Car& car, Vec3 direction);

    const Habits _habits;
    Doing _doing = Doing::Steering;
    float _left = 0;                   // seconds left of the current action
    float _untilLook = 0;              // seconds until the driver looks again
    float _standing = 0, _turning = 0; // seconds that the car has stood still; seconds that it has turned the same way
    std::vector<std::string> _held;
    bool _isPointing = false;
    std::set<int> _visited; // portals visited in search of targets

    // What the driver saw last
    bool _hasGoal = false;
    float _distance = 0, _angle = 0; // distance to the goal; angle from the car's heading to the path, in degrees, positive to the right
};
