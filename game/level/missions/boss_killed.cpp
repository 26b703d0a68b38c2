#include "game/contracts/pool_keys.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Defeat the level's boss. The HUD shows its health instead of a count.
class BossKilledMission : public Mission {
    void Build(ObjectPlacer& placer) const override {
        if (Boss() == Pool::Enemy::none) placer.LogShortage("bosses");
    }
    void Begin(Level_Controller& level) override {
        level.AliensFactory->onDead.Add(*this, [this](Car_Enemy& enemy) {
            if (enemy.CurrentActorType() == ActorType::Boss) Count();
        });
    }
    Objects Targets() override {
        Car_Enemy* boss = Level_Controller::AliensFactory->GetBoss();
        return boss ? Objects{&boss->Object()} : Objects(); // null before the boss appears
    }
    bool HasCount() const override { return false; }
};
const Mission::Registration<BossKilledMission> registration("BossKilled");
}
