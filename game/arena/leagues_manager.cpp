#include "game/arena/leagues_manager.h"

#include "engine/core/log.h"
#include "engine/scene/repeating_task.h"
#include "game/arena/auto_simulate_kills_handler.h"
#include "game/arena/tickets_handler.h"
#include "game/arena/users.h"
#include "game/contracts/arena.h"
#include "game/contracts/background_handlers.h"
#include "game/contracts/game_clock.h"
#include "game/data/config/leagues.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/foundation/time_left.h"
#include "game/services/analytics_manager.h"
#include "game/shell/game.h"

#include <stdexcept>

namespace LeaguesManager {
Event<int> onStartedNewLeague;
Event<> onEndedLeague;

namespace {
constexpr float DELAY_WAIT = 0.1f; // real seconds between checks
constexpr int NotificationChannel = 102, ReminderMinutes = 60, Promoted = 5;

const bool isConnected = [] { // registers the arena's background loops in running order: users play their last matches before the league ends
    BackgroundHandlers().push_back({"TicketsHandler", TicketsHandler::IsRunned, TicketsHandler::Run, TicketsHandler::Stop});
    BackgroundHandlers().push_back(
        {"AutoSimulateKillsHandler", AutoSimulateKillsHandler::IsRunned, AutoSimulateKillsHandler::Run, AutoSimulateKillsHandler::Stop});
    BackgroundHandlers().push_back({"LeaguesManager", IsRunned, Run, Stop});
    return true;
}();

RepeatingTask theLoop;
std::vector<Subscription> subscriptions; // active while the manager runs

ValueComponent& Multiplier() {
    static ValueComponent multiplier;
    return multiplier;
}

const LeaguesConfig::Data& LeagueData(int id) {
    const auto* league = LeaguesConfig::Instance().TryGetById(id);
    if (!league) throw std::invalid_argument("Undefined leagueId: " + std::to_string(id));
    return *league;
}

/// Clamps the value: the limits may have changed since it was saved.
void SetMultiplier(float value) {
    const auto& bounds = LeagueData(Progress::arena().currentLeagueId).damageMultiply;
    Multiplier().Min = bounds.min;
    Multiplier().SetMax(std::max(bounds.min, bounds.max));
    Multiplier().SetCurrent(std::clamp(value, bounds.min, Multiplier().Max()));
}

void Pass() {
    const auto league = Progress::arena().CurrentLeague();
    if (league && !league->isStartedLeague && !league->isExistReward && Progress::arena().isAlreadyOpenArena)
        StartNewLeague(Progress::arena().nextLeagueIdCanStart);
    const auto running = Progress::arena().CurrentLeague();
    if (Game::IsArena()) return; // a match that is being played still counts for the league
    if (running && running->isStartedLeague && IsTimeUp(running->dateTimeEndLeague - GameClock::Now())) EndLeague();
}
}

bool IsRunned() { return theLoop.IsRunning(); }
IReadOnlyValueComponent& DamageMultiply() { return Multiplier(); }

void Run() {
    if (IsRunned()) throw std::logic_error("LeaguesManager IsRunned == true");
    Stop();
    auto& arena = Progress::arena();
    const auto& leagues = LeaguesConfig::Instance();
    for (int* id : {&arena.currentLeagueId, &arena.nextLeagueIdCanStart})
        if (!leagues.TryGetById(*id)) *id = leagues.Datas().at(0).id;
    SetMultiplier(arena.damageMultiply);
    subscriptions = {
        Multiplier().onChangeCurrent().AddForever([](float value) { Progress::arena().damageMultiply = value; }),
        ArenaMatch::onWin().AddForever([] { Multiplier().Increase(LeagueData(Progress::arena().currentLeagueId).damageMultiply.stepIncrease); }),
        ArenaMatch::onLoose().AddForever([] { Multiplier().Decrease(-LeagueData(Progress::arena().currentLeagueId).damageMultiply.stepDecrease); })};
    theLoop.Start(DELAY_WAIT, Pass);
}

void Stop() {
    for (Subscription& each : subscriptions) each.End();
    subscriptions.clear();
    theLoop.Stop();
}

void StartNewLeague(int leagueId) {
    Log::Info("Start New League with id:{}", leagueId);
    const LeaguesConfig::Data& data = LeagueData(leagueId);
    auto& arena = Progress::arena();
    const auto league = arena.FindById(leagueId);
    if (!league) throw std::invalid_argument("the saved game has no league " + std::to_string(leagueId));
    for (const auto& each : arena.leagues) {
        each->isStartedLeague = each->isExistReward = false;
        each->users.clear();
    }
    arena.currentLeagueId = leagueId;
    arena.uniqueStart = false;
    SetMultiplier(data.damageMultiply.startValue);
    Progress::user().kills = 0;

    const DateTime start = GameClock::Now().Date();
    league->dateTimeEndLeague = start.AddDays(data.daysDuration);
    league->isStartedLeague = true;
    league->GenerateNewUsers(start);

    const std::string label = "start_league" + std::to_string(leagueId);
    AnalyticsManager::LogEventFA("arena", "arena", label);
    AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::arena, AnalyticsManager::EventAction::arena, label);
    const TimeSpan untilReminder = league->dateTimeEndLeague.AddMinutes(-ReminderMinutes) - GameClock::Now();
    Progress::game().RenewNotification(NotificationChannel, "ArenaLeagueFinNotify", untilReminder);
    onStartedNewLeague(leagueId);
}

void EndLeague() {
    auto& arena = Progress::arena();
    const auto league = arena.CurrentLeague();
    league->isStartedLeague = false;
    league->isExistReward = true;
    const auto& repository = GameBase::usersRepository();
    const auto ranking = UsersUtility::SortByKillsButPlayerUpper(repository.GetUsersByLeagueId(league->id));
    const auto player = std::ranges::find(ranking, repository.GetCurrent());
    const bool isPromoted = player - ranking.begin() < Promoted;
    if (isPromoted && LeaguesConfig::Instance().TryGetById(league->id + 1)) arena.nextLeagueIdCanStart = league->id + 1;
    onEndedLeague();
}
}
