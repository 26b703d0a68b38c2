#pragma once

#include "engine/core/enums.h"
#include "engine/core/tracked.h"

#include <functional>

class Transform;

// Interfaces for cut scenes. `FriendsDrop` and `MapCinematics` return null in scenes that lack them.

/// A cut scene loaded on top of the map. The cinema starts it and is notified of its end. Its scenery is 600 units away from the map;
/// while active, its camera (order 10) and its light override those of the map.
class IReplay {
public:
    virtual ~IReplay() = default;
    virtual void Init(std::function<void()> onCinematicEnd) = 0;
};

/// A cut scene that is part of a level. The level controller plays it, adds the letterbox and hides whatever is in the way.
class ILevelCinematic {
public:
    /// The event that the cut scene shows.
    CLASS_ENUM(Moment, Invasion, Cocoon, BossIntro, BossDefeat, FreedCar)
    virtual ~ILevelCinematic() = default;
    virtual Moment When() const = 0;
    /// Whether the player has already seen the cut scene. The level then doesn't play it again.
    virtual bool HasBeenSeen() const { return false; }
    /// Sets the level whose boss and captive appear. Call before the first frame.
    virtual void SetLevel(int pack, int level) = 0;
    /// Plays the cut scene. `onCinematicEnd` is called once: at the end, or soon after a skip.
    virtual void Play(std::function<void()> onCinematicEnd) = 0;
    virtual void Skip() = 0;
    /// Destroys the cut scene and its camera.
    virtual void Leave() = 0;
};

/// The cut scene in which the friends are dropped on the map. The map's start-up waits while it plays.
class IFriendsDrop {
public:
    virtual ~IFriendsDrop() = default;
    virtual bool TryStartCinema() = 0; ///< returns false if the cut scene isn't due
    virtual bool IsPlayingCinema() const = 0;
};
inline Ref<IFriendsDrop>& FriendsDrop() {
    static Ref<IFriendsDrop> owner;
    return owner;
}

/// The map's functions for cut scenes that play on it.
class IMapCinematics {
public:
    virtual ~IMapCinematics() = default;
    /// Shows the letterbox and a skip button that calls `onSkip`, and locks the globe. During another cut scene, only changes what the
    /// skip button does.
    virtual void BeginCinematic(std::function<void()> onSkip) = 0;
    virtual void EndCinematic() = 0; ///< does nothing if no cut scene is playing
    virtual void TurnTo(const Transform& target) = 0;
    virtual void TurnToCar() = 0;
    virtual bool IsTurning() const = 0; ///< true until the camera is within 2 degrees of its target
    virtual void ReinitAllItmLevels() = 0;
};
inline Ref<IMapCinematics>& MapCinematics() {
    static Ref<IMapCinematics> owner;
    return owner;
}
