#include "game/level/destructibles/cocoon.h"

#include "engine/scene/time.h"
#include "game/actors/car_player.h"
#include "game/data/config/game_constants.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/factories.h"

COMPONENT(Cocoon)

void Cocoon::Spin(Car_Civil& civil) {
    SceneObject* object = Templates::Make(GameConstants::Instance().PathToPrefab_Cocoon);
    auto* cocoon = object ? object->Get<Cocoon>() : nullptr;
    if (!cocoon) return;
    cocoon->GetTransform().SetPosition(civil.Position());
    cocoon->StartTransformToEnemy(civil.CocoonTranformToEnemyType);
    civil.Object().Destroy();
}
void Cocoon::OnEnabled() {
    mainCollider->SetRadius(0.01f);
    artGO->SetLocalScale({});
    if (BarSystem) BarSystem->SetValue(0);
}
void Cocoon::StartTransformToEnemy(Pool::Enemy enemyType) { Start(Hatch(enemyType)); }

Routine Cocoon::Hatch(Pool::Enemy enemyType) {
    for (float time = 0; time < timeScaling;) {
        time += Time::Delta();
        const float scale = scaleArtCocoon * Clamp01(time / timeScaling);
        artGO->SetLocalScale(Vec3::One() * scale);
        mainCollider->SetRadius(scale);
        co_await NextFrame();
    }
    for (float time = 0; time < timeTransforming;) {
        time += Time::Delta();
        if (BarSystem) BarSystem->SetValue(time / timeTransforming);
        co_await NextFrame();
    }

    if (BarSystem) BarSystem->Show(false);
    mainCollider->SetEnabled(false);
    artGO->Object().SetActive(false);
    scrapBottomGO->Object().SetActive(true);
    if (TransformParticle) TransformParticle->SetActive(Fight::IsGamePlay()); // or its sound would be heard on the results screen
    const auto& enemies = AbstractLevelController::AliensFactory;
    if (enemies && enemies->GetIsCanGenerate()) _carEnemy = enemies->CreateEnemyByType(enemyType, Position() + _offset, Rotation());
    if (_carEnemy) {
        _carEnemy->Rigidbody()->SetKinematic(true);
        co_await Seconds(0.8f);
        if (_carEnemy) _carEnemy->Rigidbody()->SetKinematic(false);
    }

    co_await Seconds(5);
    const Vec3 scale = scrapBottomGO->LocalScale();
    for (float left = timeScaling; left > 0; left -= Time::Delta()) {
        scrapBottomGO->SetLocalScale(scale * (left / timeScaling));
        co_await NextFrame();
    }
    Object().Destroy();
}

void Cocoon::OnContactEnter(const Contact& contact) {
    if (contact.other.Get<Car_Player>()) DestroyCocoon();
}
void Cocoon::TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& by) {
    if (IsDeath()) return;
    DestroyCocoon();
    _onTakeDamage(attacker, type, damage);
    Fight::onKill()({*this, {attacker, type, damage, by}});
}
void Cocoon::DestroyCocoon() {
    if (std::exchange(_isDestroying, true)) return;
    StopRoutines();
    if (_carEnemy) {
        _carEnemy->Rigidbody()->SetKinematic(false);
        _carEnemy->KillCompletely();
    }
    _onDead(*this);
    destructObjectSystem->Destruct();
}
