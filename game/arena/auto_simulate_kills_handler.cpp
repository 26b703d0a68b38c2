#include "game/arena/auto_simulate_kills_handler.h"

#include "engine/core/random.h"
#include "engine/scene/repeating_task.h"
#include "game/arena/leagues_manager.h"
#include "game/arena/users.h"
#include "game/contracts/game_clock.h"
#include "game/data/config/leagues.h"
#include "game/foundation/time_left.h"

#include <stdexcept>

namespace AutoSimulateKillsHandler {
Event<IUserData&> onAddedKills;

namespace {
constexpr int DELTA_MINUTES = 3;
constexpr float DELAY_WAIT = 180; // real seconds between simulations
constexpr int MIN_KILLS_PER_BATTLE = 5, MAX_KILLS_PER_BATTLE = 25;

RepeatingTask theLoop;
Subscription atNewLeague;

/// Simulates the matches of one saved league opponent.
class User {
public:
    using Saved = Progress::Arena::League::User;

    User(std::shared_ptr<Saved> user, const LeaguesConfig::Data& league) : _saved(std::move(user)), _data(_saved) {
        const auto& kinds = league.users;
        if (!kinds.empty()) _kind = kinds[size_t(std::clamp(_saved->indexLeagueUserData, 0, int(kinds.size()) - 1))];
        if (!std::exchange(_saved->isGeneratedKillsNeedAddPerDay, true)) BeginDay();
    }

    void SimulateUntil(DateTime now) {
        DateTime& last = _saved->dateTimeLastAddedKills;
        for (;;) {
            const bool isToday = last.Date() >= now.Date(); // also true if the clock was set back and `last` is on a later day
            if (_saved->killsNeedAddPerDay <= 0 && (isToday || !TryBeginNextDay(now))) {
                last = std::max(last, now.Date()); // all earlier days have been simulated
                return;
            }
            if (isToday && now.Hour() < _saved->hourWhenStartPlay) return;
            if (isToday && now - last <= TimeSpan::FromMinutes(DELTA_MINUTES)) return;
            last = last.AddMinutes(DELTA_MINUTES);
            Fight();
        }
    }

private:
    void BeginDay() {
        _saved->killsNeedAddPerDay = Random::Range(_kind.minKillsPerDay, _kind.maxKillsPerDay + 1);
        ++_saved->lastDayUpdateKills;
    }
    /// Moves on to the user's next day and draws a number of kills for it. Returns false if that day would be after today.
    bool TryBeginNextDay(DateTime now) {
        const int today = DayOfYear(now), daysAgo = (now.Date() - _saved->dateTimeLastAddedKills.Date()).Days();
        int& last = _saved->lastDayUpdateKills;
        if (last > today || last < today - daysAgo) last = today - daysAgo; // new year, or clock set back
        if (last >= today) return false;
        BeginDay();
        return true;
    }
    void Fight() {
        const int kills = std::min(Random::Range(MIN_KILLS_PER_BATTLE, MAX_KILLS_PER_BATTLE), _saved->killsNeedAddPerDay);
        _saved->kills += kills;
        _saved->killsNeedAddPerDay -= kills;
        onAddedKills(_data);
    }

    std::shared_ptr<Saved> _saved;
    FakeProgressUserData _data;
    LeaguesConfig::Data::User _kind;
};
std::vector<std::unique_ptr<User>> users;

/// Returns the time up to which matches are simulated: now, or the last minute of the league, which ends at midnight.
DateTime LastFight(const Progress::Arena::League& league) { return std::min(GameClock::Now(), league.dateTimeEndLeague.AddMinutes(-1)); }

void BeginLeague() {
    users.clear();
    const auto league = Progress::arena().CurrentLeague();
    const auto* row = league ? LeaguesConfig::Instance().TryGetById(league->id) : nullptr;
    if (!row) return;
    for (const auto& user : league->users) users.push_back(std::make_unique<User>(user, *row));
    CatchUp();
}

void Pass() {
    const auto league = Progress::arena().CurrentLeague();
    if (league && league->isStartedLeague && !users.empty()) users[size_t(Random::Range(0, int(users.size())))]->SimulateUntil(LastFight(*league));
}
}

bool IsRunned() { return theLoop.IsRunning(); }
void Run() {
    if (IsRunned()) throw std::logic_error("AutoSimulateKillsHandler IsRunned == true");
    atNewLeague.End();
    BeginLeague();
    atNewLeague = LeaguesManager::onStartedNewLeague.AddForever([](int) {
        if (IsRunned()) BeginLeague();
    });
    theLoop.Start(DELAY_WAIT, Pass);
}
void CatchUp() {
    const auto league = Progress::arena().CurrentLeague();
    if (league && league->isStartedLeague)
        for (const auto& user : users) user->SimulateUntil(LastFight(*league));
}
void Stop() {
    atNewLeague.End();
    theLoop.Stop();
}
}
