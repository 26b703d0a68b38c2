#pragma once

#include "engine/render/marks.h"
#include "game/actors/car_enemy.h"

#include <optional>

/// Announces a boss's strikes, so that the player can learn their rhythm: a ring fills up before each strike, and after a few strikes
/// the boss is out of breath and can't bite. Below half of its hit points the boss burns and rests less often. Belongs to a child
/// object of the boss, together with the objects that show these signs.
class BossSigns : public Component {
public:
    /// Waits for `seconds`, but at least `_warnTime`, and fills the warning ring during the last `_warnTime` seconds. The full ring
    /// stays until `EndStrike`.
    Routine Warn(float seconds = 0);
    /// Puts the warning ring at `position` instead of around the boss. Has no effect once the ring is nearly full: the strike is about
    /// to start, or has already started.
    void AimAt(Vec3 position);
    Vec3 AimOrSelf() const { return _aim.value_or(_boss->Position()); }
    /// Hides the warning ring. Returns true if the boss has to rest now.
    bool EndStrike();
    /// True if no warning ring is shown and the boss isn't resting.
    bool IsReady() const { return !_warning->Object().IsActive() && !_weary->IsActive(); }

    FIELDS_OF(Component, _warnTime, _crouches, _restTime, _breath, _breathInFury, _warning, _edge, _filling, _weary, _fury)

protected:
    void OnEnabled() override;
    void OnStep() override;
    void OnFrame() override;
    void OnLateFrame() override;

    Car_Enemy& Boss() const { return *_boss; }

private:
    bool IsOver() const; ///< the boss is dead, or the level is over
    Routine Rest();
    void HideAll();

    float _warnTime = 1, _restTime = 2.5f; // seconds
    bool _crouches = false;                // the boss stands still while the warning ring fills up
    int _breath = 1, _breathInFury = 2;    // strikes before each rest: normally, and while the boss burns
    Ref<Transform> _warning;
    Ref<GroundMark> _edge, _filling;
    Ref<SceneObject> _weary, _fury;
    Ref<Car_Enemy> _boss;
    std::optional<Vec3> _aim;
    int _strikes = 0; // strikes since the last rest
};

/// Base class of special strikes that are added in a boss's template, not in the boss's own class.
class BossTrick : public BossSigns {
public:
    FIELDS_OF(BossSigns, _pause, _reach)

protected:
    void OnEnabled() override;
    virtual void Prepare() {}
    virtual Routine Do() = 0;

private:
    Routine RunStrikes();

    float _pause = 7.5f, _reach = 14; // seconds from a rest to the next warning; maximum distance to the target
};

/// Leaps to where the target was when the warning started, and lands with a blast.
class BossLeap : public BossTrick {
public:
    FIELDS_OF(BossTrick, _leapTime, _height)

protected:
    void Prepare() override;
    Routine Do() override;

private:
    float _leapTime = 0.9f, _height = 3.5f; // seconds, units
};

/// Drives faster for a few seconds.
class BossSteam : public BossTrick {
public:
    FIELDS_OF(BossTrick, _lasts, _faster)

protected:
    Routine Do() override;

private:
    float _lasts = 4, _faster = 2; // duration in seconds; multiplier for the squared top speed
};
