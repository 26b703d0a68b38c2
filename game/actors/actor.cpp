#include "game/actors/actor.h"

#include "game/actors/bar_system.h"
#include "game/contracts/fight.h"

COMPONENT(ActorHPBarVisualizer)

void Actor::OnCreated() {
    hp.onCurrentIsOver().Add(*this, [this] {
        if (!_isDeath) Kill();
    });
    hp.SetMax(_hp);
    hp.SetCurrent(_hp);
}
void Actor::TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& by) {
    if (_isDeath) return;
    hp.Decrease(damage);
    _onTakeDamage(attacker, type, damage);
    if (_isDeath) Fight::onKill()({*this, {attacker, type, damage, by}});
}
void Actor::Kill() {
    if (_isDeath) throw std::logic_error("Can not kill while IsDead == true");
    _isDeath = true;
    _onDead(*this);
}

void ActorHPBarVisualizer::OnCreated() {
    _actor = Get<Actor>();
    if (_actor) _actor->hp.onChangeCurrent().Add(*this, [this](float) { Show(); });
}
void ActorHPBarVisualizer::Show() {
    if (!_actor || !_barSystem) return;
    const float hp = _actor->CurrentHP(), most = _actor->MaxHP();
    _barSystem->SetValue(most > 0 ? hp / most : 1);
    _barSystem->Show(hp > 0 || most <= 0);
}
