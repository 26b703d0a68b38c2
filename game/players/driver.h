#pragma once

#include "engine/core/math.h"

#include <set>
#include <string>
#include <vector>

class Car;
class IActor;
class SceneObject;

/// Somebody who plays with the real keys, with the mouse or with his fingers: drives at what the arrow or the mission shows, puts the turbo in when
/// it lies straight ahead, bombs whoever follows him, and backs off a wall. No quicker than a person, and he knows no more.
class Driver {
public:
    enum class Hand { Keys, Mouse, Fingers };
    struct Habits {
        bool turbo = true, bombs = true;
        Hand hand = Hand::Keys;
    };

    explicit Driver(Habits habits) : _habits(habits) {}
    Driver(const Driver&) = delete;
    ~Driver() { LetGo(); }

    /// The car that obeys the keys, in whatever kind of level; null when there is none.
    static Car* FindCar();
    /// One frame of play.
    void Drive(Car& car);
    /// Takes the fingers off the keys.
    void LetGo();

private:
    enum class Doing { Steering, GoingStraight, Backing };

    void Begin(Doing doing, float seconds);
    void Watch(const Car& car, float seconds);
    void Steer(const Car& car);
    const SceneObject* LookAround(const Car& car);
    void Fight(const Car& car);
    void Hold(const std::string& key, bool isHeld);
    /// The key, or what stands for it.
    void Press(const std::string& key, bool isDown) const;
    void PointTo(const Car& car, Vec3 way);

    const Habits _habits;
    Doing _doing = Doing::Steering;
    float _left = 0;                   // seconds of what it is doing
    float _untilLook = 0;              // seconds
    float _standing = 0, _turning = 0; // seconds without a break
    std::vector<std::string> _held;
    bool _isPointing = false;
    std::set<int> _visited; // portals, while it looks for somebody

    // What it saw last
    bool _hasGoal = false;
    float _distance = 0, _angle = 0; // to the goal, and from the nose to the way there in degrees, right is positive
};
