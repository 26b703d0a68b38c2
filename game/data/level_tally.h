#pragma once

#include "engine/core/event.h"
#include "game/contracts/actors.h"
#include "game/data/config/levels.h"

/// What was bitten, found and opened on one level, and how that ended: plain values that know no scene. Whoever plays the level
/// fills them; screens show them.
struct LevelTally : Tracked {
    using DamageType = Contracts::Car::DamageType;
    using Rewards = LevelsConfig::LevelClass::Stage::Mission::Rewards;
    struct EquipmentRes {
        int count = 0, idTier = 1, idEquipment = 0;
        EquipmentType type{};
    };
    struct CardsRes {
        int count = 0, idCar = 0;
    };
    /// Who wrecked the player, unless he came back.
    struct Wreck {
        std::string attacker; ///< its object's name; nobody's is empty
        ActorType kind = ActorType::None;
        DamageType damage{};
    };

    /// It is over. Writes into the saved game what came of it and pays for it, all in one trade, and then tells it.
    void End(bool win, int stars);
    /// Pays what was found since it was called last: after the end something may still roll to the car.
    void PayOut();
    /// Rubies for a film that the player watched after the end.
    static void PayExtra(int rubies);
    /// The saved game is written, here and where the player's account keeps it.
    static void Keep();

    /// Each end, to whoever counts.
    static Event<const LevelTally&>& onEnd();
    /// A part of the ship is the player's now, who has so many.
    static Event<int>& onRocketPart();

    int GetResource(ResourcesType type) const {
        const auto found = dictResourceTypeValue.find(type);
        return found == dictResourceTypeValue.end() ? 0 : found->second;
    }
    int KilledEnemies() const;
    int KilledEnemiesBy(DamageType type) const {
        const auto found = killedEnemies.find(type);
        return found == killedEnemies.end() ? 0 : found->second;
    }

    int Pack = 0, Level = 0;
    int CurrentStageIndex = 0; ///< drawn at the start; a defeat pays a share of it

    // Bitten
    std::map<DamageType, int> killedEnemies; ///< by the player, with what
    int killedCivils = 0;                    ///< by him, too
    int deadEnemies = 0;                     ///< whoever did it
    int destructedObjs = 0;
    bool isUsedBomb = false, isPlayerWasDamaged = false;
    std::optional<Wreck> LastWreck;
    float seconds = 0; ///< of play

    // Found and opened
    std::map<ResourcesType, int> dictResourceTypeValue;
    int GoldKey = 0, SilverKey = 0;
    bool BoxOnLevel_Collect = false, SecretPlaceOpen = false;
    int RocketPartOnLevel_Collect_ID = -1;
    std::vector<Contracts::GiftBoxesConfig::GiftBox_Type> giftBoxesRewards;
    std::vector<EquipmentRes> rewardEquipment;
    std::vector<CardsRes> rewardCards;

    // How it ended
    bool isWon = false;
    std::vector<Rewards> allRewards; ///< of each star
    std::vector<size_t> newStars;    ///< which of them were never won before
    int addedStars = 0;              ///< so many more than the level had
    bool IsNewRecord = false;        ///< never won that quickly
    bool IsNewBoss = false;          ///< beaten for the first time
    int CarIdUnlockedByCompleteStageWithBoss = -1;
    bool IsOpenGarage = false; ///< that car is new

private:
    void Win(int stars);
    void FreeCarOfBoss();
    void Lose();

    /// How much there is of everything that is paid.
    struct Sums {
        std::map<ResourcesType, int> resources;
        int goldKeys = 0, silverKeys = 0, rocketPart = -1;
        size_t boxes = 0, cards = 0, equipment = 0, stars = 0;
        bool isBoxOfMap = false;
        bool operator==(const Sums&) const = default;
    } _paid;
};
