#include "game/arena/auto_simulate_kills_handler.h"
#include "game/arena/leagues_manager.h"
#include "game/arena/nick_names.h"
#include "game/arena/tickets_handler.h"
#include "game/arena/users.h"
#include "game/contracts/arena.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/leagues.h"
#include "game/data/progress/game_section.h"
#include "game/shell/game.h"
#include "tests/game/arena/arena_calendar.h"

#include <set>

namespace {
using ArenaServices = ArenaCalendar;

struct TestUser : IUserData {
    TestUser(int id, int kills) : id(id), kills(kills) {}
    Event<int>& onAddedKills() override { return event; }
    int Id() const override { return id; }
    std::string Ico() const override { return ""; }
    std::string IcoFrame() const override { return ""; }
    std::string Name() const override { return ""; }
    int Kills() const override { return kills; }
    void AddKills(int value) override { kills += value; }
    int id, kills;
    Event<int> event;
};
}

TEST_F(ArenaServices, ALeagueRunsFromTheFirstVisitUntilItsRewardIsTaken) {
    int started = 0, ended = 0;
    std::vector<Subscription> listening = {LeaguesManager::onStartedNewLeague.AddForever([&](int id) { started = id; }),
                                           LeaguesManager::onEndedLeague.AddForever([&] { ++ended; })};
    LeaguesManager::Run();
    EXPECT_THROW(LeaguesManager::Run(), std::logic_error);
    play.Run(1);
    EXPECT_EQ(started, 0) << "no league starts before the first visit";
    Progress::arena().isAlreadyOpenArena = true;
    play.Run(0.2f);
    EXPECT_EQ(started, 1);
    EXPECT_EQ(League().users.size(), 49u);
    EXPECT_EQ(League().dateTimeEndLeague, DateTime(2026, 5, 5));

    // With as many kills as the fifth user, the player takes fifth place and moves up a league.
    for (int i = 0; i < 49; ++i) League().users[size_t(i)]->kills = 100 - i;
    Progress::user().kills = 96;
    AdvanceHours(12);
    play.Run(0.2f);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(League().isExistReward);
    EXPECT_EQ(Progress::arena().nextLeagueIdCanStart, 2);
    play.Run(1);
    EXPECT_EQ(started, 1) << "the next league waits until the reward is taken";
    League().isExistReward = false;
    play.Run(0.2f);
    EXPECT_EQ(started, 2);
    EXPECT_EQ(Progress::user().kills, 0);

    // Without kills the player stays in the same league, even if it ends while the game is closed.
    LeaguesManager::Stop();
    AdvanceHours(24 * 30);
    LeaguesManager::Run();
    EXPECT_EQ(ended, 2);
    EXPECT_EQ(Progress::arena().nextLeagueIdCanStart, 2);
    EXPECT_THROW(LeaguesManager::StartNewLeague(99), std::invalid_argument);
    for (Subscription& each : listening) each.End();
}

TEST_F(ArenaServices, WonMatchesMakeTheNextOnesHarder) {
    const auto& step = LeaguesConfig::Instance().TryGetById(1)->damageMultiply;
    Progress::arena().damageMultiply = 1000; // saved with an older configuration
    for (int run = 0; run < 2; ++run) {
        LeaguesManager::Run();
        EXPECT_FLOAT_EQ(LeaguesManager::DamageMultiply().Current(), step.max);
        LeaguesManager::Stop();
    }
    LeaguesManager::Run();
    LeaguesManager::StartNewLeague(1);
    ArenaMatch::onWin()();
    EXPECT_FLOAT_EQ(Progress::arena().damageMultiply, step.startValue + step.stepIncrease) << "counted once";
    for (int lost = 0; lost < 50; ++lost) ArenaMatch::onLoose()();
    EXPECT_FLOAT_EQ(Progress::arena().damageMultiply, step.min);
}

TEST_F(ArenaServices, AReminderComesAnHourBeforeTheEndOrNotAtAll) {
    const auto hasReminder = [] {
        return std::ranges::any_of(Progress::game().LocalNotifications, [](const auto& each) { return each->idChanel == "channel102"; });
    };
    LeaguesManager::Run();
    for (const int minute : {0, 30}) { // league 1 lasts until midnight
        GameClock::Value() = DateTime(2026, 5, 4, 22 + minute / 30, minute);
        LeaguesManager::StartNewLeague(1);
        EXPECT_EQ(hasReminder(), minute == 0);
    }
}

