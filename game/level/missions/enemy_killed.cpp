#include "game/level/factories.h"
#include "game/level/level_controller.h"

namespace {
/// Kill invaders. Those killed by others count, too, but minions don't.
class EnemyKilledMission : public Mission {
    std::optional<int> InvaderLimit() const override { return int(TargetCount); }
    void Begin(Level_Controller& level) override {
        level.AliensFactory->onDead.Add(*this, [this](Car_Enemy& enemy) {
            if (enemy.CurrentActorType() != ActorType::Minion) Count();
        });
    }
    Objects Targets() override {
        Objects enemies;
        for (Car_Enemy* enemy : Level_Controller::AliensFactory->GetAll()) enemies.push_back(&enemy->Object());
        return enemies;
    }
};
const Mission::Registration<EnemyKilledMission> registration("EnemyKilled");
}
