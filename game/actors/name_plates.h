#pragma once

#include "engine/ui/world_text.h"
#include "game/weapons/equipment_system.h"

/// Over a car that carries bombs: of which kind, and how many there are.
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

/// Over a car of a match: who drives it, and how many it has wrecked.
class ActorHPBarArena : public Component {
public:
    /// While its car is whole. Once a match.
    void Show(const std::string& nameUser, bool isPlayer);
    void Hide() { objArenaBars->SetActive(false); }
    void UpdateVisual(int killsCount, bool isFirst);
    FIELDS_OF(Component, objArenaBars, particlesBestKills, txtName, txtKills, colorPlayer, colorEnemy)

private:
    Ref<SceneObject> objArenaBars, particlesBestKills; ///< the latter for who leads
    Ref<WorldText> txtName, txtKills;
    Color colorPlayer = Color::Hex(0x29D14B), colorEnemy = Color::Hex(0xFF5A4A);
};