TEST_F(ArenaServices, SimulatedUsersGetKillsFromTheirStartHourOn) {
    GameClock::Value() = DateTime(2026, 5, 4, 9);
    LeaguesManager::Run();
    LeaguesManager::StartNewLeague(1);
    League().dateTimeEndLeague = DateTime(2028, 1, 1);
    auto& user = *League().users[0];
    auto& late = *League().users[1];
    user.hourWhenStartPlay = 9;
    late.hourWhenStartPlay = 17;
    const auto setQuota = [](auto& each, int kills) {
        each.isGeneratedKillsNeedAddPerDay = true;
        each.killsNeedAddPerDay = kills;
        each.lastDayUpdateKills = 124; // May 4 as day of the year
    };
    setQuota(user, 30);
    setQuota(late, 30);
    std::set<int> reported;
    Subscription listening = AutoSimulateKillsHandler::onAddedKills.AddForever([&](IUserData& each) { reported.insert(each.Id()); });
    AutoSimulateKillsHandler::Run();
    EXPECT_EQ(user.kills, 30);
    EXPECT_EQ(late.kills, 0);
    EXPECT_TRUE(reported.contains(user.id) && !reported.contains(late.id));

    // After three days without the game, every day's kills are added, and no more.
    AutoSimulateKillsHandler::Stop();
    AdvanceHours(24 * 3 + 10);
    AutoSimulateKillsHandler::Run();
    const int most = 30 + 3 * 10;
    EXPECT_GE(late.kills, 30);
    for (const auto& each : League().users) EXPECT_LE(each->kills, most);
    EXPECT_EQ(late.lastDayUpdateKills, 127);
    EXPECT_EQ(late.dateTimeLastAddedKills.Date(), GameClock::Now().Date());

    // Neither a new year nor a clock that was set back stops the simulation for good.
    AutoSimulateKillsHandler::Stop();
    GameClock::Value() = DateTime(2027, 1, 2, 23);
    AutoSimulateKillsHandler::Run();
    EXPECT_EQ(late.lastDayUpdateKills, 2);
    AutoSimulateKillsHandler::Stop();
    GameClock::Value() = DateTime(2026, 1, 1);
    AutoSimulateKillsHandler::Run();

    // A clock that was set back over New Year doesn't add the kills of a whole year.
    AutoSimulateKillsHandler::Stop();
    late.killsNeedAddPerDay = 0;
    late.lastDayUpdateKills = 4;
    late.dateTimeLastAddedKills = DateTime(2026, 12, 31, 8);
    const int before = late.kills;
    GameClock::Value() = DateTime(2027, 1, 1, 8);
    AutoSimulateKillsHandler::Run();
    EXPECT_LE(late.kills, before + 10);
    listening.End();
}

TEST_F(ArenaServices, SimulatedUsersGetNoKillsAfterTheLeagueEnds) {
    const auto check = [](const LeaguesConfig::Data& league, DateTime begin) {
        SCOPED_TRACE(begin.ToIso());
        GameClock::Value() = begin;
        RestartBackgroundHandlers();
        LeaguesManager::StartNewLeague(league.id);
        StopHandlers();
        const auto& first = *std::ranges::max_element(league.users, {}, [](const auto& kind) { return kind.maxKillsPerDay; });
        Progress::user().kills = first.maxKillsPerDay * league.daysDuration;
        AdvanceHours(24 * 20);
        RestartBackgroundHandlers();
        EXPECT_TRUE(League().isExistReward);
        int least = 0;
        for (const auto& user : League().users) {
            const auto& kind = league.users[size_t(user->indexLeagueUserData)];
            EXPECT_LE(user->kills, kind.maxKillsPerDay * league.daysDuration);
            least += kind.minKillsPerDay * league.daysDuration;
        }
        int all = 0;
        for (const auto& user : League().users) all += user->kills;
        EXPECT_GE(all, least) << "every day's kills are added in league " << league.id;
        EXPECT_EQ(Progress::arena().nextLeagueIdCanStart, std::min(league.id + 1, LeaguesConfig::Instance().Datas().back().id))
            << "the player led when the game was closed and still does";
    };
    for (const auto& league : LeaguesConfig::Instance().Datas())
        for (const DateTime begin : {DateTime(2026, 5, 4, 12), DateTime(2026, 12, 30, 12)}) check(league, begin);
}

