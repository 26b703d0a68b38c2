#pragma once

#include "engine/core/enums.h"
#include "engine/core/tracked.h"

#include <functional>

class Transform;

// Who plays cut scenes, and where. Each is reached through one function, like the owners that may be absent.

/// A cut scene that was loaded on top of the map. The cinema starts it and is told of its end. Its set stands 600 units aside; a
/// camera of order 10 and a light below its controller win over those of the map while they are on.
class IReplay {
public:
    virtual ~IReplay() = default;
    virtual void Init(std::function<void()> onCinematicEnd) = 0;
};

/// A cut scene that stands in a level. The level's controller plays it, puts the letterbox around it and hides what would be in
/// the way.
class ILevelCinematic {
public:
    /// What happens in it.
    CLASS_ENUM(Moment, Invasion, Cocoon, BossIntro, BossDefeat, FreedCar)
    virtual ~ILevelCinematic() = default;
    virtual Moment When() const = 0;
    /// The player knows it, and a level needn't tell it again.
    virtual bool IsKnown() const { return false; }
    /// Whose boss and whose captive act in it; before its first frame.
    virtual void SetLevel(int pack, int level) = 0;
    /// `onCinematicEnd` is called once: when it is over, or soon after a skip.
    virtual void Play(std::function<void()> onCinematicEnd) = 0;
    virtual void Skip() = 0;
    /// It is gone, and with it its camera.
    virtual void Leave() = 0;
};

/// The friends are dropped on the map; the map's start waits while it plays.
class IFriendsDrop {
public:
    virtual ~IFriendsDrop() = default;
    virtual bool TryStartCinema() = 0; ///< false when it isn't due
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
    virtual void EndCinematic() = 0; ///< nothing when none plays
    virtual void TurnTo(const Transform& place) = 0;
    virtual void TurnToCar() = 0;
    virtual bool IsTurning() const = 0; ///< until the camera is within 2 degrees
    virtual void ReinitAllItmLevels() = 0;
};
inline Ref<IMapStage>& MapStage() {
    static Ref<IMapStage> owner;
    return owner;
}
