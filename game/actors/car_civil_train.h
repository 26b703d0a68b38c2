#pragma once

#include "game/actors/car_civil.h"
#include "game/actors/wagons.h"
#include "game/data/config/levels.h"

class SoundEmitter;

/// A locomotive with loaded wagons. Runs on the level's track, or stands still.
class CarCivilTrain : public Car_Civil {
public:
    /// Creates the wagons that the level's configuration lists. Call before `Init`.
    void MakeWagons(const LevelsConfig::LevelClass::Train& config);
    void Init() override;
    /// Also sets the team of the wagons.
    void SetTeam(Teams team) override;
    void UpdateHpBar() override {}
    void ListActors(ActorList& actors) override;
    /// Returns the locomotive, then the wagons in order.
    std::vector<Ref<Transform>> GetMoveTransforms() const;
    const std::vector<Ref<CivilWagonDrop>>& Wagons() const { return _wagons; }
    bool CanMove() const { return canMove; }

    float offsetBeetwenWagons = 2.5f;
    FIELDS_OF(Car_Civil, offsetBeetwenWagons, Rolling)

protected:
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    Ref<SoundEmitter> Rolling; // plays while the train moves
    std::vector<Ref<CivilWagonDrop>> _wagons;
    bool canMove = true;
};
