#pragma once

#include "game/actors/car_player.h"
#include "game/contracts/users.h"
#include "game/data/player_models.h"

/// One team of a match: who plays it, with what, and how many it has wrecked.
class GamePlayPlayerModel {
public:
    GamePlayPlayerModel(Teams team, std::shared_ptr<IUserData> user, std::shared_ptr<IPlayerModel> model, bool isPlayer)
        : Team(team), PlayerModel(std::move(model)), userData(std::move(user)), IsPlayer(isPlayer) {}

    void AddKills(int value) {
        Kills += value;
        onAddedKills(value);
    }
    void DeathTimer(float seconds) { onDeathTimer(seconds); }
    /// Of the car that he drives.
    std::string Face() const { return CarsData::Instance().GetCarData(PlayerModel->CarData().CarId())->Face(); }

    Event<int> onAddedKills;   ///< how many more
    Event<float> onDeathTimer; ///< the car is back after so many seconds
    Ref<Car_Player> Player;    ///< none before it is made
    const Teams Team;
    int Kills = 0;
    const std::shared_ptr<IPlayerModel> PlayerModel;
    const std::shared_ptr<IUserData> userData;
    const bool IsPlayer;
};
