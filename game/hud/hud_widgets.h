#pragma once

#include "engine/sound/sound.h"
#include "game/contracts/actors.h"
#include "game/hud/hud_missions.h"

#include <array>
#include <deque>

class ArrowToTarget;

/// Shows the mission, counts 3, 2, 1 and starts the level. Meanwhile, the loading screen's tip can still be read.
class HUD_StartCounter : public Component {
public:
    void Show(std::function<void()> startLevel);
    FIELDS_OF(Component, Panel, MissionReminder, Missions, Number, Tip)

private:
    Routine Count();
    Ref<SceneObject> Panel;
    Ref<HUD_MissionReminder> MissionReminder;
    Ref<HUD_Missions> Missions;
    Ref<Text> Number, Tip;
    std::function<void()> OnStartLevel;
    bool _isStarted = false;
};

/// Announces special moments in large letters.
class HUD_Shauts : public Component {
public:
    void DoubleKill(int count);
    void ShowHidenKill() { Say("LONG SHOT", "event:/UI/shout_far"); }
    void ShowTurboBite() { Say("TURBO BITE", "event:/UI/shout_bite"); }
    void ShowSecretPlace() { Say("SECRET PLACE", "event:/UI/secret"); }
    void ShowNoBombs() { Say("NO BOMBS", "event:/UI/ui_refuse"); }
    void ShowLastSeconds() { Say("LAST SECONDS", "event:/UI/half_minute"); }
    void ShowLastStar() { Say("LAST STAR", "event:/UI/star_lost"); }
    void ShowTimeUp() { Say("TIME UP", "event:/UI/half_minute"); }
    void ShowTooLate() { Say("TOO LATE", "event:/UI/star_lost"); }
    FIELDS_OF(Component, _text, StateAnimator)

private:
    static constexpr float Praise = 128, Notice = 80; // font sizes
    void Say(const std::string& key, const char* sound, float size = Notice);
    Ref<Text> _text;
    Ref<Animator> StateAnimator;
};

/// Shows what was picked up, one notice after another.
class HUD_PickingBoosters : public Component {
public:
    using Types = Contracts::CollectibleObject::Types;
    void AddPickingCollectibleToShowList(Types type, int count) { _listPickingCollectible.push_back({type, count}); }
    void Stop();
    FIELDS_OF(Component, _notice, _ico, _txt)

protected:
    void OnFirstFrame() override;

private:
    Routine ShowAll();
    bool Fill(Types type, int count);

    Ref<Widget> _notice;
    Ref<Image> _ico;
    Ref<Text> _txt;
    std::deque<std::pair<Types, int>> _listPickingCollectible;
    RoutineHandle _queue;
};

/// Fades its widget while the mission's next target is behind it, unless that is an ordinary enemy, which comes to the player anyway.
class HUD_RevealTarget : public Component {
public:
    bool staysVisible = false;
    FIELDS_OF(Component, staysVisible)

protected:
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    Ref<ArrowToTarget> _arrow;
};

/// Shows the stars that are left, and the time until the next one is lost. That star is also shown in front of the time. Announces the last
/// star, since losing it loses the level.
class HUD_ProgressBarForLevels : public Component {
public:
    void Init();
    void UpdateVisual(int seconds, float totalSecond, int countFadedStar);
    FIELDS_OF(Component, imgFillPB, txtTimer, listAnimStars, _atStake, _endingSound, _shout)

protected:
    void OnFrame() override;

private:
    void Paint();
    static constexpr std::array Bounds = {1.0f, 0.69f, 0.37f, 0.05f}; // fill levels at which the stars' phases start and end

    Ref<Bar> imgFillPB;
    Ref<Text> txtTimer;
    std::vector<Ref<Animator>> listAnimStars;
    Ref<Animator> _atStake;
    Ref<SoundEmitter> _endingSound;
    Ref<HUD_Shauts> _shout;
    bool _isEnding = false, _isLast = false, _isFrozen = false;
};
