#pragma once

#include "engine/animation/animator.h"
#include "game/foundation/pools.h"

#include <map>
#include <string>

/// Everything that comes and goes all the time, by its kind. The template of a kind is called like it, in the folder of its
/// enum: `bombs/cherry_bomb1`, `enemies/enemy_01_01`.
namespace PoolV2 {
PoolOfObjects& Of(const EnumTable& kinds, int kind);
/// Handed out switched off, where it was left: place it, then activate it. Null, and a log line, without a template.
template<class TItem, NamedEnum TKind> TItem* Get(TKind kind) {
    SceneObject* object = Of(EnumTableOf(kind), int(kind)).GetObject();
    return object ? object->Get<TItem>() : nullptr;
}
void FreeAll();
}

/// A pooled effect that is free again when it is switched off.
class GFX : public BasePoolElement {
public:
    ::Animator* Animator() const { return Object().GetInChildren<::Animator>(); }
    FIELDS_OF(BasePoolElement, seconds)

    float seconds = 0; ///< switches itself off after so long; 0: somebody else does

protected:
    void OnEnabled() override;
    void OnDisabled() override { SetUnUse(); }

private:
    Routine End();
};
