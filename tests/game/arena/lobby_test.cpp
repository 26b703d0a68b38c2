#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/ui/pointers.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/arena/arena_lobby_controller.h"
#include "game/arena/leagues_manager.h"
#include "game/arena/player_data_generator.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/items.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/shop.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/shell/game.h"
#include "tests/game/arena/arena_play.h"

namespace {
using State = Game::GameState;

struct ArenaLobby : ArenaPlay {
    void SetUp() override {
        ArenaPlay::SetUp();
        Open("arenaLobby_scene");
        play->Run(1);
        play->Press("Ok", 0.5f); // confirms the name
    }
    static Progress::Arena::Tickets& Tickets() { return Progress::arena().tickets; }
    static ArenaLobbyUI& Screens() { return ArenaLobbyController::Instance()->UI(); }
};
}

TEST_F(ArenaLobby, AsksForANameOnlyOnTheFirstVisit) {
    EXPECT_TRUE(Progress::arena().isAlreadyOpenArena);
    EXPECT_TRUE(Progress::arena().CurrentLeague()->isStartedLeague);
    Game::LoadSceneAtOnce(Game::Scenes::ArenaLobby);
    play->Run(2);
    EXPECT_EQ(Game::CurrentState(), State::ArenaLobby);

    Progress::arena().isAlreadyOpenArena = false;
    play->Open("arenaLobby_scene");
    ASSERT_TRUE(play->RunUntil([] { return Pointers::Press("Fight"); }, 0.4f)); // before the game asks for a name
    play->Run(2);
    EXPECT_EQ(Game::CurrentState(), State::SearchOpponent);
    play->Press("Leave", 0.5f);
    EXPECT_EQ(Game::CurrentState(), State::PlayerSettings);
    LeaguesManager::EndLeague();
    play->Run(0.5f);
    const auto before = Progress::user().name;
    Input::Type("\b"); // deletes the whole name
    play->Run(0.5f);
    EXPECT_EQ(Progress::user().name, before) << "an empty name isn't accepted";
    Input::Type("Bo");
    play->Run(0.5f);
    play->Key("Return", 0.5f);
    EXPECT_EQ(Progress::user().name, "Bo");
    EXPECT_EQ(Game::CurrentState(), State::ArenaLobby);
}

TEST_F(ArenaLobby, FindsThreeOpponentsAndSpendsATicket) {
    for (const int frames : {0, 1, 2, 60, 240}) { // leaving the search in time costs nothing
        play->Press("Fight");
        play->Frames(frames);
        if (frames < 10) Screens().SearchOpponentModal().Hide(); // as a lost connection does
        else play->Press("Leave");
        play->Run(1);
        EXPECT_EQ(Game::CurrentState(), State::ArenaLobby) << frames;
        EXPECT_TRUE(Screens().ArenaLobbyFunctional().IsShowed() && Screens().LeagueBriefing().IsShowed() && UI_TopPane::Instance()->IsShowed());
    }
    EXPECT_EQ(Tickets().count, 5);
    play->Press("Fight");
    ASSERT_TRUE(play->RunUntil([] { return Game::CurrentState() == State::Level; }, 20));
    EXPECT_EQ(Tickets().count, 4);
    EXPECT_EQ(Game::Instance().GetUsersForArena().size(), 3u);
    const auto& reminders = Progress::game().LocalNotifications;
    EXPECT_EQ(std::ranges::count(reminders, "channel101", [](const auto& each) { return each->idChanel.value_or(""); }), 1);
}

TEST_F(ArenaLobby, ShowsTheFrameThatTheLeaguePays) {
    const Transform& prizes = play->Find("WinPrizes").GetTransform();
    const SceneObject* frame = prizes.Child(prizes.ChildCount() - 1).Object().Find("Frame");
    ASSERT_TRUE(frame);
    EXPECT_EQ(frame->Get<Box>()->edgeColor, Color::Hex(0x8FA3B3));
}

TEST_F(ArenaLobby, TheReminderComesWhenAllTicketsAreBack) {
    for (const int left : {4, 3}) { // the second ticket is spent while the first is still regenerating
        play->Run(0.5f);
        play->Press("Fight");
        ASSERT_TRUE(play->RunUntil([] { return Game::CurrentState() == State::Level; }, 20));
        play->Run(0.5f);
        EXPECT_EQ(Tickets().count, left);
        play->Open("arenaLobby_scene");
        play->Run(1);
    }
    const DateTime reminder = Progress::game().LocalNotifications.back()->FireTime;
    for (const int minutes : {-1, 1}) {
        GameClock::Value() = reminder.AddMinutes(minutes);
        play->Run(1);
        EXPECT_EQ(Tickets().IsFull(), minutes > 0);
    }
}

