#pragma once

#include "game/ai/car_behaviour_tree.h"
#include "game/data/config/leagues.h"
#include "game/foundation/timer.h"
#include "game/hud/hud_facade.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/collectibles.h"
#include "game/level/game_play_player_model.h"
#include "game/level/level_feedback.h"

class TeamsSpawnPoints;
class NoInternetArenaView;
class AutoReviveSystem;
class AutoCheckerInternetConnection;

/// An arena match: up to four cars, each its own team, for two minutes. Most kills wins; the player wins ties. Wrecked cars respawn
/// after a few seconds.
class ArenaController : public AbstractLevelController {
public:
    Car_Player* Player() const override { return _player.Get(); }
    std::vector<IBonus*> GetBonuses() const override;

    /// Starts play. Called by the start countdown.
    void StartLevel();
    /// Ends the match as won by the player, whatever the score.
    void Win();
    float DELAY_END_GAME() const;
    /// Returns the leading team. The player wins ties.
    Teams GetWinTeam() const;
    /// Returns all participants: the player first, then the others by team.
    const std::vector<std::shared_ptr<GamePlayPlayerModel>>& Models() const { return _gamePlayPlayesModels; }

    FIELDS_OF(AbstractLevelController, _studioListener, _musicDistToEnemy, _doubleKill)

protected:
    void OnCreated() override;
    void OnFirstFrame() override { Start(Begin()); }
    void OnStep() override;

private:
    using Model = GamePlayPlayerModel;
    static constexpr float REVIVE_DELAY = 3; // seconds

    Routine Begin();
    void InitHUD();
    Car_Player* GenerateCar(Model& model);
    void GenerateCurrentPlayer(Model& model);
    void GenerateOtherPlayer(Model& model);
    /// Equips the car, shows its driver's name, and lets it respawn whenever it is wrecked.
    void Enter(Model& model, Car_Player& car);
    Routine ShowName(Ref<Car_Player> car, std::string name, bool isPlayer);
    void CountKill(const Fight::Kill& kill);
    Model* ModelOf(Teams team) const;

    void Tick(int millisecondsLeft);
    void OnTimeUp();
    void Loose();
    void EndGame();
    HUD_Results::ArenaModel GenerateArenaModel() const;

    Ref<Transform> _studioListener;
    Ref<Music_DistToEnemy> _musicDistToEnemy;
    Ref<DoubleKill_Controller> _doubleKill;
    Ref<HUD_Facade> _hudFacade;
    Ref<TeamsSpawnPoints> _teamsSpawnPoints;
    Ref<NoInternetArenaView> _noInternetPanel;
    Ref<AutoCheckerInternetConnection> _autoCheckerInternetConnection;
    Ref<Car_Player> _player;
    Timer _timerToEndGame{1000};
    const LeaguesConfig::Data* _leagueData = nullptr;
    std::vector<std::shared_ptr<Model>> _gamePlayPlayesModels;
    std::vector<std::unique_ptr<AutoReviveSystem>> _revives;
    std::vector<std::unique_ptr<BehaviourTree::BaseBehaviourTreeRunner>> _runners;
    std::vector<Ref<CollectibleObject>> _bonuses;
    size_t _indexNextStartForOptimizeCallAI = 0; // index of the last AI that is running; one more starts in each physics step, to spread the load
    Teams MY_TEAM = Teams::Team_1;
};
