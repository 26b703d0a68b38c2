#pragma once

#include "engine/render/model.h"
#include "engine/ui/world_text.h"
#include "game/weapons/equipment_system.h"

/// Over a car: its bomb and how many there are.
class ActorBombVisualizer : public Component {
public:
    void UpdateVisual();
    /// Shows the model of "model:cherry_bomb".
    void SetIco(std::string_view icon) { _srIco->SetFile(std::string(icon.substr(icon.find(':') + 1))); }
    void SetText(const std::string& text) { _txtCount->text = text; }
    FIELDS_OF(Component, _bombEquipmentSystem, _srIco, _txtCount)

protected:
    void OnFirstFrame() override;

private:
    Ref<BombEquipmentSystem> _bombEquipmentSystem;
    Ref<Model> _srIco;
    Ref<WorldText> _txtCount;
};

/// Over a car of a match: who drives it, and how many it has wrecked.
class ActorHPBarArena : public Component {
public:
    void Show(const std::string& nameUser, bool isPlayer);
    void Hide() { objArenaBars->SetActive(false); }
    void UpdateVisual(int killsCount, bool isFirst);
    FIELDS_OF(Component, objArenaBars, particlesBestKills, txtName, txtKills, colorPlayer, colorEnemy)

private:
    Ref<SceneObject> objArenaBars, particlesBestKills; ///< the latter for who leads
    Ref<WorldText> txtName, txtKills;
    Color colorPlayer = Color::Hex(0x29D14B), colorEnemy = Color::Hex(0xFF5A4A);
};
