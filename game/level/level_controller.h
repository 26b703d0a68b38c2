#pragma once

#include "game/actors/revive_system.h"
#include "game/contracts/cinematics.h"
#include "game/data/level_tally.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/level_feedback.h"
#include "game/level/missions_level.h"

class Car;
class PlayerStartPoint;
class ResourcesCollectibles_Controller;
class CollectibleObjects_Level;

/// One level of the campaign, from loading to its result. All that happens is recorded in `Tally`, which pays the player at the end;
/// the result screen only shows it.
class Level_Controller : public AbstractLevelController {
public:
    using MissionType = Missions_Level::Type;
    using DamageType = Contracts::Car::DamageType;

    /// Returns the current level; null outside the campaign.
    static Level_Controller* Instance() { return _instance.Get(); }

    /// Counts down to the start. In the first level the tutorial calls this after its explanations.
    void InitHUD();
    /// Begins play. Called at the end of the countdown.
    void StartLevel();
    /// Plays the level's cut scene for that moment, if there is one, in a letterbox. Its last frame stays visible. A routine that
    /// awaits it continues in the frame in which the scene ends, so that another scene can follow without a gap.
    Wait PlayCinematic(ILevelCinematic::Moment moment, std::string nameForStatistics);
    void FailLevel();
    void OnWinLevel();
    /// True once the mission is completed. The level then ends with the current frame.
    bool IsWon() const { return Missions->IsMainCompleted(); }

    void AddMissionCounter(MissionType type, float count);
    void AddResource(ResourcesType resourcesType, int quantity);
    Event<ResourcesType, int> onAddResource;
    Event<> onGiftBox;

    Car_Player* Player() const override { return _player.Get(); }
    /// Returns the player's car if `other` is part of it, play is on and it's alive; else null.
    static Car_Player* PlayerIn(const Collider& other);
    const Ref<IHUD_Facade>& HUD() const { return _hud; }
    const Ref<CollectibleObjects_Level>& Collectibles() const { return _collectibles; }
    const Ref<ResourcesCollectibles_Controller>& Resources() const { return _resources; }

    LevelTally Tally;
    bool isTutorialLevel = false;        ///< true in level 0_0, which teaches driving
    bool isContollTutorialLevel = false; ///< the player chooses the controls here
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
    /// Keeps more enemies from arriving. After a win, also destroys the cocoons.
    Routine EndInvasion(bool isWin);
    Routine OfferToTry(Contracts::Purchaser_v2::Type type);
    /// Celebrates the win, at first in slow motion if `isSlow`.
    Routine Celebrate(bool isSlow);
    Routine GatherLoot();
    bool IsWonAtFinish() const;
    /// Returns the level's cut scene for that moment, or null.
    static Ref<ILevelCinematic> FindCinematic(ILevelCinematic::Moment moment);
    Routine PlayBeginning();
    /// Plays the cut scenes after the first victory over a boss, then shows the result.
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

    Fight::Hold _wreckHold; // while the player's car is wrecked, stops the countdown that costs stars
};
