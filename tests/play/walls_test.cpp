#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "game/bots/driver.h"
#include "game/contracts/layers.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/level/traps/damage_zones.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

class Walls : public testing::TestWithParam<const char*> {
protected:
    void SetUp() override {
        ASSERT_TRUE(_play.RunUntil([] { return Driver::FindCar() && Fight::IsGamePlay(); }, 20));
        _car = Driver::FindCar();
        _car->IsImmortal = true;
        _start = _car->Position();
        _clock.Set({.stopsClock = true});
        Level_Controller::Instance()->Missions->MainMission().IsActive = false; // the level can't be won
        AbstractLevelController::AliensFactory->StopALLgeneration = true;
        AbstractLevelController::AliensFactory->OffAllEnemy();
        for (DeadTrigger* water : Scenes::FindAll<DeadTrigger>()) water->Object().SetActive(false);
    }

    /// Finds a random place and direction with an obstacle ahead. Returns false if there is none.
    bool FindWall(Vec3& position, Quat& turn, RayHit& wall) const {
        if (!Navigation::NearestPoint(_start + Vec3{Random::Range(-60.0f, 60.0f), 0, Random::Range(-60.0f, 60.0f)}, 5, position)) return false;
        turn = Quat::Euler(0, Random::Range(0.0f, 360.0f), 0);
        return Physics::Raycast(position + Vec3{0, 0.5f, 0}, turn * Vec3::Forward(), 9, wall, Physics::Mask(Layers::Object)) && wall.distance > 3;
    }

    /// Drives into an obstacle somewhere, at full speed. Returns false if there was none, or if the car slid along it.
    bool Ram() {
        Vec3 position;
        Quat turn;
        RayHit wall;
        if (!FindWall(position, turn, wall)) return false;
        _car->GetTransform().SetPose({position + Vec3{0, 0.1f, 0}, turn});
        _car->Rigidbody()->SetVelocity(turn * Vec3{0, 0, 9});
        _car->Rigidbody()->SetAngularVelocity({});
        _play.Run(wall.distance / 9 + 0.5f);
        return _car->Rigidbody()->Velocity().Flat().Length() < 1.5f;
    }

    /// Steers toward the way out, and returns the seconds until the car has left the obstacle.
    float Leave() {
        const Vec3 stop = _car->Position(), nose = _car->Forward();
        std::vector<Vec3> path;
        if (Navigation::FindPath(stop, _start, path) == Navigation::PathStatus::None || path.size() < 2) return 0;
        const Vec3 out = path[1] - stop;
        const char* key = nose.z * out.x - nose.x * out.z > 0 ? "Right" : "Left";
        Input::PressKey(key);
        int frames = 0;
        while (frames < 300 && Distance(_car->Position(), stop) < 0.7f) _play.Frames(), ++frames;
        Input::ReleaseKey(key);
        return float(frames) / 60;
    }

    /// Puts the car into a wall until its center is behind the surface, as a crowd of cars may push it. Returns false if there was no
    /// wall, or if the car ends up on a ramp.
    bool Squeeze() {
        Vec3 position;
        Quat turn;
        RayHit wall;
        if (!FindWall(position, turn, wall) || wall.collider->Object().Name() != "Wall") return false;
        _car->GetTransform().SetPose({(wall.point - wall.normal * 0.8f).Flat() + Vec3{0, 0.1f, 0}, turn});
        _car->Rigidbody()->SetVelocity({});
        _play.Run(1.5f);
        return _car->Position().y < 0.3f;
    }

    Car& GetCar() { return *_car; }

private:
    Play _play{GetParam()};
    Car* _car = nullptr;
    Vec3 _start;
    Fight::Hold _clock;
};

TEST_P(Walls, DontHoldACarThatSteersAway) {
    int rams = 0;
    for (int tries = 0; rams < 125 && tries < 8000; ++tries) {
        if (!Ram()) continue;
        ++rams;
        const Vec3 position = GetCar().Position();
        EXPECT_LE(Leave(), 1.25f) << "at " << position.x << ", " << position.z;
    }
    EXPECT_EQ(rams, 125);
}

TEST_P(Walls, PushOutACarThatIsSqueezedIntoThem) {
    for (int squeezed = 0; squeezed < 25;) {
        if (!Squeeze()) continue;
        ++squeezed;
        const Vec3 position = GetCar().Position();
        Vec3 road;
        EXPECT_TRUE(Navigation::NearestPoint(position, 1.8f, road)) << "at " << position.x << ", " << position.z;
    }
}
INSTANTIATE_TEST_SUITE_P(Places, Walls, testing::Values("1_5", "1_3", "2_3", "3_6", "3_1"));
