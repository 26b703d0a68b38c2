#include "game/hud/hud_widgets.h"

#include "engine/core/text.h"
#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/actors/car_player.h"
#include "game/contracts/fight.h"
#include "game/data/progress/levels.h"
#include "game/foundation/localization.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/arrow_to_target.h"
#include "game/shell/game.h"
#include "game/shell/preloader.h"
#include "game/ui/pictures.h"

COMPONENT(HUD_StartCounter)
COMPONENT(HUD_Shauts)
COMPONENT(HUD_PickingBoosters)
COMPONENT(HUD_ProgressBarForLevels)
COMPONENT(HUD_RevealTarget)

void HUD_StartCounter::Show(std::function<void()> startLevel) {
    OnStartLevel = std::move(startLevel);
    if (!std::exchange(_isStarted, true)) Start(Count());
}
Routine HUD_StartCounter::Count() {
    Fight::Hold countDown({.stopsPlay = true});
    Panel->SetActive(false);
    Tip->SetText(Preloader::Tip());
    co_await Seconds(0.2f);
    if (const Mission* mission = Missions->Main()) {
        MissionReminder->Init(*mission);
        co_await Seconds(0.3f);
    }
    Panel->SetActive(true);
    Number->SetText("");
    co_await Seconds(1);
    for (int number = 3; number > 0; --number) {
        Number->SetText(std::to_string(number));
        Sound::PlayOnce("event:/UI/count_down");
        if (number == 1) MissionReminder->Hide(); // the clock appears in its place
        co_await Seconds(1);
    }
    if (!Game::IsArena()) Missions->ShowAllMissions();
    Sound::PlayOnce("event:/UI/count_go");
    countDown.Release();
    if (OnStartLevel) OnStartLevel();
    Panel->SetActive(false);
    Tip->SetText("");
}

void HUD_Shauts::Say(const std::string& key, const char* sound, float size) {
    _text->fontSize = size;
    _text->SetText(Localizator::ByKey(key));
    StateAnimator->SetTrigger(AnimatorParams::IsOn);
    Sound::PlayOnce(sound);
}
void HUD_Shauts::DoubleKill(int count) {
    Say(count == 2   ? "DOUBLE KILL"
        : count == 3 ? "TRIPLE KILL"
                     : "MANIAC",
        count == 2   ? "event:/UI/shout_x2"
        : count == 3 ? "event:/UI/shout_x3"
                     : "event:/UI/shout_maniac",
        Praise);
}

void HUD_PickingBoosters::OnFirstFrame() {
    _notice->opacity = 0;
    _queue = Start(ShowAll());
}
void HUD_PickingBoosters::Stop() {
    _queue.Stop();
    _listPickingCollectible.clear();
    _notice->opacity = 0;
}
bool HUD_PickingBoosters::Fill(Types type, int count) {
    const auto show = [&](const char* picture, const char* word) {
        Pictures::Show(*_ico, picture);
        _txt->SetText(Format("+{}{}", count, *word ? " " + Localizator::ByKey(word) : ""));
        return true;
    };
    switch (type) {
    case Types::HP: return show("health", "HEALTH");
    case Types::Turbo: return show("turbo", "TURBO");
    case Types::Bomb: return show("bomb", count == 1 ? "BOMB" : "BOMBS");
    case Types::Ruby: return show("ruby", "");
    case Types::Alloy: return show("alloy", "");
    case Types::Chem: return show("chems", "");
    case Types::Electronic: return show("electronics", "");
    case Types::Energycell: return show("energycell", "");
    default: return false;
    }
}
Routine HUD_PickingBoosters::ShowAll() {
    float rest = 0; // seconds for which the last notice stays
    while (true) {
        if (_listPickingCollectible.empty()) {
            rest -= Time::Delta();
            if (rest <= 0) _notice->opacity = 0;
            co_await NextFrame();
            continue;
        }
        const auto [type, count] = _listPickingCollectible.front();
        _notice->opacity = Fill(type, count) ? 1 : 0;
        co_await Seconds(0.25f);
        _listPickingCollectible.pop_front();
        rest = 0.9f;
    }
}

