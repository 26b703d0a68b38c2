#pragma once

#include "engine/sound/sound.h"
#include "game/contracts/fight.h"
#include "game/contracts/hud.h"

#include <deque>

/// Praises multiple kills in quick succession, distant kills and turbo bites. Shows messages about multiple kills one at a time.
class DoubleKill_Controller : public Component {
public:
    void Init(IHUD_Facade* hud) { _hud = hud; }
    /// Praises the enemies that this actor and its equipment kill from now on.
    void Watch(IActor& watched);
    /// Counts one kill toward a multiple kill.
    void EnemyDeath();

    float TimeToDoubleKill = 3;
    FIELDS_OF(Component, TimeToDoubleKill)

protected:
    void OnFirstFrame() override;
    void OnStep() override;

private:
    void Praise(const Fight::Kill& kill, const IActor& player);
    Routine Shout();

    Ref<IHUD_Facade> _hud;
    int _enemyDeathCounter = 0, _curFrame = 0;
    float _curTimeToDoubleKill = 0;
    bool _isNeedShowShaut = false;
    std::deque<int> _listShauts;
    static constexpr int _maxFrame = 2;
};

/// The level's music, which grows more intense while an enemy is near.
class Music_DistToEnemy : public Component {
public:
    /// Plays a random piece, but not the previous one again.
    void PlayRandomMusic();
    void Init(Ref<IActor> player) { _player = std::move(player); }

    int FrameToRecheck = 30;
    float DistanceToSoundOn = 10, TimeIn = 1, TimeOut = 1.5f, TimeDelayer_Out = 3;
    Ref<SoundEmitter> _levelMusic;
    FIELDS_OF(Component, FrameToRecheck, DistanceToSoundOn, TimeIn, TimeOut, TimeDelayer_Out, _levelMusic)

protected:
    void OnStep() override;
    void OnDestroyed() override;

private:
    bool IsEnemyNear() const;
    Routine Fade(bool in);

    Ref<IActor> _player;
    bool _musicOn = false;
    int _tempFrames = 30;
    float t = 0;
    RoutineHandle musicDelayer;
};