TEST_F(ArenaServices, ThePlayerRanksFirstAmongEqualKills) {
    const auto player = GameBase::usersRepository().GetCurrent();
    const auto rank = [&](int playersKills, std::vector<int> others) {
        Progress::user().kills = playersKills;
        IUsersRepository::Users users;
        for (size_t i = 0; i < others.size(); ++i) users.push_back(std::make_shared<TestUser>(int(i) + 1, others[i]));
        users.push_back(player);
        std::vector<int> ids;
        for (const auto& user : UsersUtility::SortByKillsButPlayerUpper(users)) ids.push_back(user->Id());
        return ids;
    };
    EXPECT_EQ(rank(20, {30, 20, 20}), (std::vector{1, 0, 3, 2}));
    EXPECT_EQ(rank(0, {0, 5, 0}), (std::vector{2, 1, 3, 0}));
    EXPECT_EQ(rank(9, {1}), (std::vector{0, 1}));
}

TEST_F(ArenaServices, TicketsRegenerateEvenWhileTheGameIsClosed) {
    auto& tickets = Progress::arena().tickets;
    const double minutes = GameConstants::Instance().minutesToNextTicket;
    int added = 0, full = 0;
    std::vector<Subscription> listening = {TicketsHandler::onAddTicket.AddForever([&](int count) { added += count; }),
                                           TicketsHandler::onMaxTicket.AddForever([&] { ++full; })};
    TicketsHandler::Run();
    tickets.count = 2;
    play.Run(0.2f);
    AdvanceHours((minutes - 1) / 60);
    play.Run(0.2f);
    EXPECT_EQ(added, 0);
    AdvanceHours(2.0 / 60);
    play.Run(0.2f);
    EXPECT_EQ(added, 1);
    TicketsHandler::Stop();
    AdvanceHours(minutes * 10 / 60);
    TicketsHandler::Run();
    play.Run(1);
    EXPECT_EQ(tickets.count, 5);
    EXPECT_EQ(full, 1);
    tickets.count = 4;
    play.Run(0.2f);    // starts the wait for the next ticket
    tickets.count = 7; // the player bought some
    play.Run(1);
    EXPECT_EQ(tickets.count, 7);
    tickets.count = 4;
    AdvanceHours((minutes - 1) / 60);
    play.Run(0.2f);
    EXPECT_EQ(tickets.count, 4) << "the wait starts from the beginning";
    for (Subscription& each : listening) each.End();
}

TEST_F(ArenaServices, GeneratedNamesFollowTheRequestedStyles) {
    using Kind = NickNamesController::GenerationSettings;
    const auto count = [](const std::vector<std::string>& names, auto&& test) { return std::ranges::count_if(names, test); };
    const auto isDefaultName = [](const std::string& name) { return name.starts_with("player") && name.size() == 13; };
    const auto names = NickNamesController::GenerateNickNames(49, {{Kind::DefaultNickName, 14, 100}, {Kind::WithYearOfBirth, 10, 100}});
    EXPECT_EQ(names.size(), 49u);
    EXPECT_EQ(count(names, isDefaultName), 14);
    EXPECT_EQ(std::set(names.begin(), names.end()).size(), 49u);
    const auto decorated = NickNamesController::GenerateNickNames(20, {{Kind::WithUnderlines, 5, 100}, {Kind::WithCountry, 3, 100}});
    EXPECT_EQ(count(decorated, [](const std::string& name) { return name.front() == '_' && name.back() == '_'; }), 5);
    EXPECT_EQ(count(NickNamesController::GenerateNickNames(1000, {}), isDefaultName) + 221, 1000)
        << "numbered names follow once the lists are used up";
    EXPECT_TRUE(isDefaultName(ServiceHooks::Get().generateNickNames(1, {{Kind::DefaultNickName, 1, 100}}).at(0)));
    EXPECT_EQ(FakeUserData::Generate({})->Kills(), 0);
    LeaguesManager::StartNewLeague(1);
    for (int i = 0; i < 300; ++i) {
        const std::string name = FakeUserData::Generate({})->Name();
        EXPECT_TRUE(std::ranges::none_of(League().users, [&](const auto& user) { return user->name == name; })) << name;
    }
    for (int i = 0; i < 300; ++i) {
        std::set<std::string> names;
        for (const auto& user : Game::Instance().ResetUsersForArena()) names.insert(user->Name());
        EXPECT_EQ(names.size(), 3u) << "opponents with the same name can't be told apart";
    }
}
