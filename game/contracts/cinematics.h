#pragma once

#include "engine/core/enums.h"
#include "engine/core/tracked.h"

#include <functional>

class Transform;

// Interfaces for cut scenes. Owners that may be absent are reached through one function each.

/// A cut scene loaded on top of the map. The cinema starts it and is notified of its end. Its set is 600 units to the side; while
/// active, its camera (order 10) and its light override those of the map.
class IReplay {
public:
    virtual ~IReplay() = default;
    virtual void Init(std::function<void()> onCinematicEnd) = 0;
};

/// A cut scene that is part of a level. The level controller plays it, adds the letterbox and hides whatever is in the way.
class ILevelCinematic {
public:
    /// What the cut scene shows.
    CLASS_ENUM(Moment, Invasion, Cocoon, BossIntro, BossDefeat, FreedCar)
    virtual ~ILevelCinematic() = default;
    virtual Moment When() const = 0;
    /// Whether the player has seen it already, so that the level needn't play it again.
    virtual bool IsKnown() const { return false; }
    /// Sets the level whose boss and captive appear. Call before the first frame.
    virtual void SetLevel(int pack, int level) = 0;
    /// `onCinematicEnd` is called once: when it is over, or soon after a skip.
    virtual void Play(std::function<void()> onCinematicEnd) = 0;
    virtual void Skip() = 0;
    /// Destroys the cut scene and its camera.
    virtual void Leave() = 0;
};

/// The friends are dropped on the map; the map's start waits while it plays.
class IFriendsDrop {
public:
    virtual ~IFriendsDrop() = default;
    virtual bool TryStartCinema() = 0; ///< false if the scene isn't pending
    virtual bool IsPlayingCinema() const = 0;
};
inline Ref<IFriendsDrop>& FriendsDrop() {
    static Ref<IFriendsDrop> owner;
    return owner;
}

/// The map, for a cut scene that plays on it.
class IMapStage {
public:
    virtual ~IMapStage() = default;
    /// Letterbox, a skip button that calls `onSkip`, and a globe that can't be turned. Within another cut scene it only changes
    /// what skip does.
    virtual void BeginCinematic(std::function<void()> onSkip) = 0;
    virtual void EndCinematic() = 0; ///< does nothing if none is playing
    virtual void TurnTo(const Transform& place) = 0;
    virtual void TurnToCar() = 0;
    virtual bool IsTurning() const = 0; ///< true until the camera is within 2 degrees of its target
    virtual void ReinitAllItmLevels() = 0;
};
inline Ref<IMapStage>& MapStage() {
    static Ref<IMapStage> owner;
    return owner;
}
