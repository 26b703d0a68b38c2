#include "engine/core/files.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "engine/ui/canvas.h"
#include "game/actors/car.h"
#include "game/bots/driver.h"
#include "game/contracts/fight.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/garage/garage_controller.h"
#include "game/map/map_controller.h"
#include "game/shell/game.h"
#include "game/tutorial/scene_tutorial.h"
#include "tests/game/tutorial/free_buttons.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>
#include <filesystem>

namespace {
using State = Game::GameState;

/// Starts the game for the first time and presses whatever can be pressed, as a new player would. Either follows the tutorials or
/// skips them at random moments.
class NewPlayer {
public:
    enum class Habit { Follows, Skips, UsesKeys };
    NewPlayer(Play& play, Habit habit) : _play(play), _habit(habit) {}

    /// Plays until the first level is won, the garage was visited and the map can be used freely. Returns false if the player gets
    /// stuck.
    bool Begin() {
        constexpr double Patience = 600, Calm = 4; // seconds
        for (double calm = Time::RealNow(); Time::RealNow() < Patience;) {
            Act();
            if (!IsDone()) calm = Time::RealNow();
            if (Time::RealNow() > calm + Calm) return true;
        }
        _story += Format("lost in {}:", Scenes::Active().Name());
        for (const auto state : Game::States()) _story += " " + EnumName(state);
        for (const Button* button : FreeButtons()) _story += " " + button->Name();
        return false;
    }
    /// Plays until the player can drive for the first time.
    bool ReachFirstDrive() {
        while (!_play.RunUntil(Fight::IsGamePlay, 0.25f) && Time::RealNow() < 60) PressOn();
        return Fight::IsGamePlay();
    }
    static bool CanPress(std::string_view button) {
        return std::ranges::any_of(FreeButtons(), [&](const Button* each) { return each->Name() == button; });
    }
    const std::string& Story() const { return _story; }

private:
    static bool HasWon() {
        const auto first = Progress::levels().GetLevel(1, 1);
        return first && first->StarsCurrent > 0;
    }

    bool IsDone() const { return HasWon() && _hasSeenGarage && Game::States() == std::vector{State::Map} && !IsActiveTutorial(); }

    void Act() {
        _play.Frames(_habit == Habit::Skips ? 1 : 15);
        _hasSeenGarage |= Garage_Controller::Instance() != nullptr;
        Fight::IsGamePlay() ? Drive() : PressOn();
    }
    void PressOn() {
        if (_habit == Habit::UsesKeys) return PressKeys();
        const auto buttons = FreeButtons();
        const auto isFree = [&](std::string_view name) {
            return std::ranges::any_of(buttons, [&](const Button* each) { return each->Name() == name; });
        };
        for (const char* skip : {"CinematicSkip_But", "SkipTutorial"})
            if (_habit == Habit::Skips && isFree(skip)) return Skip(skip);
        if (IsActiveTutorial()) {
            const auto wanted = std::ranges::find_if(buttons, [](const Button* each) { return each->Name() != "SkipTutorial"; });
            return wanted != buttons.end() ? Press((*wanted)->Name()) : GoToFirstLevel();
        }
        for (const char* wish : {"Yes", "LearnLeft", "LearnBomb", "LearnTurbo", "Next", "BtnTake", "Garage", "Close", "BtnClose", "BtnLevels"})
            if (isFree(wish)) return Press(wish);
        if (!HasWon()) return isFree("BtnStart") ? Press("BtnStart") : GoToFirstLevel();
        if (Game::CurrentState() == State::Briffing) _play.Key("Escape"); // the player doesn't start the next level
    }
    /// Presses Return to go on, and Escape where Return has no effect.
    void PressKeys() {
        for (const auto& [pad, key] : {std::pair("LearnLeft", "Left"), {"LearnBomb", "Space"}, {"LearnTurbo", "X"}})
            if (CanPress(pad)) return _play.Key(key);
        if (IsDone()) return;
        if (HasWon() && Game::CurrentState() == State::Briffing) return _play.Key("Escape");
        const auto before = FreeButtons();
        _play.Key("Return");
        _play.Run(1.5f);
        _idle = before.empty() || before != FreeButtons() ? 0 : _idle + 1;
        if (_idle < 3) return;
        _idle = 0;
        _story += Format("{} {}: Escape\n", Time::RealNow(), Scenes::Active().Name());
        _play.Key("Escape");
    }
    void Press(const std::string& button) {
        _story += Format("{} {}: {}\n", Time::RealNow(), Scenes::Active().Name(), button);
        _play.Press(button);
    }
    void Skip(const std::string& button) {
        const int frames = _skipped++ % 3 < 2 ? _skipped % 3 : Random::Range(3, 200);
        _play.Frames(frames);
        if (!Scenes::FindObject(button)) return; // there is nothing left to skip
        _story += Format("{} {}: skips after {} frames\n", Time::RealNow(), Scenes::Active().Name(), frames);
        const Vec2 point = _play.Find<Widget>(button).Center() * Canvas::Scale();
        Input::TouchDown(point);
        _play.Run(button == "SkipTutorial" ? 1.6f : 0.05f);
        Input::TouchUp();
        _play.Frames(2);
    }
    void GoToFirstLevel() {
        auto* map = Map_Controller::Instance();
        if (!map) return;
        const Vec3 level = Camera::Main()->WorldToScreen(map->Planet->GetLevel_ItemByPackAndLevel(1, 1)->Top());
        Input::TouchDown({level.x, level.y});
        _play.Frames(3);
        Input::TouchUp();
        _play.Run(0.3f);
    }
    /// Drives with the keyboard. Time stops until the player has pressed what the tutorial asks for.
    void Drive() {
        Driver driver({});
        for (const Ref<Car> car = Driver::FindCar(); car && Fight::IsGamePlay(); _play.Frames()) {
            if (Time::Scale() > 0.1f) {
                driver.Drive(*car);
                continue;
            }
            _play.Key("Space");
            _play.Key("X");
        }
    }

