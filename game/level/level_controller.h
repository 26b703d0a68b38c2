#pragma once

#include "game/actors/revive_system.h"
#include "game/contracts/cinematics.h"
#include "game/data/level_tally.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/level_atmosphere.h"
#include "game/level/missions_level.h"

class Car;
class PlayerStartPoint;
class ResourcesCollectibles_Controller;
class CollectibleObjects_Level;

/// One level of the campaign, from its loading to its result. What happens goes into its tally, which pays for it with the end; the
/// results only show it.
class Level_Controller : public AbstractLevelController {
public:
    using MissionType = Missions_Level::Type;
    using DamageType = Contracts::Car::DamageType;

    /// Null outside the campaign.
    static Level_Controller* Instance() { return _instance.Get(); }

    /// Counts down to the start. The first level waits with it until its lesson has told enough.
    void InitHUD();
    /// Play begins; the start counter calls it.
    void StartLevel();
    /// Plays what stands in the level for that moment, if anything does, between the bands of the letterbox. Its last picture stays.
    /// Whoever awaits it goes on in the frame in which it ends: the next film may begin in the same picture.
    Wait PlayCinematic(ILevelCinematic::Moment moment, std::string nameForStatistics);
    void FailLevel();
    void OnWinLevel();
    /// The mission is done; the level ends with the frame.
    bool IsWon() const { return Missions->IsMainCompleted(); }

    void AddMissionCounter(MissionType type, float count);
    void AddResource(ResourcesType resourcesType, int quantity);
    Event<ResourcesType, int> onAddResource;
    Event<> onGiftBox;

    Car_Player* Player() const override { return _player.Get(); }
    /// The player's living car, when it is what came in during play.
    static Car_Player* PlayerIn(const Collider& other);
    const Ref<IHUD_Facade>& HUD() const { return _hud; }
    const Ref<CollectibleObjects_Level>& Collectibles() const { return _collectibles; }
    const Ref<ResourcesCollectibles_Controller>& Resources() const { return _resources; }

    LevelTally Tally;
    bool isTutorialLevel = false;        ///< the very first one
    bool isContollTutorialLevel = false; ///< lets one choose the controls
    LevelsConfig::LevelClass* LevelInfo = nullptr;
    bool CinematicStart = false;
    Ref<Missions_Level> Missions;

    FIELDS_OF(AbstractLevelController, Missions, DoubleKill, MusicDistToEnemy, studioListener, _collectibles, _resources)

protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnCreatedCivil(Car_Civil& civil) override;
    void OnCreatedAlien(Car_Enemy& enemy) override;

private:
    Routine Begin();
    void MakePlayer();
    void ListenToPlayer();
    void ReviveInit();
    void ChooseControls();

    void CountKill(const Fight::Kill& kill);
    void EnemyDead(Car& car);
    void CarDead(Car& car, float percent);

    void EndGame(bool isWin);
    /// Nobody comes any more; after a win nobody hatches, either.
    Routine EndInvasion(bool isWin);
    Routine OfferToTry(Contracts::Purchaser_v2::Type type);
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
    Ref<DoubleKill_Controller> DoubleKill;
    Ref<Music_DistToEnemy> MusicDistToEnemy;
    Ref<Transform> studioListener;
    Ref<IHUD_Facade> _hud;
    Ref<PlayerStartPoint> _startPoint;
    Ref<CollectibleObjects_Level> _collectibles;
    Ref<ResourcesCollectibles_Controller> _resources;
    Ref<Car_Player> _player;
    std::unique_ptr<MissionLevelCarReviveSystem> _playerReviveSystem;
    Timer _reviveTimer{1000};

    Fight::Hold _wreckHold; // of the stars' clock
};
