#include "game/weapons/hits.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/contracts/fight.h"
#include "game/contracts/game_states.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/shell/game.h"

#include <array>

INTERFACE(IBlastable)
INTERFACE(IImmovable)

IActor* FindVictim(const Collider& collider, Teams team) {
    if (Game::CurrentState() == Game::GameState::TestRoom) return collider.Object().Get<IActor>();
    const auto actors = Fight::GetActors();
    IActor* actor = EntitiesEnurableHandler::FindByInstanceId(actors, collider.Object().Id());
    return EntitiesEnurableHandler::IsValid(actor) && TeamsUtility::IsOpponent(team, actor->Team()) ? actor : nullptr;
}

namespace {
/// Returns the fraction of a push that the object gets. Light objects would otherwise fly out of sight.
float PushFraction(const SceneObject& object) {
    if (object.Tag() == "Drone") return 0.25f;
    return object.Layer() == Layers::HollowScraps ? 0.1f : 1;
}
/// Breaks the object if it can break. Returns whether to push it, too.
bool Break(const Ref<SceneObject>& object, Vec3 from, Teams team) {
    const bool isPushed = !object->Get<IImmovable>();
    for (auto* blastable : object->GetAll<IBlastable>()) {
        blastable->OnBlast(from, team);
        if (!object) return false;
    }
    return isPushed;
}
}

void Blast::GoOff(const std::function<void(IActor&)>& hurt) const {
    Collider* found[64];
    const int count = Physics::OverlapSphere(center, radius, found, layers);
    std::array<Ref<Collider>, std::size(found)> hits; // weak references: a hit may destroy other objects, for example by another explosion
    std::copy_n(found, count, hits.begin());
    for (const auto& hit : hits) {
        if (!hit) continue;
        const Ref<SceneObject> object = &hit->Object();
        const Ref<Body> body = hit->AttachedBody();
        IActor* victim = hurt ? FindVictim(*hit, team) : nullptr;
        if (!victim && isSparingFriends && object->Get<IActor>() && !object->Get<IBlastable>()) continue;
        if (!victim && !Break(object, center, team)) continue;
        if (body) body->AddExplosionForce(force * PushFraction(*object), center, pushRadius);
        if (victim && Fight::IsGamePlay()) hurt(*victim);
    }
}
