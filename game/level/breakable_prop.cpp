#include "game/level/breakable_prop.h"

#include "engine/physics/collider.h"
#include "engine/sound/sound.h"
#include "game/actors/car_player.h"
#include "game/contracts/missions.h"
#include "game/contracts/pool_keys.h"
#include "game/contracts/service_hooks.h"
#include "game/foundation/pool_v2.h"
#include "game/level/level_controller.h"
#include "game/level/resource_pickups.h"

COMPONENT(BreakableProp)

void BreakableProp::OnBlast(Vec3, Teams team) {
    const auto* level = AbstractLevelController::Running();
    Break(level && level->Player() && level->Player()->Team() == team);
}
void BreakableProp::OnTriggerStay(Collider& other) {
    constexpr float SpeedToBreak = 2.5f;
    const Body* body = other.AttachedBody();
    if (!body || body->Velocity().SqrLength() < SpeedToBreak * SpeedToBreak || !other.Object().Get<Car>()) return;
    const auto* car = other.Object().Get<Car_Player>();
    Break(car && car->IsDrivenByPlayer());
}
void BreakableProp::Break(bool isByPlayer) {
    if (std::exchange(_isBroken, true)) return;
    if (isByPlayer) {
        ServiceHooks::Get().onWeeklyAction(Contracts::WeeklyMissions_Manager::Type::DestroyObstacles, 1);
        if (auto* level = Level_Controller::Instance()) {
            ++level->Tally.destructedObjs;
            level->Resources()->ResourcesTry(GetTransform().Position());
        }
    }
    Sound::PlayOnce(refSound, GetTransform().Position());
    PoolV2::Show(Pool::GFXs::gfx_propBreak, {GetTransform().Position()});
    Object().SetActive(false);
}
