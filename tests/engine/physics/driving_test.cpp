#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "tests/engine/physics/car.h"

#include <gtest/gtest.h>

namespace {
/// A template's values for a car, and how the car should drive with them. Speeds in units per second, angles in degrees.
struct Model {
    const char* name;
    float push, maxSquaredSpeed, turn, mass;
    float straight, radius, drift, coasting, slowed, nearTarget;
};

/// Pushes and turns a car as the game does, without the rest of the game.
class Drive {
public:
    explicit Drive(const Model& model) : _model(model) {
        SceneObject& ground = SceneObject::Create("ground");
        ground.SetLayer(13);
        ground.GetTransform().SetPosition({0, -0.5f, 0});
        auto& box = ground.Add<BoxCollider>();
        box.SetSize({200, 1, 200});
        box.SetFriction(1);

        _body = &MakeCar({});
        _body->SetMass(model.mass);
    }
    ~Drive() { Frame::Reset(); }

    void Run(float seconds, float turn = 0, float push = 1) {
        Transform& place = _body->GetTransform();
        for (int step = int(seconds * 50); step > 0; --step) {
            if (turn != 0) place.SetRotation(Quat::AngleAxis(turn, place.Up()) * place.Rotation());
            if (_body->Velocity().SqrLength() < _model.maxSquaredSpeed * cap)
                _body->AddForce(place.Forward() * (_model.push * push * cap), ForceMode::Acceleration);
            Frame::Advance(0.02f);
        }
    }
    float Speed() const { return _body->Velocity().Length(); }
    float DriftAngle() const { return Angle(_body->Velocity().Flat(), _body->GetTransform().Forward().Flat()); }

    float cap = 1; // scales top speed and push; below 1 while the car is slowed down

private:
    const Model& _model;
    Body* _body;
};
}

TEST(Driving, CarsReachTheirIntendedSpeedAndTurningRadius) {
    const Model models[] = {
        {"player, new", 40, 100, 2.0f, 20, 10.0f, 5.7f, 36, 0.56f, 0, 0},
        {"player, half way", 40, 144, 2.3f, 20, 11.9f, 5.8f, 43, 0.64f, 0, 0},
        {"player, all upgrades", 40, 196, 2.6f, 20, 13.8f, 6.2f, 44, 0.70f, 0, 0},
        {"enemy, slow", 28, 64, 2.5f, 15, 7.9f, 3.6f, 41, 0.44f, 1.5f, 2.8f},
        {"enemy, normal", 32, 90, 2.8f, 15, 9.4f, 3.8f, 45, 0.52f, 5.7f, 3.4f},
        {"enemy, fast", 36, 110, 2.8f, 15, 10.4f, 4.2f, 45, 0.56f, 7.5f, 4.0f},
        {"minion", 32, 100, 3.0f, 4, 9.9f, 3.5f, 47, 0.54f, 6.3f, 3.4f},
        {"boss", 32, 81, 2.0f, 60, 8.9f, 5.1f, 36, 0.50f, 4.7f, 3.3f},
        {"civil", 25, 60, 2.0f, 15, 7.6f, 4.0f, 35, 0.44f, 0.6f, 0},
    };
    for (const Model& model : models) {
        SCOPED_TRACE(model.name);
        Drive drive(model);
        drive.Run(0.55f);
        EXPECT_GT(drive.Speed(), 0.85f * model.straight);
        drive.Run(1);
        EXPECT_NEAR(drive.Speed(), model.straight, 0.05f * model.straight);

        float coasting = 0;
        for (; drive.Speed() * drive.Speed() >= 5; coasting += 0.02f) drive.Run(0.021f, 0, 0);
        EXPECT_NEAR(coasting, model.coasting, 0.05f);

        drive.Run(4, model.turn);
        EXPECT_NEAR(drive.Speed() / (model.turn * 50 * DegToRad), model.radius, 0.1f * model.radius);
        EXPECT_NEAR(drive.DriftAngle(), model.drift, 4);

        if (model.nearTarget > 0) {
            drive.Run(2, 0, 0.3f);
            EXPECT_NEAR(drive.Speed(), model.nearTarget, 0.15f * model.nearTarget);
        }
        if (model.slowed > 0) {
            drive.cap = (model.maxSquaredSpeed - 50) / model.maxSquaredSpeed;
            drive.Run(2);
            EXPECT_NEAR(drive.Speed(), model.slowed, 0.15f * model.slowed + 0.1f);
        }
    }
}
