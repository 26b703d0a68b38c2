#pragma once

#include "game/contracts/items.h"
#include "game/data/progress/equipments.h"
#include "game/ui/custom_button.h"
#include "game/ui/drag_and_drop.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/localized_texts.h"
#include "game/ui/scrolls.h"

/// Tile of one item in the inventory.
class UIItemEquipment : public Component {
public:
    using Item = Progress::Equipments::Item;
    CLASS_ENUM(State, Passive, Active, InMerge, InMergeActive)

    Event<UIItemEquipment&> onClick;

    void ReInit(const Item& item);
    /// Updates the tile's badges, and the sign that the item is on a car.
    void UpdateVisual();
    void DoState(State state);
    State CurrentState() const { return _state; }
    const Item& EquipmentData() const { return _item; }

    FIELDS_OF(Component)

protected:
    void OnCreated() override;

private:
    Item _item;
    State _state = State::Passive;
};

/// The player's items of one kind, highest tier first. While merging, items that can be merged precede all others. Only displays them
/// and reports presses; listeners decide what to do.
class UIEquipmentsInventory : public AnimPanel {
public:
    using FilterType = EquipmentType;
    using Item = Progress::Equipments::Item;
    using Items = Progress::Equipments::Items;

    Event<UIItemEquipment&> onClickItem;
    Event<const Item&> onDropItem; ///< an item was dragged back into the inventory
    /// Raised after a switch to another kind; passes the old kind and the new one. The new tiles are already shown, with their NEW
    /// flags.
    Event<FilterType, FilterType> onChangedFilter;

    /// No kind is selected at first.
    void Show() override;
    /// Shows items of that kind, even if it's already selected.
    void ChangeFilter(FilterType filter);
    FilterType CurrentSelectedFilterType() const { return _filter; }
    CustomButton& GetButtonBy(FilterType filter) { return *_buttonsFilters[filter]; }
    /// Shows only items identical to this one, and hides the filters. Null shows the whole kind again.
    void ShowEqualTo(const Item& item);
    void Refresh();

    void UpdateVisualAllItems();
    void DoStateAllElems(UIItemEquipment::State state);
    /// The visible tiles, in display order.
    std::vector<UIItemEquipment*> Elements() const;
    /// Returns null if that item isn't shown.
    UIItemEquipment* GetUIItemEquipment(int progressElemId) const;
    void ScrollTo(const UIItemEquipment& tile);

    FIELDS_OF(AnimPanel, _buttonsFilters, _equipmentsItems, _txtEquipmentCaption, _scrollSystem, _panelNoEquipment)

protected:
    void OnCreated() override;

private:
    Items ItemsToShow() const;
    UIItemEquipment& CreateTile();

    InspectorDictionary<FilterType, Ref<CustomButton>> _buttonsFilters;
    IerarchyItems<UIItemEquipment> _equipmentsItems; ///< reused; surplus tiles are inactive
    Ref<Label> _txtEquipmentCaption;
    Ref<ScrollSystem> _scrollSystem;
    Ref<AbstractPanel> _panelNoEquipment;
    FilterType _filter = FilterType::None;
    Item _equalTo;
};
