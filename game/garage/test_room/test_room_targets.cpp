#include "game/garage/test_room/test_room_targets.h"

#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/on_car_effect.h"
#include "game/contracts/pool_keys.h"
#include "game/foundation/pool_v2.h"

COMPONENT(MoveRightleftObj)

void MoveRightleftObj::OnFirstFrame() {
    if (Speed > 0) Start(Slide());
}
Routine MoveRightleftObj::Slide() {
    for (float end = MaxPoX;; end = end == MaxPoX ? MinPoX : MaxPoX) {
        for (Vec3 position = GetTransform().LocalPosition(); position.x != end; co_await NextFrame()) {
            position.x = MoveTowards(position.x, end, Speed * Time::Delta());
            GetTransform().SetLocalPosition(position);
        }
        co_await Seconds(Delay);
    }
}

void MoveRightleftObj::Kill() {
    Actor::Kill();
    PoolV2::Show(Pool::GFXs::gfx_propBreak, {PhysicGlobalWorldBounds().Center(), Quat()});
    Sound::PlayOnce("event:/Objects/Break/wood", Position());
    Object().SetActive(false);
}

void MoveRightleftObj::Shock(float sec, float dmg, const Weapon& by) {
    if (!_shock.IsRunning()) _shock = Start(BeShocked(sec, dmg, by));
}
Routine MoveRightleftObj::BeShocked(float sec, float dmg, Weapon by) {
    if (auto* effect = PoolV2::Get<GFX>(Pool::GFXs::GFX_shockCharges_blue)) {
        effect->Object().SetActive(true);
        if (auto* lightning = effect->Get<Car_OnCar_Effect>()) lightning->Flash(GetTransform(), sec);
    }
    for (; sec > 0; sec -= Time::Delta()) {
        TakeDamage(nullptr, DamageType::Eat, dmg, by);
        co_await NextFrame();
    }
}
