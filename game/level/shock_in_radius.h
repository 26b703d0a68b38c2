#pragma once

#include "game/contracts/cars.h"
#include "game/contracts/fight.h"

namespace ShockInRadiusSystem {
/// Gives all cars of these types within the radius a shock that stops them for a while.
inline void Do(Vec3 point, float radius, float timeShock, const std::vector<ActorType>& actorTypes) {
    for (IActor* actor : Fight::GetActors()) {
        auto* car = dynamic_cast<IShockable*>(actor);
        if (car && actor->IsActive() && !actor->IsDeath() && Distance(actor->Position(), point) < radius &&
            std::ranges::find(actorTypes, actor->CurrentActorType()) != actorTypes.end())
            car->Shock(timeShock, 0);
    }
}
}
