#pragma once

#include "game/data/progress/progress.h"

/// The arena: the leagues with their simulated players, and the tickets for matches.
class Progress::Arena : public Tracked {
public:
    struct League : Tracked {
        struct User : Tracked {
            int id = 0, kills = 0;
            std::optional<std::string> name;
            bool isGeneratedKillsNeedAddPerDay = false;
            int killsNeedAddPerDay = 0;
            int lastDayUpdateKills = -1; ///< day of the year, from 1
            DateTime dateTimeLastAddedKills;
            int hourWhenStartPlay = 0, indexLeagueUserData = 0, avaId = 0, frameId = 0;
            FIELDS(id, kills, name, isGeneratedKillsNeedAddPerDay, killsNeedAddPerDay, lastDayUpdateKills, dateTimeLastAddedKills, hourWhenStartPlay,
                   indexLeagueUserData, avaId, frameId)
        };
        std::shared_ptr<User> FindUserById(int userId) const {
            return FindRecord(users, [&](const User& user) { return user.id == userId; });
        }
        /// Replaces the league's users with up to 49 new ones, drawn at random from `UsersConfig`.
        void GenerateNewUsers(DateTime startOfLeague);

        int id = 0;
        DateTime dateTimeEndLeague;
        bool isStartedLeague = false, isExistReward = false;
        std::vector<std::shared_ptr<User>> users;
        FIELDS(id, dateTimeEndLeague, isStartedLeague, isExistReward, users)
    };
    struct Tickets : Tracked {
        static constexpr int MAX = 5;
        bool IsFull() const { return count >= MAX; }
        bool IsExist() const { return count > 0; }

        int count = MAX;
        DateTime dateTimeToNext;
        bool isNeedWaitToNextTicketRestore = false;
        int countVideoWatched = 0;
        DateTime dateTimeToNextVideo;
        FIELDS(count, dateTimeToNext, isNeedWaitToNextTicketRestore, countVideoWatched, dateTimeToNextVideo)
    };

    std::shared_ptr<League> CurrentLeague() const { return FindById(currentLeagueId); }
    std::shared_ptr<League> FindById(int id) const {
        return FindRecord(leagues, [&](const League& league) { return league.id == id; });
    }
    std::shared_ptr<League::User> FindUserById(int userId) const;
    void ModifyByConfig();

    int currentLeagueId = 1;
    bool uniqueStart = false;
    float damageMultiply = 1;
    int nextLeagueIdCanStart = 1;
    std::vector<std::shared_ptr<League>> leagues;
    Tickets tickets;
    bool isAlreadyOpenArena = false;
    FIELDS(currentLeagueId, uniqueStart, damageMultiply, nextLeagueIdCanStart, leagues, tickets, isAlreadyOpenArena)
};
