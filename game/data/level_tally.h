#pragma once

#include "engine/core/event.h"
#include "game/contracts/actors.h"
#include "game/data/config/levels.h"

/// A record of what the player killed, found and unlocked in one level, and of how the level ended. Plain values without a link to any
/// scene: the code that runs the level fills them, screens show them.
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
    /// The attack that wrecked the player's car. Reset when the player is revived.
    struct Wreck {
        std::string attacker; ///< name of the attacker's object; empty if there was none
        ActorType kind = ActorType::None;
        DamageType damage{};
    };

    /// Ends the level: saves the result and gives the rewards to the player in one transaction, then raises `onEnd`.
    void End(bool win, int stars);
    /// Gives the player everything found since the last call. Also needed after the end, when loot may still roll to the car.
    void PayOut();
    /// Gives the player rubies for a rewarded ad watched after the level.
    static void PayExtra(int rubies);
    /// Saves the game, both on this device and in the player's account.
    static void SaveNow();

    static Event<const LevelTally&>& onEnd();
    /// Raised when the player finds a rocket part, with the number found so far.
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
    int CurrentStageIndex = 0; ///< index of a random stage, which sets the reward for a defeat

    // What happened in the fight
    std::map<DamageType, int> killedEnemies; ///< killed by the player, by type of damage
    int killedCivils = 0;                    ///< killed by the player
    int deadEnemies = 0;                     ///< killed by anyone; minions only if killed by the player
    int destructedObjs = 0;
    bool isUsedBomb = false, isPlayerWasDamaged = false;
    std::optional<Wreck> LastWreck;
    float seconds = 0; ///< playing time

    // What the player found and opened
    std::map<ResourcesType, int> dictResourceTypeValue;
    int GoldKey = 0, SilverKey = 0;
    bool BoxOnLevel_Collect = false, SecretPlaceOpen = false;
    int RocketPartOnLevel_Collect_ID = -1;
    std::vector<Contracts::GiftBoxesConfig::GiftBox_Type> giftBoxesRewards;
    std::vector<EquipmentRes> rewardEquipment;
    std::vector<CardsRes> rewardCards;

    // How the level ended
    bool isWon = false;
    std::vector<Rewards> allRewards; ///< one entry per star won
    std::vector<size_t> newStars;    ///< indices of the stars won for the first time
    int addedStars = 0;              ///< gained over the player's previous best
    bool IsNewRecord = false;        ///< fastest win so far
    bool IsNewBoss = false;          ///< boss beaten for the first time
    int CarIdUnlockedByCompleteStageWithBoss = -1;
    bool IsOpenGarage = false; ///< the car freed from the boss is new to the player

private:
    void Win(int stars);
    void FreeCarOfBoss();
    void Lose();

    /// Totals of everything that `PayOut` gives to the player.
    struct Sums {
        std::map<ResourcesType, int> resources;
        int goldKeys = 0, silverKeys = 0, rocketPart = -1;
        size_t boxes = 0, cards = 0, equipment = 0, stars = 0;
        bool isBoxOfMap = false;
        bool operator==(const Sums&) const = default;
    } _paid;
};
