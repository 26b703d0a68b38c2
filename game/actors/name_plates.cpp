#include "game/actors/name_plates.h"

#include "game/data/config/equipment.h"

COMPONENT(ActorBombVisualizer)
COMPONENT(ActorHPBarArena)

void ActorBombVisualizer::OnFirstFrame() {
    _bombEquipmentSystem->onChangedBombCount.Add(*this, [this](int, int count) { SetText(std::to_string(count)); });
    _bombEquipmentSystem->onEquippedBomb.Add(*this, [this] { UpdateVisual(); });
    UpdateVisual();
}
void ActorBombVisualizer::UpdateVisual() {
    const auto* bomb = _bombEquipmentSystem->IsEquippedBomb ? Bombs_Config::Instance().GetBomb_ID(_bombEquipmentSystem->CurrentBombID) : nullptr;
    _srIco->Object().SetActive(bomb != nullptr);
    _txtCount->Object().SetActive(bomb != nullptr);
    if (!bomb) return;
    SetIco(bomb->Ico);
    SetText(std::to_string(_bombEquipmentSystem->CurrentBombCount));
}

void ActorHPBarArena::Show(const std::string& nameUser, bool isPlayer) {
    objArenaBars->SetActive(true);
    particlesBestKills->SetActive(false);
    txtKills->text = "0";
    txtName->text = nameUser;
    txtName->color = isPlayer ? colorPlayer : colorEnemy;
}
void ActorHPBarArena::UpdateVisual(int killsCount, bool isFirst) {
    txtKills->text = std::to_string(killsCount);
    particlesBestKills->SetActive(isFirst);
}
