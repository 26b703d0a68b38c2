#include "engine/physics/physics.h"
#include "engine/scene/scene_reader.h"
#include "game/level/custom_studio_event_handler.h"
#include "game/level/level_controller.h"
#include "game/level/optimisation.h"
#include "tests/game/actors/brawl.h"

#include <gtest/gtest.h>

TEST(FarAndNear, TrafficAndSawsRestWhileThePlayerIsFarAway) {
    Play play("1_5"); // the harbour, with a saw
    ASSERT_TRUE(play.RunUntil([] { return Fight::IsGamePlay(); }, 10));
    auto& level = *Level_Controller::Instance();
    Car_Player& player = *level.Player();
    player.IsImmortal = true;
    player.Rigidbody()->SetKinematic(true); // stays where it is put
    auto* saw = Scenes::FindFirst<Rotator>();
    ASSERT_TRUE(saw);
    std::vector<Vec3> places = {saw->GetTransform().Position()};
    for (Car_Civil* civil : AbstractLevelController::CivilFactory->GetAll()) places.push_back(civil->Position());
    int near = 0, far = 0;
    const auto check = [&](Vec3 place, bool isOn) {
        const float distance = Distance(place, player.Position());
        if (distance > 40 && distance < 50) return; // it may have come there since the last look
        EXPECT_EQ(isOn, distance < 45) << distance;
        ++(distance < 45 ? near : far);
    };
    for (const Vec3 place : places) {
        player.GetTransform().SetPosition(place + Vec3{0, 1, 2});
        play.Run(1.3f);
        check(saw->GetTransform().Position(), saw->IsEnabled());
        for (Car_Civil* civil : AbstractLevelController::CivilFactory->GetAll()) check(civil->Position(), civil->Object().IsActive());
    }
    EXPECT_GT(near, 4);
    EXPECT_GT(far, 2);

    player.GetTransform().SetPosition(places.front() + Vec3{0, 1, 2});
    play.Run(1.3f);
    EXPECT_TRUE(saw->IsEnabled());
    level.FailLevel();
    play.Run(1.3f);
    EXPECT_FALSE(saw->IsEnabled()) << "the level is over";
}

TEST(FarAndNear, AThingIsHeldWhileItsPhysicsAreOff) {
    Play play;
    SceneObject& crate = SceneObject::Create("crate");
    crate.GetTransform().SetPosition({0, 20, 0});
    crate.Add<Body>();
    SceneObject::Create("shape", &crate.GetTransform()).Add<BoxCollider>();
    auto& physics = crate.Add<EnableDisablePhysics>();
    const auto fallIn = [&](float seconds) {
        const float from = crate.GetTransform().Position().y;
        play.Run(seconds);
        return from - crate.GetTransform().Position().y;
    };
    const auto canBeTouched = [&] {
        Collider* found[4];
        return Physics::OverlapSphere(crate.GetTransform().Position(), 0.5f, found) > 0;
    };
    EXPECT_GT(fallIn(0.5f), 0.5f);
    physics.typeOnEnableAction = EnableDisablePhysics::Type::DisablePhysics;
    crate.SetActive(false);
    crate.SetActive(true);
    EXPECT_EQ(fallIn(0.5f), 0);
    EXPECT_FALSE(canBeTouched());
    physics.EnablePhysics();
    EXPECT_TRUE(canBeTouched());
    EXPECT_GT(fallIn(0.5f), 0.5f);
}

TEST(FarAndNear, ASoundBeginsAndEndsWithTheCarsItIsMeantFor) {
    Brawl brawl;
    auto& gate = Templates::Copy(*SceneReader::ReadTemplateText(R"(
        <object id="gate" layer="Object">
            <BoxCollider size="4,4,4" isTrigger="true"/>
            <SoundEmitter event="event:/Objects/Traps/saw" playsOnEnable="false"/>
            <CustomStudioEventHandler playEvent="TriggerEnter" stopEvent="TriggerExit" isCheckPlayer="true" studioEventEmitter="gate"/>
        </object>)",
                                                                "gate"));
    const auto* sound = gate.Get<SoundEmitter>();
    auto& civil = brawl.Make<Car_Civil>("cars/civil_1", {0, 0.1f, 0});
    AbstractLevelController::CivilFactory->OnCreate(civil);
    brawl.Run(0.2f);
    EXPECT_FALSE(sound->IsPlaying());
    civil.GetTransform().SetPosition({40, 0.1f, 0});
    auto& player = brawl.PutPlayer({0, 0.1f, 0});
    brawl.Run(0.2f);
    EXPECT_TRUE(sound->IsPlaying());
    player.GetTransform().SetPosition({20, 0.1f, 0});
    brawl.Run(0.2f);
    EXPECT_FALSE(sound->IsPlaying());
}
