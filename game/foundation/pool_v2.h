#pragma once

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "game/foundation/pools.h"

/// Object pools, one for each value of enums such as `Pool::Bomb`. The enum sets the folder of a pool's template, the value its name:
/// `bombs/cherry_bomb1`.
namespace PoolV2 {
PoolOfObjects& Of(const EnumTable& kinds, const EnumTable::Member& kind);
/// Returns an inactive object, still in its last position: place it, then activate it. If there is no template, logs that and returns
/// null.
template<class TItem, NamedEnum TKind> TItem* Get(TKind kind) {
    const EnumTable& kinds = EnumTableOf(kind);
    if (const auto* member = kinds.Find(int(kind))) return Of(kinds, *member).Get<TItem>();
    Log::Error("PoolMap [Pool+{} - {}] Undefined Type: {}", kinds.Name(), TypeName<TItem>(), int(kind));
    return nullptr;
}
/// Takes an object from the pool, places it and activates it.
template<class TItem, NamedEnum TKind> TItem* Spawn(TKind kind, const Pose& pose) {
    TItem* item = Get<TItem>(kind);
    if (!item) return nullptr;
    item->GetTransform().SetPose(pose);
    item->Object().SetActive(true);
    return item;
}
/// Shows an effect that the caller doesn't need to keep track of. Does nothing for 0, the kind called `none`.
template<NamedEnum TKind> void Show(TKind kind, const Pose& pose) {
    if (int(kind) != 0) Spawn<BasePoolElement>(kind, pose);
}
void FreeAll();
}

/// A pooled effect. Returns to its pool when it's deactivated.
class GFX : public BasePoolElement {
public:
    ::Animator* Animator() const { return Object().GetInChildren<::Animator>(); }
    /// Deactivates itself after `time` seconds.
    void EndIn(float time) { Start(End(time)); }
    FIELDS_OF(BasePoolElement, seconds)

    float seconds = 0; ///< lifetime after each activation; 0: other code ends it

protected:
    void OnEnabled() override;
    void OnDisabled() override { SetUnUse(); }

private:
    Routine End(float time);
};
