#pragma once

#include "engine/ui/world_text.h"
#include "game/weapons/equipment_system.h"

/// Shows the kind and number of a car's bombs above it.
class ActorBombVisualizer : public Component {
public:
    void UpdateVisual();
    FIELDS_OF(Component, _bombEquipmentSystem, _srIco, _txtCount)

protected:
    void OnFirstFrame() override;

private:
    Ref<BombEquipmentSystem> _bombEquipmentSystem;
    Ref<WorldText> _srIco, _txtCount;
};

/// Shows the driver's name and number of kills above a car in a match.
class ActorHPBarArena : public Component {
public:
    /// Call once per match. Hides itself while the car is dead.
    void Show(const std::string& nameUser, bool isPlayer);
    void Hide() { objArenaBars->SetActive(false); }
    void UpdateVisual(int killsCount, bool isFirst);
    FIELDS_OF(Component, objArenaBars, particlesBestKills, txtName, txtKills, colorPlayer, colorEnemy)

private:
    Ref<SceneObject> objArenaBars;
    std::vector<Ref<SceneObject>> particlesBestKills; ///< shown only at the leader's car
    Ref<WorldText> txtName, txtKills;
    Color colorPlayer = Color::Hex(0x29D14B), colorEnemy = Color::Hex(0xFF5A4A);
};
