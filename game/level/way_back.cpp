#include "game/level/way_back.h"

#include "engine/core/log.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/body.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"

COMPONENT(WayBack)

bool WayBack::IsLost(Vec3 position) const {
    constexpr float High = 2, Near = 1.5f;
    Vec3 road;
    if (position.y > High || Navigation::NearestPoint(position, Near, road)) return false;
    bool isFree = false; // inside the outer wall and outside all others
    for (const auto& [from, to] : walls)
        if ((from.z > position.z) != (to.z > position.z) && position.x < Lerp(from.x, to.x, (position.z - from.z) / (to.z - from.z)))
            isFree = !isFree;
    return !isFree;
}

void WayBack::OnStep() {
    constexpr int Pause = 25;
    constexpr float Farthest = 15;
    if (++_steps % Pause != 0) return;
    const auto before = std::exchange(_lost, {});
    for (IActor* actor : Fight::GetActors()) {
        auto* car = dynamic_cast<Car*>(actor);
        Body* body = car && !car->IsDeath() ? car->Rigidbody() : nullptr;
        if (!body || body->IsKinematic() || !IsLost(car->Position())) continue;
        const int id = car->Object().Id();
        Vec3 road;
        if (std::ranges::find(before, id) == before.end() || !Navigation::NearestPoint(car->Position(), Farthest, road)) {
            _lost.push_back(id);
            continue;
        }
        car->GetTransform().SetPose({road + Vec3{0, 0.1f, 0}, Quat::Look(car->Forward().Flat())});
        body->SetVelocity({});
        Log::Info("{} came back from behind a wall", car->Object().Name());
    }
}
