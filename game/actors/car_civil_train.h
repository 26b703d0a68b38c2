#pragma once

#include "game/actors/car_civil.h"
#include "game/actors/wagons.h"
#include "game/data/config/levels.h"

class SoundEmitter;

/// A locomotive with wagons that carry something. It runs on the level's track, or stands.
class CarCivilTrain : public Car_Civil {
public:
    /// What it carries in this level; before `Init`.
    void MakeWagons(const LevelsConfig::LevelClass::Train& config);
    void Init() override;
    /// The wagons join it.
    void SetTeam(Teams team) override;
    void UpdateHpBar() override {}
    void ListActors(ActorList& actors) override;
    /// The locomotive first.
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
    Ref<SoundEmitter> Rolling; // heard while it goes
    std::vector<Ref<CivilWagonDrop>> _wagons;
    bool canMove = true;
};
