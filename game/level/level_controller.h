#pragma once

#include "game/actors/revive_system.h"
#include "game/contracts/cinematics.h"
#include "game/data/progress/levels.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/level_atmosphere.h"
#include "game/level/missions_level.h"

#include <optional>

class PlayerStartPoint;
class ResourcesCollectibles_Controller;
class CollectibleObjects_Level;

/// One level of the campaign, from its loading to its result. Everything that happens is counted here, and goes into the saved game
/// with the end; the results only show it.
class Level_Controller : public AbstractLevelController {
public:
    using MissionType = Missions_Level::Type;
    using DamageType = Contracts::Car::DamageType;
    using Rewards = LevelsConfig::LevelClass::Stage::Mission::Rewards;

    /// Null outside the campaign.
    static Level_Controller* Instance() { return _instance.Get(); }

    Event<>& onStartLevel() override { return _onStartLevel; }
    Event<>& onEndGame() override { return _onEndGame; }

    /// Counts down to the start. The first level waits with it until its lesson has told enough.
    void InitHUD();
    /// Play begins; the start counter calls it.
    void StartLevel();
    /// Plays what stands in the level for that moment, if anything does, between the bands of the letterbox. Its last picture stays.
    Routine PlayCinematic(ILevelCinematic::Moment moment, std::string nameForStatistics);
    void FailLevel();
    void OnWinLevel();
    bool IsEnded() const { return _isEnded; }
    /// Rubies for a film that the player watched after the end.
    void PayExtra(int rubies);

    void AddMissionCounter(MissionType type, float count);
    void AddResource(ResourcesType resourcesType, int quantity);
    Event<ResourcesType, int> onAddResource;
    Event<> onGiftBox;
    void Action_DesctructObj() { ++_count_DestructedObjs; }

    Car_Player* Player() const override { return _player.Get(); }
    /// The player's living car, when it is what came in during play.
    static Car_Player* PlayerIn(const Collider& other);
    IHUD_Facade* HUD() const { return _hud.Get(); }
    CollectibleObjects_Level* Collectibles() const { return _collectibles.Get(); }
    ResourcesCollectibles_Controller* Resources() const { return _resources.Get(); }
    int GetEnemyDeathCount() const { return _enemyDeathCount; }
    float CurrentTimePlaying() const { return _currentTimePlaying; }

    int Pack = 0, Level = 0;
    int CurrentStageIndex = 0;           ///< drawn at the start
    bool isTutorialLevel = false;        ///< the very first one
    bool isContollTutorialLevel = false; ///< lets one choose the controls
    LevelsConfig::LevelClass* LevelInfo = nullptr;
    bool CinematicStart = false, SkipPauseAfterRevive = false;
    Ref<Missions_Level> Missions;

    /// Who wrecked the player, unless he came back.
    struct Wreck {
        std::string attacker; ///< its object's name; nobody's is empty
        ActorType kind = ActorType::None;
        DamageType damage{};
    };
    std::optional<Wreck> LastWreck;

    // The result
    struct EquipmentRes {
        int count = 0, idTier = 1, idEquipment = 0;
        AbstractEquipment::EquipmentType type{};
    };
    struct CardsRes {
        int count = 0, idCar = 0;
    };
    std::map<ResourcesType, int> dictResourceTypeValue;
    int GetResource(ResourcesType type) const {
        const auto found = dictResourceTypeValue.find(type);
        return found == dictResourceTypeValue.end() ? 0 : found->second;
    }
    int GoldKey = 0, SilverKey = 0;
    bool BoxOnLevel_Collect = false;
    int RocketPartOnLevel_Collect_ID = -1;
    std::vector<Contracts::GiftBoxesConfig::GiftBox_Type> giftBoxesRewards;
    std::vector<EquipmentRes> rewardEquipment;
    std::vector<CardsRes> rewardCards;
    std::vector<Rewards> allRewards;
    int CarIdUnlockedByCompleteStageWithBoss = -1;
    bool IsNewRecord = false; ///< never won that quickly
    bool IsCurrentStage_BossKilled = false, IsOpenGarage = false, SecretPlaceOpen = false;

    FIELDS_OF(AbstractLevelController, Missions, DoubleKill, MusicDistToEnemy, studioListener)

protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnCreatedCivil(Car_Civil& civil) override;
    void OnCreatedAlien(Car_Enemy& enemy) override;

private:
    Routine Begin();
    void MakePlayer();
    void ListenToPlayer();
    void ReviveInit();
    void ChooseControls();

    bool IsCallingKills() const; ///< a double kill and more
    void EnemyKilledBy(IActor* attacker, DamageType type);
    void CivilKilledBy(Car_Civil& civil, IActor* attacker, DamageType type);
    void MakeCocoon(Car_Civil& civil);
    void EnemyDead(Car& car);
    void CarDead(Car& car, float percent);
    Routine DropRuby(Vec3 place);

    void EndGame(bool isWin);
    void OfferAfterFail();
    Routine OfferToTry(Contracts::Purchaser_v2::Type type);
    /// The stars and all that they and the level give, in one go.
    void PayWin();
    void PayStars(int stars);
    void PayLoss();
    /// What was won since the last call. After the end something may still roll to the car.
    void PayOut();
    /// The saved game is written, here and where the player's account keeps it.
    static void Keep();
    void FreeCarOfBoss();
    /// The winner is cheered; the last bite is seen slowly.
    Routine Celebrate(bool isSlow);
    bool IsWonAtFinish() const;
    /// What stands in the level for that moment; null where nothing does.
    static Ref<ILevelCinematic> FindCinematic(ILevelCinematic::Moment moment);
    Routine PlayBeginning();
    /// The boss is beaten for the first time.
    Routine PlayBossEnd();
    void DisableObjectsForShowCinematic();
    void ShowResult();

    static inline Ref<Level_Controller> _instance;
    Event<> _onStartLevel, _onEndGame;
    Ref<DoubleKill_Controller> DoubleKill;
    Ref<Music_DistToEnemy> MusicDistToEnemy;
    Ref<Transform> studioListener;
    Ref<IHUD_Facade> _hud;
    Ref<PlayerStartPoint> _startPoint;
    Ref<CollectibleObjects_Level> _collectibles;
    Ref<ResourcesCollectibles_Controller> _resources;
    Ref<Car_Player> _player;
    std::shared_ptr<Progress::Levels::LevelClass> _currentProgressLevel;
    std::unique_ptr<MissionLevelCarReviveSystem> _playerReviveSystem;
    Timer _reviveTimer{1000};

    struct {
        std::map<ResourcesType, int> resources;
        int goldKeys = 0, silverKeys = 0;
        size_t boxes = 0, cards = 0, equipment = 0, stars = 0;
        bool isBoxOfMap = false;
    } _paid; // of the result

    bool _isEnded = false, _isUsedBomb = false, _isPlayerWasDamaged = false;
    float _currentTimePlaying = 0;
    int _killedCount_Enemies_ByPlayer = 0, _killedCount_Enemies_ByPlayer_ByMegaBite = 0, _killedCount_Enemies_ByPlayer_ByBombs = 0,
        _killedCount_Enemies_ByPlayer_ByGuns = 0, _killedCount_Civils_ByPlayer = 0, _count_DestructedObjs = 0, _enemyDeathCount = 0;
};
