#include "game/actors/actor.h"

void Actor::OnCreated() {
    hp.onCurrentIsOver().Add(*this, [this] {
        if (!_isDeath) Kill();
    });
    hp.SetMax(_hp);
    hp.SetCurrent(_hp);
}
void Actor::TakeDamage(IActor* attacker, DamageType type, float damage, const OnKill& onKill) {
    if (_isDeath) return;
    hp.Decrease(damage);
    _onTakeDamage(attacker, type, damage);
    if (_isDeath && onKill) onKill(*this);
}
void Actor::Kill() {
    if (_isDeath) throw std::logic_error("Can not kill while IsDead == true");
    _isDeath = true;
    _onDead(*this);
}
