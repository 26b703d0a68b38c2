#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "game/contracts/layers.h"
#include "game/level/level_controller.h"
#include "game/level/resource_pickups.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

TEST(ResourcePickups, OfOneVictimDontOverlap) {
    constexpr float Ring = 0.72f; // radius of the ring drawn around each pickup
    const Vec3 plain{0, 200, 0};  // far above the level
    Play play("1_1");
    play.CountDown();
    SceneObject& ground = SceneObject::Create("Ground");
    ground.SetLayer(Layers::Ground);
    ground.GetTransform().SetPosition(plain + Vec3{0, -1, 0});
    ground.Add<BoxCollider>().SetSize({100, 2, 100});
    for (uint64_t seed = 1; seed <= 100; ++seed) {
        Random::Seed(seed);
        const size_t count = 2 + seed % 4;
        std::vector<ResourceCollectible*> pickups;
        for (int tries = 0; pickups.size() != count && tries < 50; ++tries) { // some random draws are empty
            for (auto* pickup : pickups) pickup->Object().SetActive(false);
            Level_Controller::Instance()->Resources()->ResourcesSpawn(plain, int(count));
            pickups = Scenes::FindAll<ResourceCollectible>();
            std::erase_if(pickups, [&](const auto* pickup) { return pickup->GetTransform().Position().y < plain.y - 1; });
        }
        ASSERT_EQ(pickups.size(), count);
        play.Run(2);
        for (const auto* a : pickups)
            for (const auto* b : pickups)
                if (a != b) EXPECT_GT(Distance(a->GetTransform().Position(), b->GetTransform().Position()), 2 * Ring) << seed << ": " << count;
        for (auto* pickup : pickups) pickup->Object().SetActive(false);
    }
}
