#include "game/level/ford.h"

#include "engine/scene/scenes.h"
#include "engine/sound/sound.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"

COMPONENT(Ford)

bool Ford::IsInWater(const IActor& actor) const {
    constexpr float Depth = 0.4f, Slow = 2;
    const Vec3 position = actor.Position();
    const Body* body = actor.Rigidbody();
    return position.y < Depth && body && body->Velocity().SqrLength() > Slow * Slow &&
           std::ranges::any_of(water, [&](const LevelLayout::Region& river) { return river.Reaches(position) && river.Distance(position) > 0; });
}

void Ford::OnStep() {
    constexpr int Pause = 5;
    if (++_steps % Pause != 0) return;
    for (IActor* actor : Fight::GetActors()) {
        auto* car = dynamic_cast<Car*>(actor);
        if (!car) continue;
        const bool isInWater = IsInWater(*car);
        auto wader = std::ranges::find(_waders, car->Object().Id(), &WadingCar::car);
        if (wader == _waders.end()) {
            if (!isInWater) continue;
            auto* spray = Templates::Make("effects/spray", &car->GetTransform());
            wader = _waders.insert(wader, {car->Object().Id(), spray ? spray->Get<ParticleEffect>() : nullptr});
        }
        Wade(*wader, car->Position(), isInWater);
    }
}
void Ford::Wade(WadingCar& wader, Vec3 position, bool isInWater) const {
    if (std::exchange(wader.isInWater, isInWater) == isInWater || !wader.spray) return;
    if (!isInWater) return wader.spray->Stop();
    wader.spray->Play();
    Sound::PlayOnce("event:/Objects/Traps/ford", position);
}

void Ford::OnDestroyed() {
    for (const WadingCar& wader : _waders)
        if (wader.spray) wader.spray->Object().Destroy(); // or the spray would stay on the car, which is pooled and appears again in other levels
}
