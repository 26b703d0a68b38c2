#pragma once

#include "game/data/config/config.h"

ENUM(CarStats, Health, Turbo, Handling, EatDamage)

/// Values that the whole game shares.
class GameConstants : public NamedConfig<GameConstants> {
public:
    static constexpr const char* ISNSettingsAssetName = "GameConstants_Config";

    CLASS_ENUM(StarEnum, Star, Secret, Rocket)

    struct MultiplieReward {
        int NeedStars = 0;                   ///< the row applies from this many stars
        float KoefMultiplieRewardRubies = 1; ///< factor for the rubies in gift boxes
        FIELDS(NeedStars, KoefMultiplieRewardRubies)
    };

    static constexpr const char* TagPlayer = "Player";
    static constexpr const char* TagEnemy = "Enemy";
    static constexpr const char* TagCivil = "Civil";
    static constexpr const char* TagGround = "Ground";
    static constexpr const char* TagCanister = "Canister";
    static constexpr float MinPositionY_ToKillActor = -100, MaxPositionY_ToKillActor = 150;

    static constexpr const char* AnimatorParam_IsAttack = "is_ATTACK";
    static constexpr const char* AnimatorParam_IsOn = "is_ON";
    static constexpr const char* AnimatorParam_Is_PURCHASED = "is_PURCHASED";

    /// The row that applies to the player's number of stars. Null only when there are no rows.
    const MultiplieReward* GetCurrentMultiplieReward() const;
    float GetCarStatKoefBy(CarStats stat) const;
    const std::string& GetIco(StarEnum starEnum) const;

    std::string version;
    int needStarsToCanShowSpecOffers = 5;
    int SubstractTimePickLockGiftBoxForAd = 900; // seconds by which a rewarded ad shortens the unlock time
    int reward_ForSubscribeYouTube = 0, reward_ForSubscribeFaceBook = 0, reward_ForSubscribeInstagram = 0;
    int Results_MultiplierCountToX5 = 5;
    int neetCountGiftBoxesInGarageToShowSpecOffer_KeysPack = 5;
    std::vector<float> LevelsTimePickLocking; // seconds that the player's first boxes take to unlock
    std::vector<MultiplieReward> MultiplieRewardsFromGiftBoxes;
    float KoefArmor = 1, KoefTurbo = 1, KoefHandling = 1, KoefDamage = 1;
    std::string PathToPrefab_missionObjective_collectible_card_RED = "pickups/card_key";
    std::string PathToPrefab_Cocoon = "Cocoon";
    float TimeShowPreloader = 1; // shortest time for the loading screen, in seconds
    std::string starSprite, secretIcoSprite, rocketIcoSprite;
    int NeedWatchVideoForInterstitial = 3;
    int minutesToNextTicket = 60, countVideoUseFromTicket = 3, countTicketsAddFromVideo = 1, countTicketsAddFromRealMoney = 10;
    int minutesToNextTicketVideo = 720;
    float playerVsPlayerTurboBiteMultiplier = 1;
    float delayEndGame = 120;          // length of an arena match in seconds
    float MaxTimeLoadServerConfig = 5; // seconds

    FIELDS(version, needStarsToCanShowSpecOffers, SubstractTimePickLockGiftBoxForAd, reward_ForSubscribeYouTube, reward_ForSubscribeFaceBook,
           reward_ForSubscribeInstagram, Results_MultiplierCountToX5, neetCountGiftBoxesInGarageToShowSpecOffer_KeysPack, LevelsTimePickLocking,
           MultiplieRewardsFromGiftBoxes, KoefArmor, KoefTurbo, KoefHandling, KoefDamage, PathToPrefab_missionObjective_collectible_card_RED,
           PathToPrefab_Cocoon, TimeShowPreloader, starSprite, secretIcoSprite, rocketIcoSprite, NeedWatchVideoForInterstitial, minutesToNextTicket,
           countVideoUseFromTicket, countTicketsAddFromVideo, countTicketsAddFromRealMoney, minutesToNextTicketVideo,
           playerVsPlayerTurboBiteMultiplier, delayEndGame, MaxTimeLoadServerConfig)
};
