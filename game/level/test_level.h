#pragma once

#include "game/ai/car_behaviour_tree.h"
#include "game/ai/keyboard_driver.h"
#include "game/data/equipment_slot.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/collectibles.h"

class ICarData;

/// A level for trying out cars: the player's against a computer-driven one, with keyboard controls and without a HUD.
class TestLevel : public AbstractLevelController {
public:
    Car_Player* Player() const override { return _player.Get(); }
    std::vector<IBonus*> GetBonuses() const override;
    /// Gives both cars this equipment, regardless of the saved game.
    void Equip(std::vector<EquipmentData> with);
    /// Lets the computer drive the car.
    void LetDrive(Car_Player& car);

    std::string place = "2_201";      ///< the arena to fight in
    std::vector<Pool::Enemy> enemies; ///< invaders that take part in the fight
    int civils = 4;
    std::vector<EquipmentData> items; ///< equipment of the computer's car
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
