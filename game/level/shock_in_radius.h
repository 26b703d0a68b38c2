#pragma once

#include "game/contracts/cars.h"

/// Holds every car of some kinds around a point for a while.
class ShockInRadiusSystem {
public:
    explicit ShockInRadiusSystem(ActorsGetter funcGetActors) : _funcGetActors(std::move(funcGetActors)) {}
    void Do(Vec3 point, float radius, float timeShock, const std::vector<ActorType>& actorTypes) const {
        for (IActor* actor : _funcGetActors()) {
            auto* car = dynamic_cast<IShockable*>(actor);
            if (car && actor->IsActive() && !actor->IsDeath() && Distance(actor->Position(), point) < radius &&
                std::ranges::find(actorTypes, actor->CurrentActorType()) != actorTypes.end())
                car->Shock(timeShock, 0);
        }
    }

private:
    ActorsGetter _funcGetActors;
};
