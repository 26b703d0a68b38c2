#include "engine/core/tracked.h"

namespace {
RefAnchor nobody{nullptr, 1}; // shared by all references that are made to an object after its destruction
}

void Tracked::Forget() {
    _isDestroyed = true;
    if (!_anchor) return;
    _anchor->target = nullptr;
    if (--_anchor->users == 0) delete _anchor;
    _anchor = nullptr;
}

RefAnchor* Tracked::GetAnchor() const {
    if (_isDestroyed) return &nobody;
    if (!_anchor) _anchor = new RefAnchor{const_cast<Tracked*>(this), 1};
    return _anchor;
}

void RefBase::Assign(const Tracked* target, void* typed) {
    RefAnchor* anchor = target ? target->GetAnchor() : nullptr;
    if (anchor) ++anchor->users;
    Release();
    _anchor = anchor;
    _target = typed;
}

void RefBase::Release() {
    if (_anchor && --_anchor->users == 0) delete _anchor;
}
