#pragma once

#include "engine/core/tracked.h"

/// The attention markers on a screen's buttons.
class IMarkerSystem {
public:
    virtual ~IMarkerSystem() = default;
    /// Reckons anew what deserves one.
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
