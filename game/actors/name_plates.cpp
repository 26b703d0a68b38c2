#include "game/actors/name_plates.h"

#include "game/actors/car_player.h"
#include "game/data/config/equipment_tables.h"

COMPONENT(ActorBombVisualizer)
COMPONENT(ActorHPBarArena)

void ActorBombVisualizer::OnFirstFrame() {
    _bombEquipmentSystem->onChangedBombCount.Add(*this, [this](int, int) { UpdateVisual(); });
    _bombEquipmentSystem->onEquippedBomb.Add(*this, [this] { UpdateVisual(); });
    UpdateVisual();
}
void ActorBombVisualizer::UpdateVisual() {
    for (const auto& text : {_srIco, _txtCount}) text->Object().SetActive(_bombEquipmentSystem->IsEquippedBomb);
    _txtCount->text = std::to_string(_bombEquipmentSystem->CurrentBombCount);
    if (const auto* bomb = Bombs_Config::Instance().GetBomb_ID(_bombEquipmentSystem->CurrentBombID)) _srIco->text = bomb->sign;
}

void ActorHPBarArena::Show(const std::string& nameUser, bool isPlayer) {
    objArenaBars->SetActive(true);
    for (const auto& each : particlesBestKills) each->SetActive(false);
    txtKills->text = "0";
    txtName->text = nameUser;
    txtName->color = isPlayer ? colorPlayer : colorEnemy;
    auto* car = Object().GetInParents<Car_Player>();
    if (!car) return;
    car->onActorDeath.Add(*this, [this] { Hide(); });
    car->onActorRevive.Add(*this, [this] { objArenaBars->SetActive(true); });
}
void ActorHPBarArena::UpdateVisual(int killsCount, bool isFirst) {
    txtKills->text = std::to_string(killsCount);
    for (const auto& each : particlesBestKills) each->SetActive(isFirst);
}
