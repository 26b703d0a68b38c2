#include "engine/sound/sound.h"
#include "game/arena/league_ended.h"
#include "game/arena/leagues_manager.h"
#include "game/data/progress/game_section.h"
#include "game/services/network_manager.h"
#include "game/shell/game.h"
#include "tests/game/arena/arena_calendar.h"

namespace {
struct LeagueEnd : ArenaCalendar {
    void SetUp() override {
        ArenaCalendar::SetUp();
        BeginLeague();
    }
    /// Ends the league while the game is closed, with the player in the given place.
    static void End(int place) {
        const auto league = Progress::arena().CurrentLeague();
        StopHandlers();
        for (size_t i = 0; i < league->users.size(); ++i) league->users[i]->kills = 1000 - 10 * int(i);
        Progress::user().kills = 1000 - 10 * (place - 1) + 5;
        AdvanceHours(24 * 10);
        RestartBackgroundHandlers();
    }
    static int Rubies() { return Progress::game().Currency; }
};
}

TEST_F(LeagueEnd, PaysOnceWhereverThePlayerLeavesTheLobby) {
    enum Step { ThePlace, TheBox, TheNextLeague, Nowhere };
    for (const Step left : {ThePlace, TheBox, TheNextLeague, Nowhere}) {
        SCOPED_TRACE(left);
        Progress::arena().nextLeagueIdCanStart = 1;
        LeaguesManager::StartNewLeague(1);
        Progress::user().GetAvaById(4)->isUnlocked = false;
        End(2);
        const int before = Rubies();
        play.Open("arenaLobby_scene");
        play.Run(0.5f);
        if (left == ThePlace) {
            play.Open("arenaLobby_scene");
            play.Run(0.5f);
        }
        const auto& next = *Scenes::FindFirst<NextLeagueTransitionUI>();
        EXPECT_EQ(Rubies(), before);
        play.Press("TakeLeague");
        const int paid = Rubies() - before; // 30 for the place, 20 for the league, more in the box
        EXPECT_GE(paid, 50);
        EXPECT_TRUE(Progress::user().GetAvaById(4)->isUnlocked);
        play.Run(2);
        EXPECT_FALSE(next.IsShowed()) << "the box is opened first";
        if (left > TheBox) {
            EXPECT_TRUE(play.RunUntil([&] { return Pointers::Press("BtnTake"), next.IsShowed(); }, 30));
            play.Run(0.5f);
            if (left == Nowhere) play.Press("TakeUp");
        }
        if (left != Nowhere) play.Open("arenaLobby_scene");
        play.Run(1);
        EXPECT_FALSE(Scenes::FindFirst<LeagueEnded>()->IsShowed());
        EXPECT_FALSE(Scenes::FindFirst<NextLeagueTransitionUI>()->IsShowed());
        EXPECT_EQ(Rubies() - before, paid);
        const auto running = Progress::arena().CurrentLeague();
        EXPECT_EQ(running->id, 2);
        EXPECT_TRUE(running->isStartedLeague);
        EXPECT_EQ(running->users.size(), 49u);
    }
}

TEST_F(LeagueEnd, HasToBeConfirmedBeforeLeavingTheLobby) {
    Game::Init("test"); // listens for the Escape key
    End(6);
    play.Open("arenaLobby_scene");
    Scenes::FindFirst<AutoCheckerInternetConnection>()->SetRunned(false); // on slow machines, it would notice that there is no server
    const auto isHereAfterEscape = [&] {
        play.Key("Escape");
        play.Run(1);
        return Scenes::Active().Name() == "arenaLobby_scene";
    };
    for (const char* answer : {"TakeLeague", "Go"}) {
        for (int i = 0; i < 3; ++i) ASSERT_TRUE(isHereAfterEscape()) << answer; // at first, the window is still opening
        play.Press(answer);
    }
    play.Run(1);
    EXPECT_FALSE(isHereAfterEscape());
}

TEST_F(LeagueEnd, BelowFifthPlaceThePlayerStaysInTheLeague) {
    play.Open("arenaLobby_scene");
    const int alloy = Progress::game().Alloy, rubies = Rubies();
    Sound::TakePlayed();
    End(6);
    play.Run(0.5f);
    EXPECT_EQ(std::ranges::count(Sound::TakePlayed(), "event:/UI/reward"), 1);
    play.Press("TakeLeague", 0.5f);
    EXPECT_EQ(Progress::game().Alloy, alloy + 25) << "the consolation prize";
    play.Press("Go", 0.5f);
    EXPECT_EQ(Rubies(), rubies);
    EXPECT_EQ(Progress::arena().currentLeagueId, 1);
    EXPECT_TRUE(Progress::arena().CurrentLeague()->isStartedLeague);
}
