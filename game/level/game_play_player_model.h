#pragma once

#include "game/actors/car_player.h"
#include "game/contracts/users.h"
#include "game/data/player_models.h"

/// One team of a match: its player, car, equipment and kills.
class GamePlayPlayerModel {
public:
    GamePlayPlayerModel(Teams team, std::shared_ptr<IUserData> user, std::shared_ptr<IPlayerModel> model, bool isPlayer)
        : Team(team), PlayerModel(std::move(model)), userData(std::move(user)), IsPlayer(isPlayer) {}

    void AddKills(int value) {
        Kills += value;
        onAddedKills(value);
    }
    void DeathTimer(float seconds) { onDeathTimer(seconds); }
    /// Returns the icon of the player's car, seen from the front.
    std::string Face() const { return CarsData::Instance().GetCarData(PlayerModel->CarData().CarId())->Face(); }

    Event<int> onAddedKills;
    Event<float> onDeathTimer; ///< seconds until the car respawns
    Ref<Car_Player> Player;    ///< null until it is created
    const Teams Team;
    int Kills = 0;
    const std::shared_ptr<IPlayerModel> PlayerModel;
    const std::shared_ptr<IUserData> userData;
    const bool IsPlayer;
};
