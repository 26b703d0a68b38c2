#include "game/garage/equipment_info.h"

#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/data/config/equipment.h"
#include "game/data/config/tiers.h"
#include "game/data/garage_transactions.h"
#include "game/foundation/localization.h"

COMPONENT(EquipmentInfoUI)

void EquipmentInfoUI::OnCreated() {
    const auto tells = [this](const Ref<Button>& button, Event<const Item&>& event) {
        button->onClick.Add(*this, [this, &event] { event(Item(_item)); });
    };
    tells(_btnEquip, onClickEquip);
    tells(_btnUnEquip, onClickUnEquip);
    tells(_btnGoToTestRoom, onClickGoToTestRoom);
}

void EquipmentInfoUI::ReInit(const Item& item, int carId) {
    const auto& row = *item->Config();
    _item = item;
    _carId = carId;
    const EquipmentModel model(*item);
    _tile->Insert(model);
    _txtCaption->SetText(Localizator::ByKey(row.Name));
    _txtDescription->SetText(Localizator::ByKey(row.Description));
    _tier->count = model.VisualizeTier;
    _tier->color = TiersConfig::Instance().GetTierByLevel(model.VisualizeTier).colorGlow;
    _uiEquipmentsStatsVizualizer->ReInit({item->type, item->configElemID, item->tier, item->tier});

    const auto car = Progress::cars().GetCarInfo(carId);
    const bool isEquipped = car->IsEquipped(*item);
    using enum GarageTransactions::Placement::Kind;
    const auto placement = GarageTransactions::FindPlacement(*car, *item).kind;
    _txtBtnEquip->SetText(placement == Swap || placement == Choose ? "<icon=exchange> " + Localizator::ByKey("SWAP")
                                                                   : "<icon=check> " + Localizator::ByKey("EQUIP"));
    _btnEquip->Get<Box>()->style = placement == None ? "cannot" : "act";
    _btnEquip->Object().SetActive(!isEquipped);
    _btnUnEquip->Object().SetActive(isEquipped);
}

void EquipmentInfoUI::Refresh() { ReInit(Item(_item), _carId); }
