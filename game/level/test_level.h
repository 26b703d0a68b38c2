#pragma once

#include "game/ai/car_behaviour_tree.h"
#include "game/ai/keyboard_driver.h"
#include "game/data/equipment_slot.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/collectibles.h"

class ICarData;

/// A place to try cars out: the player's own against one that the computer drives, by keys and without a screen.
class TestLevel : public AbstractLevelController {
public:
    Car_Player* Player() const override { return _player.Get(); }
    std::vector<IBonus*> GetBonuses() const override;
    /// Both players carry these from now on, whatever is saved.
    void Equip(std::vector<EquipmentData> with);
    /// Gives the car to the computer.
    void LetDrive(Car_Player& car);

    std::string place = "2_201";      ///< the arena to fight in
    std::vector<Pool::Enemy> enemies; ///< who else comes
    int civils = 4;
    std::vector<EquipmentData> items; ///< that the computer's car carries
    FIELDS_OF(AbstractLevelController, place, enemies, civils, items)

protected:
    void OnFirstFrame() override;
    void OnStep() override;

private:
    Routine Begin();
    Car_Player* Place(const ICarData& data, Teams team, const class PlayerStartPoint& point);
    EquipmentSlots MakeSlots() const;

    Ref<Car_Player> _player, _bot;
    std::unique_ptr<KeyboardCarController> _keyboardCarController;
    std::vector<std::unique_ptr<BehaviourTree::BaseBehaviourTreeRunner>> _drivers;
    std::vector<Ref<CollectibleObject>> _bonuses;
};
