#include "game/actors/car_enemy.h"
#include "game/contracts/items.h"
#include "game/foundation/pool_v2.h"
#include "game/level/collectibles.h"
#include "game/level/traps/trap.h"
#include "game/weapons/bomb.h"
#include "game/weapons/bullet.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

namespace {
/// When enabled, takes an object from a pool.
class Taker : public Component {
public:
    GFX* taken = nullptr;
    FIELDS_OF(Component)

protected:
    void OnEnabled() override {
        taken = PoolV2::Get<GFX>(Pool::GFXs::GFX_shockCharges_blue);
        taken->Object().SetActive(true);
    }
};

template<class TItem, NamedEnum TKind> void ExpectTemplates() {
    for (const TKind kind : EnumValues<TKind>())
        if (EnumName(kind) != "none") EXPECT_TRUE(PoolV2::Get<TItem>(kind)) << EnumName(kind);
}
}

TEST(Pools, DontGrowFromSceneToScene) {
    Play play;
    Scenes::AddProvider([](const std::string& name, std::vector<std::unique_ptr<SceneObject>>& roots, bool checkOnly) {
        if (name != "taker") return false;
        if (!checkOnly) roots.push_back(Scenes::MakeRoot("taker"));
        if (!checkOnly) roots.back()->Add<Taker>();
        return true;
    });
    const auto& kinds = EnumTableOf(Pool::GFXs{});
    const PoolOfObjects& pool = PoolV2::Of(kinds, *kinds.Find("GFX_shockCharges_blue"));
    Scenes::Load("taker");
    play.Frames();
    const int count = pool.Count();
    for (int i = 0; i < 10; ++i) {
        Scenes::Load("taker");
        play.Frames();
        const GFX& taken = *play.Find<Taker>("taker").taken;
        EXPECT_TRUE(taken.IsUsing() && taken.Object().IsActive());
    }
    EXPECT_EQ(pool.Count(), count);
}

TEST(Pools, ReturnTheFirstFreeObject) {
    Play play;
    const auto take = [] { return PoolV2::Get<Bomb>(Pool::Bomb::bomb2); };
    Bomb *first = take(), *second = take(), *third = take();
    EXPECT_NE(first, second);
    third->SetUnUse();
    first->SetUnUse();
    EXPECT_EQ(take(), first);
    second->Object().Destroy();
    EXPECT_EQ(take(), third);
    EXPECT_TRUE(take());

    EXPECT_FALSE(PoolV2::Get<Bomb>(Pool::Bomb(77)));
    play.ExpectError("PoolMap [Pool+Bomb - Bomb] Undefined Type: 77");
}

TEST(Pools, HaveATemplateForEachKind) {
    Play play;
    ExpectTemplates<Bullet, Pool::BulletType>();
    ExpectTemplates<Car_Enemy, Pool::Enemy>();
    ExpectTemplates<Bomb, Pool::Bomb>();
    ExpectTemplates<Explotion, Pool::Exp>();
    ExpectTemplates<GFX, Pool::GFXs>();
    ExpectTemplates<Trap, Pool::Trap>();
    ExpectTemplates<Projectile, Pool::ProjectilesImpacts>();
    ExpectTemplates<BaseCollectible, Pool::Bonus>();
    ExpectTemplates<BaseCollectible, Contracts::ResourcesCollectibles_Controller::Type>();
}
