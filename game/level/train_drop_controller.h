#pragma once

#include "game/actors/wagons.h"
#include "game/data/config/levels.h"

#include <map>

/// Fills the wagons of the level's civilian train, starting with the required drops. When a wagon breaks, drops its load.
class TrainDrop_Controller : public Component, public ITrainDrop {
public:
    using Drop = LevelsConfig::LevelClass::Train::Drop;

    void GenerateDropInWagons(const std::vector<CivilWagonDrop*>& wagons) override;
    Type SpawnDropByWagon(CivilWagonDrop& wagon) override;

    /// Sets the possible drops; in levels they come from levels.json.
    void SetDrops(std::vector<Drop> drops);

    FIELDS_OF(Component)

protected:
    void OnCreated() override;

private:
    std::optional<Drop> GetRandomDrop(bool canGenTurrets);
    void SpawnDrop(Vec3 pos, const Drop& drop, CivilWagonDrop& wagon);
    Routine SpawnTrap(Vec3 pos, Pool::Trap type, float damage);

    std::vector<Drop> _drops, _requiredDrops;
    std::map<int, std::optional<Drop>> _generatedDrops; // by the id of the wagon's object
};
