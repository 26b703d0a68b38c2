#include "game/level/breakable_prop.h"

#include "engine/physics/collider.h"
#include "game/actors/car_player.h"
#include "game/foundation/pool_v2.h"
#include "game/level/level_controller.h"
#include "game/level/resource_pickups.h"

COMPONENT(BreakableProp)

void BreakableProp::OnBlast(Vec3) { Break(); }
void BreakableProp::OnTriggerStay(Collider& other) {
    constexpr float SpeedToBreak = 2.5f;
    const Body* body = other.AttachedBody();
    if (!body || body->Velocity().SqrLength() < SpeedToBreak * SpeedToBreak || !other.Object().Get<Car>()) return;
    if (other.Object().Get<Car_Player>())
        if (auto* level = Level_Controller::Instance()) {
            level->Action_DesctructObj();
            if (level->Resources()) level->Resources()->ResourcesTry(GetTransform().Position());
        }
    Break();
}
void BreakableProp::Break() {
    if (std::exchange(_isBroken, true)) return;
    if (auto* pieces = PoolV2::Get<GFX>(Pool::GFXs::gfx_propBreak)) {
        pieces->GetTransform().SetPosition(GetTransform().Position());
        pieces->Object().SetActive(true);
    }
    Object().SetActive(false);
}