TEST_F(ArenaLobby, EscapeGoesOneStepBack) {
    const auto open = [&](const char* button, State state) {
        play->Press(button, 0.5f);
        EXPECT_EQ(Game::CurrentState(), state) << button;
        play->Key("Escape");
        play->Run(0.5f);
        EXPECT_EQ(Game::CurrentState(), State::ArenaLobby) << button;
    };
    open("PanelUser", State::PlayerSettings);
    open("Info", State::LeagueInfo);
    open("Fight", State::SearchOpponent);
    const auto car = Progress::cars().GetCurrentCar();
    for (const auto& slot : car->GetSlotsBy(EquipmentType::Bomb)) slot->UnEquip();
    open("Fight", State::NoBombsEquiped);
    play->Press("Fight", 0.5f);
    play->Press("No", 0.5f); // continues without a bomb
    EXPECT_EQ(Game::CurrentState(), State::SearchOpponent);
    play->Key("Escape");
    play->Run(0.5f);
    play->Key("Escape");
    EXPECT_TRUE(play->RunUntil([] { return Game::CurrentState() == State::Map; }));
}

TEST_F(ArenaLobby, ShowsALostConnectionOnTopOfEverything) {
    const auto isSeen = [&] {
        Screens().NoInternetPanel().Show();
        play->Run(0.5f);
        const bool isOnTop = Pointers::Reachable(*play->Find("NoInternetPanel").Find("Yes"));
        Screens().NoInternetPanel().Hide();
        play->Run(0.5f);
        return isOnTop;
    };
    play->Press("Info", 0.5f);
    EXPECT_TRUE(isSeen());
    play->Press("Close", 0.5f);
    Progress::user().kills = 1000;
    LeaguesManager::EndLeague();
    play->Run(1);
    EXPECT_TRUE(isSeen());
    play->Press("TakeLeague", 2);
    EXPECT_EQ(Game::CurrentState(), State::Unboxing);
    EXPECT_TRUE(isSeen());
}

TEST_F(ArenaLobby, ClosesItsWindowsWhenTheLeagueEnds) {
    Tickets().count = 0;
    for (const char* button : {"PanelUser", "Info", "Fight"}) {
        play->Press(button, 0.5f);
        EXPECT_FALSE(Pointers::Reachable(play->Find("Info"))) << button;
        LeaguesManager::EndLeague();
        play->Run(0.5f);
        play->Press("TakeLeague", 0.5f);
        play->Press("Go", 0.5f);
        EXPECT_TRUE(Pointers::Reachable(play->Find("Info"))) << button;
    }
    Tickets().count = 5;
    play->Press("Fight"); // the search window hasn't opened yet
    LeaguesManager::EndLeague();
    play->Run(12);
    EXPECT_EQ(Game::CurrentState(), State::ArenaLobby) << "no match starts before the reward is taken";
}

TEST_F(ArenaLobby, GivesATicketForAnAdThenLocksItForTwelveHours) {
    LabCaveWrapper::Instance().InitWrapper();
    for (const bool isVip : {false, true}) {
        Progress::game().VIP_Active = isVip;
        Progress::game().VIP_BuyTime = Game::timeNow();
        Tickets().dateTimeToNextVideo = {};
        const DateTime begin = Game::timeNow();
        for (int given = 1; given <= 3; ++given) {
            Tickets().count = 0;
            play->Press("Fight", 0.5f);
            play->Press(isVip ? "BtnVip" : "BtnVideo");
            EXPECT_TRUE(play->RunUntil([] { return Tickets().count == 1; }, 10)) << isVip << given;
            play->Run(0.5f);
        }
        const double minutes = (Tickets().dateTimeToNextVideo - begin).TotalMinutes();
        EXPECT_NEAR(minutes, 720, 2);
        Tickets().count = 0;
        play->Press("Fight", 0.5f);
        EXPECT_FALSE(Pointers::Press("BtnVip") || Pointers::Press("BtnVideo"));
        Tickets().dateTimeToNextVideo = Game::timeNow();
        play->Run(0.5f);
        EXPECT_EQ(Tickets().countVideoWatched, 0);
        play->Press("Close", 0.5f);
    }
}

TEST_F(ArenaLobby, GivesAFreeTicketWithEachRestockOfTheShop) {
    Tickets().countVideoWatched = 3; // no ads are left
    Tickets().dateTimeToNextVideo = Game::timeNow().AddHours(12);
    Tickets().count = 0;
    play->Press("Fight", 0.5f);
    play->Press("BtnGet", 0.5f);
    EXPECT_EQ(Tickets().count, 1);
    play->Press("Fight", 0.5f);
    EXPECT_EQ(Game::CurrentState(), State::SearchOpponent) << "the ticket can be used at once";
    play->Press("Leave", 0.5f);

    Tickets().count = 0;
    play->Press("Fight", 0.5f);
    EXPECT_FALSE(Pointers::Press("BtnGet"));
    auto& begin = Progress::premShop().StartTime;
    begin = begin.AddHours(-PremiumShopConfig::Instance().HoursToResetCommons);
    play->Run(0.5f); // while the window is open
    play->Press("BtnGet", 0.5f);
    EXPECT_EQ(Tickets().count, 1);
}

