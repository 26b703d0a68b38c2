#pragma once

#include "game/contracts/analytics.h"
#include "game/data/config/tutorial.h"
#include "game/data/progress/progress.h"

#include <algorithm>

/// The player's profile in the arena.
class Progress::User : public Tracked {
public:
    struct IcoData : Tracked {
        int id = 0;
        bool isUnlocked = false;
        FIELDS(id, isUnlocked)
    };
    using Icons = std::vector<std::shared_ptr<IcoData>>;

    std::shared_ptr<IcoData> GetAvaById(int iconId) const { return GetById(avaDatas, iconId); }
    std::shared_ptr<IcoData> GetFrameById(int iconId) const { return GetById(framesDatas, iconId); }
    static std::shared_ptr<IcoData> GetById(const Icons& icons, int iconId) {
        return FindRecord(icons, [&](const IcoData& icon) { return icon.id == iconId; });
    }
    /// Adds avatars and frames that are new in the tables, unlocks the default ones, and generates a name if the player has none.
    void ModifyByConfig();

    int avaId = 0, frameId = 0;
    std::optional<std::string> name;
    int allKills = 0, kills = 0, wins = 0, looses = 0; ///< `kills`: in the current league
    Icons avaDatas, framesDatas;
    FIELDS(avaId, frameId, name, allKills, kills, wins, looses, avaDatas, framesDatas)
};

/// The tutorial lessons and which of them the player has completed.
class Progress::Tutorial : public Tracked {
public:
    struct Pattern : Tracked {
        using Type = TutorialConfig::Pattern::Type;
        void Complete() {
            isComplete = true;
            onCompleted();
        }
        Type type{};
        bool isComplete = true;
        Event<> onCompleted;
        FIELDS(type, isComplete)
    };
    std::shared_ptr<Pattern> FindBy(Pattern::Type type) const {
        return FindRecord(patterns, [&](const Pattern& pattern) { return pattern.type == type; });
    }
    bool IsExist(Pattern::Type type) const { return FindBy(type) != nullptr; }
    bool IsCompleted() const {
        return std::ranges::all_of(patterns, [](const auto& pattern) { return pattern->isComplete; });
    }
    bool IsCompleteLevel1() const {
        return std::ranges::count_if(
                   patterns, [](const auto& pattern) { return pattern->type == Pattern::Type::Map_StartLevel_A1 && pattern->isComplete; }) == 1;
    }

    bool IsViewedControlTypes = false;
    std::vector<std::shared_ptr<Pattern>> patterns;
    FIELDS(IsViewedControlTypes, patterns)
};

class Progress::Settings : public Tracked {
public:
    /// Unused, since the resolution follows the window. Saved games contain an empty element for it.
    struct Resolution {
        FIELDS()
    };

    bool ShowGDPRads = false;  ///< the player has answered the consent dialog
    std::string GDPRads = "1"; ///< personalized ads: "1" yes, "0" no
    bool ShowCloudWindow = false, IsMusic = true;
    float musicVolume = 1;
    bool IsSound = true;
    float soundVolume = 1;
    int TypeControll = 1;
    bool LoginToGP = false;
    std::string OneSinalUserId;
    bool ShadowOn = true, OutlineOn = true, firstPurhase = false;
    int LevelQuality = 1; ///< 0 to 2
    Resolution ResolutionDevice;
    std::optional<std::string> idUser;
    bool cinemaNewContentShowed = false, arenaNewContentShowed = false, libraryNewContentShowed = false, launchpadNewContentShowed = false;
    FIELDS(ShowGDPRads, GDPRads, ShowCloudWindow, IsMusic, musicVolume, IsSound, soundVolume, TypeControll, LoginToGP, OneSinalUserId, ShadowOn,
           OutlineOn, firstPurhase, LevelQuality, ResolutionDevice, idUser, cinemaNewContentShowed, arenaNewContentShowed, libraryNewContentShowed,
           launchpadNewContentShowed)
};

class Progress::Achievements : public Tracked {
public:
    int ResourcesCollect = 0, OnCivilKilled = 0, OnEnemyKilled = 0, OnEnemyKilled_ByMegaBite = 0, OnEnemyKilled_ByBombs = 0, OnEnemyKilled_ByGuns = 0,
        OnDestruct = 0, OnUpgradeCar = 0, OnBuyGadget = 0, OnOpenGiftBox = 0, OnResourcesCollect = 0, OnAddStars = 0, OnCompleteWeeklyMission = 0,
        OnSecretPlace_Open = 0;
    FIELDS(ResourcesCollect, OnCivilKilled, OnEnemyKilled, OnEnemyKilled_ByMegaBite, OnEnemyKilled_ByBombs, OnEnemyKilled_ByGuns, OnDestruct,
           OnUpgradeCar, OnBuyGadget, OnOpenGiftBox, OnResourcesCollect, OnAddStars, OnCompleteWeeklyMission, OnSecretPlace_Open)
};

/// One-time analytics events that have already been sent.
class Progress::Analitics : public Tracked {
public:
    using EventCategoty = Contracts::Analytics::EventCategoty;
    using EventAction = Contracts::Analytics::EventAction;

    struct UniqueLog : Tracked {
        EventCategoty category{};
        EventAction action{};
        std::string log;
        FIELDS(category, action, log)
    };
    struct UniqueLogFA : Tracked {
        std::optional<std::string> eventName, parametrName;
        std::string parametrValue;
        FIELDS(eventName, parametrName, parametrValue)
    };
    bool IsSendedUniqueLog(EventCategoty category, EventAction action, const std::string& log) const {
        return FindRecord(sendedUniqueLogs,
                          [&](const UniqueLog& sent) { return sent.category == category && sent.action == action && sent.log == log; }) != nullptr;
    }
    bool IsSendedUniqueLogFA(const std::string& eventName, const std::string& parametrName, const std::string& parametrValue) const {
        return FindRecord(sendedUniqueLogsFA, [&](const UniqueLogFA& sent) {
                   return sent.eventName == eventName && sent.parametrName == parametrName && sent.parametrValue == parametrValue;
               }) != nullptr;
    }

    std::vector<std::shared_ptr<UniqueLog>> sendedUniqueLogs;
    std::vector<std::shared_ptr<UniqueLogFA>> sendedUniqueLogsFA;
    FIELDS(sendedUniqueLogs, sendedUniqueLogsFA)
};