void HUD_ProgressBarForLevels::Init() {
    const auto& levels = Progress::levels();
    if (Game::IsArena() || levels.IsTutorialLevel(levels.LastLoad_Pack, levels.LastLoad_Level)) {
        Object().SetActive(false);
        return;
    }
    imgFillPB->SetValue(1);
    txtTimer->SetText("");
    for (const auto& star : listAnimStars) star->SetBool(AnimatorParams::IsOn, true);
    _atStake->SetBool(AnimatorParams::IsOn, true);
}
void HUD_ProgressBarForLevels::UpdateVisual(int seconds, float totalSecond, int countFadedStar) {
    const size_t phase = size_t(std::clamp(countFadedStar, 0, 2));
    const float fraction = totalSecond > 0 ? Clamp01(float(seconds) / totalSecond) : 0;
    imgFillPB->SetValue(Bounds[phase + 1] + (Bounds[phase] - Bounds[phase + 1]) * fraction);
    txtTimer->SetText(Format("{}:{}{}", seconds / 60, seconds % 60 < 10 ? "0" : "", seconds % 60));
    _isEnding = seconds <= 10;
    _isLast = phase == 2;
    for (int i = 0; i < countFadedStar && i < int(listAnimStars.size()); ++i) {
        Animator& star = *listAnimStars[listAnimStars.size() - 1 - size_t(i)];
        if (!star.GetBool(AnimatorParams::IsOn)) continue;
        star.SetBool(AnimatorParams::IsOn, false);
        star.SetTrigger("is_LOST");
        _atStake->Play("falls"); // the next star takes the lost one's place
        if (countFadedStar == 2) _shout->ShowLastStar();
        else Sound::PlayOnce("event:/UI/star_lost");
    }
    OnFrame();
}
void HUD_ProgressBarForLevels::OnFrame() {
    const bool wasFrozen = std::exchange(_isFrozen, Fight::IsFreezeTime());
    const auto* level = AbstractLevelController::Running();
    const bool isWrecked = level && level->Player() && level->Player()->IsDeath(); // a wreck stops the clock too, but silently
    if (_isFrozen && !wasFrozen && !isWrecked) Sound::PlayOnce("event:/UI/time_freeze");
    Paint();
    Get<HUD_RevealTarget>()->staysVisible = _isEnding;
    const bool mustSound = _isEnding && !_isFrozen && Fight::IsGamePlay();
    if (!_endingSound) return;
    _endingSound->SetEvent(_isLast ? "event:/UI/time_low" : "event:/UI/time_tick");
    _endingSound->SetPlaying(mustSound);
}
void HUD_ProgressBarForLevels::Paint() {
    constexpr uint32_t Frozen = 0x38C6F4, Calm = 0xFFF0D2, StarEnds = 0xFFD21F, LevelEnds = 0xFF3B30;
    const Color time = Color::Hex(_isFrozen ? Frozen : !_isEnding ? Calm : _isLast ? LevelEnds : StarEnds);
    txtTimer->color = time;
    imgFillPB->color = _isFrozen ? time : Color::Hex(0xFFD21F);
}

void HUD_RevealTarget::OnFirstFrame() { _arrow = ArrowToTarget::Instance(); }
void HUD_RevealTarget::OnFrame() {
    constexpr float Faded = 0.6f, Pace = 4; // opacity; its change per second
    constexpr Vec2 Size = {300, 150};       // of a gate on the screen
    const SceneObject* target = _arrow ? _arrow->Target() : nullptr;
    const auto* actor = target ? target->Get<IActor>() : nullptr;
    const Camera* camera = Camera::Main();
    auto& widget = *Get<Widget>();
    bool isBehind = false;
    if (target && camera && !staysVisible && (!actor || actor->CurrentActorType() == ActorType::Boss)) {
        const Vec3 place = camera->WorldToScreen(target->GetTransform().Position());
        isBehind = widget.Contains(Canvas::FromPixels({place.x, place.y}), Size);
    }
    widget.opacity = MoveTowards(widget.opacity, isBehind ? Faded : 1, Pace * Time::RealDelta());
}
