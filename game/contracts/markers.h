#pragma once

#include "engine/core/tracked.h"

/// The badges on a screen's buttons.
class IMarkerSystem {
public:
    virtual ~IMarkerSystem() = default;
    /// Recalculates which buttons need a badge.
    virtual void ReInit() = 0;
};
inline Ref<IMarkerSystem>& MapMarkerSystem() {
    static Ref<IMarkerSystem> owner;
    return owner;
}
inline Ref<IMarkerSystem>& GarageMarkerSystem() {
    static Ref<IMarkerSystem> owner;
    return owner;
}
