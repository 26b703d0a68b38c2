#pragma once

#include "engine/render/marks.h"
#include "game/actors/car_enemy.h"

#include <optional>

/// Tells what a boss is up to, so that one learns its rhythm: a ring fills before it strikes, and after some strikes it is out of
/// breath and can't bite. From half of its hit points on it burns, and rests later. Stands below the boss, with what shows each of
/// these.
class BossSigns : public Component {
public:
    /// Waits so many seconds, or as long as the ring takes. It is full at their end, and stays until the strike has ended.
    Routine Warn(float seconds = 0);
    /// The ring lies there, not around the boss. One that is nearly full stays: what it warns of leaves in a moment, or is in the air.
    void AimAt(Vec3 place);
    Vec3 AimOrSelf() const { return _aim.value_or(_boss->Position()); }
    /// True when it needs a rest now.
    bool EndStrike();
    /// No ring is out, and it is in breath.
    bool IsReady() const { return !_warning->Object().IsActive() && !_weary->IsActive(); }

    FIELDS_OF(Component, _warnTime, _crouches, _restTime, _breath, _breathInFury, _warning, _edge, _filling, _weary, _fury)

protected:
    void OnEnabled() override;
    void OnStep() override;
    void OnFrame() override;
    void OnLateFrame() override;

    Car_Enemy& Boss() const { return *_boss; }

private:
    bool IsOver() const; ///< he is dead, or his level has ended
    Routine Rest();
    void HideAll();

    float _warnTime = 1, _restTime = 2.5f; // seconds
    bool _crouches = false;                // while the ring fills
    int _breath = 1, _breathInFury = 2;    // strikes before it rests
    Ref<Transform> _warning;
    Ref<GroundMark> _edge, _filling;
    Ref<SceneObject> _weary, _fury;
    Ref<Car_Enemy> _boss;
    std::optional<Vec3> _aim;
    int _strikes = 0; // since it rested
};

/// A strike for a boss that has none yet.
class BossTrick : public BossSigns {
public:
    FIELDS_OF(BossSigns, _pause, _reach)

protected:
    void OnEnabled() override;
    virtual void Prepare() {}
    virtual Routine Do() = 0;

private:
    Routine Live();

    float _pause = 7.5f, _reach = 14; // seconds from a rest to the next warning; units to its prey
};

/// Leaps to where its prey was when it warned, and the ground shakes there.
class BossLeap : public BossTrick {
public:
    FIELDS_OF(BossTrick, _leapTime, _height)

protected:
    void Prepare() override;
    Routine Do() override;

private:
    float _leapTime = 0.9f, _height = 3.5f; // seconds, units
};

/// Full steam, until there is none.
class BossSteam : public BossTrick {
public:
    FIELDS_OF(BossTrick, _lasts, _faster)

protected:
    Routine Do() override;

private:
    float _lasts = 4, _faster = 2; // seconds, times
};
