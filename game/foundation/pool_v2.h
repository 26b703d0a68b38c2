#pragma once

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "game/foundation/pools.h"

/// Everything that comes and goes all the time, by its kind. The template of a kind is called like it, in the folder of its
/// enum: `bombs/cherry_bomb1`, `enemies/enemy_01_01`.
namespace PoolV2 {
PoolOfObjects& Of(const EnumTable& kinds, const EnumTable::Member& kind);
/// Handed out switched off, where it was left: place it, then activate it. Null, and a log line, without a template.
template<class TItem, NamedEnum TKind> TItem* Get(TKind kind) {
    const EnumTable& kinds = EnumTableOf(kind);
    if (const auto* member = kinds.Find(int(kind))) return Of(kinds, *member).Get<TItem>();
    Log::Error("PoolMap [{} - {}] Undefined Type: {}", kinds.Name(), TypeName<TItem>(), int(kind));
    return nullptr;
}
/// One comes on there.
template<class TItem, NamedEnum TKind> TItem* Put(TKind kind, const Pose& pose) {
    TItem* item = Get<TItem>(kind);
    if (!item) return nullptr;
    item->GetTransform().SetPose(pose);
    item->Object().SetActive(true);
    return item;
}
/// An effect that nobody has to know further. 0, which kinds call `none`, shows nothing.
template<NamedEnum TKind> void Show(TKind kind, const Pose& pose) {
    if (int(kind) != 0) Put<BasePoolElement>(kind, pose);
}
void FreeAll();
}

/// A pooled effect that is free again when it is switched off.
class GFX : public BasePoolElement {
public:
    ::Animator* Animator() const { return Object().GetInChildren<::Animator>(); }
    /// Switches itself off after so many seconds.
    void EndIn(float time) { Start(End(time)); }
    FIELDS_OF(BasePoolElement, seconds)

    float seconds = 0; ///< to its end, whenever it comes on; 0: somebody else ends it

protected:
    void OnEnabled() override;
    void OnDisabled() override { SetUnUse(); }

private:
    Routine End(float time);
};
