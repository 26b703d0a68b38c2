#include "game/arena/arena_controller.h"
#include "game/arena/arena_lobby_controller.h"
#include "game/arena/league_ended.h"
#include "game/arena/leagues_manager.h"
#include "game/arena/player_loot.h"
#include "game/arena/users.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/map/map_controller.h"
#include "game/shell/game.h"
#include "tests/game/arena/arena_play.h"
#include "tests/game/story.h"

namespace {
using State = Game::GameState;
using Place = Map_PlaceMarker::Place;

struct ArenaRoad : ArenaPlay {
    /// Opens the map for a player who has just unlocked the arena.
    void SetUp() override {
        ArenaPlay::SetUp();
        Open("flat");
        Game::InitLevels();
        Game::InitCars();
        Progress::Game::ModifyProgressByConfigs();
        MarkMapAsSeen();
        Win(LeaguesConfig::Instance().PackOpenArena, LeaguesConfig::Instance().LevelOpenArena, 1);
        RestartBackgroundHandlers();
        play->Open("map_v3");
        play->Run(2);
    }
    void Wait(State state, float seconds = 20) {
        ASSERT_TRUE(play->RunUntil([&] { return Game::CurrentState() == state; }, seconds)) << EnumName(state);
        play->Run(1);
    }
};
}

TEST_F(ArenaRoad, LeadsFromTheMapThroughAMatchAndBack) {
    play->Press("BtnArena");
    Wait(State::PlayerSettings); // the first visit asks for a name
    play->Press("Ok");
    Wait(State::ArenaLobby);
    const auto user = Progress::user();
    const int tickets = Progress::arena().tickets.count;
    const float factor = LeaguesManager::DamageMultiply().Current();
    const auto shownRank = [] { // as shown in the player's row
        for (const auto* row : Scenes::FindAll<ItemLeagueUserUI>())
            if (row->Id() == GameBase::usersRepository().GetCurrent()->Id()) return std::stoi(row->Object().Find("Place")->Get<Text>()->GetText());
        return -1;
    };
    const int before = shownRank();

    GameConstants::Instance().delayEndGame = 5;
    play->Press("Fight");
    Wait(State::Level);
    EXPECT_EQ(Progress::arena().tickets.count, tickets - 1);
    play->CountDown();
    Scenes::FindFirst<ArenaController>()->Models().front()->AddKills(60);
    ASSERT_TRUE(play->RunUntil([] { return Pointers::Press("Take"); }, 20));
    ASSERT_TRUE(play->RunUntil([] { return PlayerLootController::GetModel() && Pointers::Press("Take2"); }, 30));
    Wait(State::ArenaLobby, 30);

    const auto& now = Progress::user();
    EXPECT_EQ(now.wins, user.wins + 1);
    EXPECT_GE(now.kills, user.kills + 60);
    EXPECT_EQ(now.allKills - user.allKills, now.kills - user.kills);
    EXPECT_GT(LeaguesManager::DamageMultiply().Current(), factor);
    EXPECT_GT(before, 40);
    EXPECT_TRUE(play->RunUntil([&] { return shownRank() == 1; }, 30));

    play->Press("BtnExit");
    Wait(State::Map);
    const auto& map = *Map_Controller::Instance();
    const Vec3 arena = map.GetCurrentPlanet().GetPlace(Place::Arena)->CarConnector().Position();
    EXPECT_LT(Distance(Scenes::FindFirst<Map_CarOnMap>()->GetTransform().Position(), arena), 0.5f);
}

TEST_F(ArenaRoad, AMatchThatBeganInTimeCountsForItsLeague) {
    const auto leagueEnds = [] { Progress::arena().CurrentLeague()->dateTimeEndLeague = Game::timeNow(); };
    play->Press("BtnArena");
    Wait(State::PlayerSettings);
    play->Press("Ok");
    Wait(State::ArenaLobby);
    GameConstants::Instance().delayEndGame = 5;
    play->Press("Fight");
    Wait(State::Level);
    leagueEnds();
    play->CountDown();
    Scenes::FindFirst<ArenaController>()->Models().front()->AddKills(60);
    EXPECT_EQ(Progress::arena().nextLeagueIdCanStart, 1);
    ASSERT_TRUE(play->RunUntil([] { return Pointers::Press("Take"); }, 20));
    ASSERT_TRUE(play->RunUntil([] { return PlayerLootController::GetModel() && Pointers::Press("Take2"); }, 30));
    Wait(State::ArenaLobby, 30);
    EXPECT_EQ(Progress::arena().nextLeagueIdCanStart, 2);
    EXPECT_EQ(play->Find<LeagueEnded>("LeagueEnded").Object().Find("Place")->Get<Text>()->GetText(), "1");
    ASSERT_TRUE(play->RunUntil([] { return Pointers::Press("TakeLeague"); }));
    ASSERT_TRUE(play->RunUntil([] { return Pointers::Press("BtnTake"), Pointers::Press("TakeUp"); }, 30));

    // If the league ends during the search for opponents, no match starts.
    play->Run(1);
    const int tickets = Progress::arena().tickets.count;
    play->Press("Fight", 1);
    EXPECT_EQ(Game::CurrentState(), State::SearchOpponent);
    leagueEnds();
    play->Run(15);
    EXPECT_EQ(Game::CurrentState(), State::ArenaLobby);
    EXPECT_EQ(Progress::arena().tickets.count, tickets);
}
