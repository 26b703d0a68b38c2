#pragma once

#include "engine/render/marks.h"
#include "game/actors/car_boss_chafer.h"

/// What a boss can do besides hunting, in a rhythm that one learns: it warns, does it, and is out of breath. From half of its hit
/// points on it is furious, and does it several times before it rests. Stands below the boss, with what shows each of these.
class BossTrick : public Component {
public:
    FIELDS_OF(Component, _pause, _reach, _warnTime, _restTime, _timesInFury, _warning, _edge, _filling, _weary, _fury)

protected:
    void OnEnabled() override;
    void OnFrame() override;

    /// It stands still while its mark fills.
    virtual Routine Warn();
    virtual Routine Do() = 0;
    virtual bool IsReady() const;
    virtual void OnFury() {} ///< it begins, or a new life does
    virtual void OnRest(bool) {}

    Car_Enemy& Boss() const { return *_boss; }
    bool IsFurious() const { return _isFurious; }
    Ref<Transform> _warning;

private:
    Routine Live();
    void BeFurious();
    void End();

    float _pause = 6, _reach = 14;         // seconds after a rest; units to its prey
    float _warnTime = 1, _restTime = 2.5f; // seconds
    int _timesInFury = 2;
    Ref<GroundMark> _edge, _filling;
    Ref<SceneObject> _weary, _fury;
    Ref<Car_Enemy> _boss;
    bool _isFurious = false;
    RoutineHandle _live, _act;
};

/// Leaps to where its prey was when it warned, and the ground shakes there.
class BossLeap : public BossTrick {
public:
    FIELDS_OF(BossTrick, _leapTime, _height)

protected:
    Routine Warn() override;
    Routine Do() override;
    void OnLateFrame() override;

private:
    float _leapTime = 0.9f, _height = 3.5f; // seconds, units
    Vec3 _aim;
};

/// Empties its gun.
class BossSalvo : public BossTrick {
public:
    FIELDS_OF(BossTrick, _gun, _shots, _shotsInFury, _between)

protected:
    Routine Do() override;
    void OnRest(bool rests) override;

private:
    Ref<Gun_Controller> _gun;
    int _shots = 3, _shotsInFury = 5;
    float _between = 0.3f; // seconds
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

/// Has run itself out when a chafer's charge is over. Before that it paws the ground.
class BossCharge : public BossTrick {
public:
    FIELDS_OF(BossTrick, _reloadInFury)

protected:
    Routine Do() override;
    bool IsReady() const override { return !Boss().CanTurn(); }
    void OnFury() override;

private:
    float _reloadInFury = 3; // seconds; while it is furious, the usual ones
};

/// Bears many at once.
class BossBrood : public BossTrick {
public:
    FIELDS_OF(BossTrick, _count)

protected:
    Routine Do() override;

private:
    int _count = 3;
};
