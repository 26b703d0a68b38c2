#pragma once

#include "game/data/progress/cars.h"
#include "game/ui/equipment_views.h"
#include "game/ui/panel.h"
#include "game/ui/stat_views.h"

/// Information about one item, with buttons to equip, remove and try it out.
class EquipmentInfoUI : public AnimPanel {
public:
    using Item = Progress::Equipments::Item;

    Event<const Item&> onClickEquip, onClickUnEquip, onClickGoToTestRoom;

    void ReInit(const Item& item, int carId);
    /// Updates the panel after its item has changed.
    void Refresh();
    bool IsShowedEquipmentInfoBy(const Item& item) const { return IsShowed() && _item == item; }
    const Item& EquipmentDataInfoShowed() const { return _item; }

    FIELDS_OF(AnimPanel, _tile, _txtCaption, _tier, _txtDescription, _uiEquipmentsStatsVizualizer, _btnGoToTestRoom, _btnEquip, _txtBtnEquip,
              _btnUnEquip)

protected:
    void OnCreated() override;

private:
    Ref<ItemTile> _tile;
    Ref<Text> _txtCaption, _txtDescription, _txtBtnEquip;
    Ref<Teeth> _tier;
    Ref<UIEquipmentsStatsVizualizer> _uiEquipmentsStatsVizualizer;
    Ref<Button> _btnGoToTestRoom, _btnEquip, _btnUnEquip;

    Item _item;
    int _carId = -1;
};