TEST_F(ArenaLobby, SavesThePlayersNameIconAndFrame) {
    auto& user = Progress::user();
    play->Press("PanelUser", 0.5f);
    const auto icons = Scenes::FindFirst<PlayerSettingsModal>()->Object().GetAllInChildren<ItemPlayerIco>();
    ASSERT_EQ(icons.size(), 18u);
    const auto press = [&](size_t index) {
        Scenes::FindFirst<PlayerSettingsModal>()->Object().GetAllInChildren<ItemPlayerIco>().at(index)->Get<Button>()->Click();
        play->Frames();
    };
    press(11); // a locked icon
    EXPECT_EQ(user.avaId, 0);
    press(2);
    EXPECT_EQ(user.avaId, 2);
    press(12 + 1);
    EXPECT_EQ(user.frameId, 1);

    auto& field = *Scenes::FindFirst<PlayerSettingsModal>()->Object().GetInChildren<TextInput>();
    field.SetValue("Chomper the 1st"); // 15 characters are too many
    EXPECT_EQ(user.name, "Chomper the 1");
    play->Press("Close", 0.5f);
    EXPECT_EQ(play->Find<UserPanel>("PanelUser").TxtName().GetText(), "Chomper the 1");
}

TEST_F(ArenaLobby, OpponentsFollowTheTablesOfTheirLeague) {
    for (const auto& league : LeaguesConfig::Instance().Datas())
        for (int i = 0; i < 1000; ++i) {
            const PlayerCarData made = ArenaPlayerDataGenerator::Generate(league);
            const auto isSameCar = [&](const auto& row) { return BaseCarData(row.type, 1).CarId() == made.CarData->CarId(); };
            ASSERT_TRUE(std::ranges::any_of(league.availablesCars, isSameCar)) << league.id;
            for (const auto& slot : made.EquipmentsSlots) {
                if (!slot->IsBusy()) continue;
                const auto& item = slot->EquipmentData;
                const auto isSameItem = [&](const auto& row) { return row.type == item.type && row.id == item.id && item.tier >= row.minTier; };
                ASSERT_TRUE(slot->isUnlocked && std::ranges::any_of(league.availablesEquipments, isSameItem)) << league.id;
            }
        }
}

/// Presses random buttons while leagues begin and end.
class LobbyWalk : public ArenaLobby, public testing::WithParamInterface<unsigned> {};

TEST_P(LobbyWalk, NoOrderOfPressesBreaksAnything) {
    GameConstants::Instance().delayEndGame = 3;
    std::mt19937 rng(GetParam());
    std::string pressed;
    int idle = 0;
    for (int press = 0; press < 300 && !HasFailure(); ++press) {
        const std::string button = play->PressAny(rng, {"BtnExit"});
        pressed += " " + button;
        play->Run(float(1 + rng() % 20) / 10);
        idle = button.empty() ? idle + 1 : 0;
        EXPECT_LT(idle, 60) << "some button can always be pressed";
        if (rng() % 12 == 0) Progress::arena().CurrentLeague()->dateTimeEndLeague = Game::timeNow();
        if (rng() % 12 == 0) Progress::user().kills += int(rng() % 20);
        if (rng() % 20 == 0) Progress::game().VIP_Active = !Progress::game().VIP_Active;
        if (rng() % 10 == 0) Tickets().count = int(rng() % 6);
        for (const auto& entry : Log::Entries()) EXPECT_NE(entry.level, Log::Level::Error) << entry.text;
    }
    if (HasFailure()) ADD_FAILURE() << "Pressed:" << pressed.substr(pressed.size() > 600 ? pressed.size() - 600 : 0);
}
INSTANTIATE_TEST_SUITE_P(Seeds, LobbyWalk, testing::Values(1u, 2u, 3u, 4u));

TEST_F(ArenaLobby, ShowsWhatRivalsScoredWhileTheComputerSlept) {
    const auto countScorers = [] {
        return std::ranges::count_if(Progress::arena().CurrentLeague()->users, [](const auto& user) { return user->kills > 0; });
    };
    for (const auto& user : Progress::arena().CurrentLeague()->users) user->kills = 0;
    Progress::arena().CurrentLeague()->dateTimeEndLeague = GameClock::Now().AddDays(9);
    GameClock::Value() = GameClock::Now().AddDays(2);
    play->Run(1);
    EXPECT_EQ(countScorers(), 0);
    Game::LoadSceneAtOnce(Game::Scenes::ArenaLobby);
    play->Run(1);
    EXPECT_GT(countScorers(), 5);
}
