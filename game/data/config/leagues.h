#pragma once

#include "game/contracts/enum_forwards.h"
#include "game/data/config/config.h"
#include "game/foundation/multy_enums.h"

ENUM(PlayerIcons, AvaIcon, FrameIcon)

struct RangeCountReward {
    int id = 0, minCount = 0, maxCount = 0;
    FIELDS(id, minCount, maxCount)
};

/// The arena's leagues: their duration, their opponents, and the rewards for each rank.
class LeaguesConfig : public AbstractConfig<LeaguesConfig> {
public:
    struct Data {
        struct DamageMultiply {
            float min = 0, max = 0, startValue = 0, stepIncrease = 0, stepDecrease = 0;
            FIELDS(min, max, startValue, stepIncrease, stepDecrease)
        };
        struct User {
            int minKillsPerDay = 0, maxKillsPerDay = 0;
            float percentDrop = 0;
            FIELDS(minKillsPerDay, maxKillsPerDay, percentDrop)
        };
        struct AvailablesCars {
            ::Cars type{};
            int minUpgrade = 0, maxUpgrade = 0;
            float percentDrop = 0;
            FIELDS(type, minUpgrade, maxUpgrade, percentDrop)
        };
        struct AvailablesEquipments {
            EquipmentType type{};
            int id = 0, minTier = 0, maxTier = 0;
            float percentDrop = 0;
            FIELDS(type, id, minTier, maxTier, percentDrop)
        };
        struct Rewards {
            struct Reward {
                int id = 0, count = 0;
                FIELDS(id, count)
            };
            int position = 0; ///< 1 is the first place
            MultyEnums::ListMultyEnums<Reward> rewards;
            FIELDS(position, rewards)
        };
        using RewardList = MultyEnums::ListMultyEnums<Rewards::Reward>;

        const RewardList& GetRewardsByPosition(int position) const;
        int GetRandomUserByPercent() const;

        int id = 0, daysDuration = 1;
        std::string ico, caption, levelName = "2_201";
        DamageMultiply damageMultiply;
        std::vector<User> users;
        std::vector<AvailablesCars> availablesCars;
        std::vector<AvailablesEquipments> availablesEquipments;
        std::vector<int> availablesAI_Ids;
        RewardList rewardForWinLeague;
        std::vector<Rewards> arrRewards;
        RewardList defaultRewards;
        MultyEnums::EnumElementPair<RangeCountReward> defaultRewardsForLoot;
        FIELDS(id, daysDuration, ico, caption, levelName, damageMultiply, users, availablesCars, availablesEquipments, availablesAI_Ids,
               rewardForWinLeague, arrRewards, defaultRewards, defaultRewardsForLoot)
    };

    const std::vector<Data>& Datas() const { return _datas; }
    /// Returns null for an unknown id.
    const Data* TryGetById(int id) const;
    const std::string& GetRandomPreloaderBackground() const;
    /// Avatars that simulated players in that league may have: the default ones and those won in lower leagues.
    std::vector<int> GetAllUnlockedAvasByLeagueId(int leagueId) const;
    std::vector<int> GetAllUnlockedFramesByLeagueId(int leagueId) const;
    std::vector<int> GetAllUnlockedIconsBy(PlayerIcons type, int leagueId) const;

    int CountCharsInName = 12, CountBombAfterRespawn = 4, PercentNamePlayers = 30, PackOpenArena = 2, LevelOpenArena = 3;
    std::vector<Data> _datas;
    std::vector<std::string> _preloaderBackGrounds;
    FIELDS(CountCharsInName, CountBombAfterRespawn, PercentNamePlayers, PackOpenArena, LevelOpenArena, _datas, _preloaderBackGrounds)
};

/// The names and ids from which a league's simulated players are drawn.
class UsersConfig : public AbstractConfig<UsersConfig> {
public:
    struct Data {
        int id = 0;
        std::string login;
        bool operator==(const Data&) const = default;
        FIELDS(id, login)
    };
    const std::vector<Data>& Datas() const { return _datas; }
    const Data* TryGetById(int id) const {
        return FindRow(_datas, [&](const Data& row) { return row.id == id; });
    }
    std::vector<Data> _datas;
    FIELDS(_datas)
};

class UsersIconsConfig : public AbstractConfig<UsersIconsConfig> {
public:
    struct Data {
        int id = 0;
        std::string ico;
        FIELDS(id, ico)
    };
    const std::vector<Data>& AvaDatas() const { return _avaDatas; }
    const std::vector<Data>& FramesDatas() const { return _avaFramesDatas; }
    const std::vector<int>& DefaultUnlockedAvas() const { return _defaultUnlockedAvas; }
    const std::vector<int>& DefaultUnlockedFrames() const { return _defaultUnlockedFrames; }
    Data GetAvaById(int id) const { return FindIn(_avaDatas, id); }
    Data GetAvaFrameById(int id) const { return FindIn(_avaFramesDatas, id); }

    std::vector<Data> _avaDatas, _avaFramesDatas;
    std::vector<int> _defaultUnlockedAvas, _defaultUnlockedFrames;
    FIELDS(_avaDatas, _avaFramesDatas, _defaultUnlockedAvas, _defaultUnlockedFrames)

private:
    static Data FindIn(const std::vector<Data>& rows, int id) {
        const Data* found = FindRow(rows, [&](const Data& row) { return row.id == id; });
        return found ? *found : Data{};
    }
};