    Play& _play;
    const Habit _habit;
    bool _hasSeenGarage = false;
    int _skipped = 0, _idle = 0;
    std::string _story;
};

/// Returns the saved progress of story and lessons, except for the lesson about upgrades: a quick player leaves the garage before it
/// starts.
std::string StoryAndLessons() {
    const auto& game = Progress::game();
    std::string known = Format("{} {} {} {}", game.Tutorial_StartLevel_Compleate, game.Tutorial_Cocoon_Cinematic_Compleate,
                               game.Tutorial_Players_CinematicShowed, game.Tutorial_Players_CinematicAtMapShowed);
    for (const auto& pattern : Progress::tutorial().patterns)
        if (pattern->type != AbstractSceneTutorial::PatternType::Garage_UpgradeCar)
            known += Format(" {} {}", EnumName(pattern->type), pattern->isComplete);
    return known;
}
}

/// Adds up virtual time, for waits, cut scenes and dialogs, and processor time, for loading.
TEST(NewPlayer, CanDriveWithinFifteenSeconds) {
    const std::clock_t begin = std::clock();
    Play play("PreSplash");
    NewPlayer player(play, NewPlayer::Habit::Follows);
    ASSERT_TRUE(player.ReachFirstDrive()) << player.Story();
    const double work = double(std::clock() - begin) / CLOCKS_PER_SEC;
    RecordProperty("waits", std::to_string(Time::RealNow()));
    RecordProperty("work", std::to_string(work));
    EXPECT_LT(Time::RealNow() + work, 15) << player.Story();
}

TEST(NewPlayer, ReachesTheMapWhetherTheTutorialsAreFollowedOrSkipped) {
    std::string known;
    using enum NewPlayer::Habit;
    for (const auto habit : {Follows, Skips}) {
        SCOPED_TRACE(habit == Skips ? "skips all" : "follows");
        std::filesystem::remove_all(Files::Data() / "saved_games"); // new players have no saved games in their account
        Play play("PreSplash");
        NewPlayer player(play, habit);
        ASSERT_TRUE(player.Begin()) << player.Story();
        EXPECT_FALSE(Scenes::FindObject("CinematicLines"));
        for (const char* way : {"BtnPremiumShop", "BtnSetting"}) EXPECT_TRUE(player.CanPress(way)) << way;
        EXPECT_TRUE(Progress::game().Tutorial_Players_CinematicAtMapShowed) << player.Story(); // the last cut scene before the map can be used
        if (habit == Skips) EXPECT_EQ(StoryAndLessons(), known) << player.Story();
        known = StoryAndLessons();
    }
}

TEST(NewPlayer, NeedsOnlyTheKeyboard) {
    Play play("PreSplash");
    NewPlayer player(play, NewPlayer::Habit::UsesKeys);
    EXPECT_TRUE(player.Begin()) << player.Story();
    EXPECT_EQ(std::ranges::count_if(Progress::cars().List, [](const auto& car) { return car->Buyed; }), 1) << "no other car is bought by accident";
}
