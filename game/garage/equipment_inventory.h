#pragma once

#include "game/contracts/items.h"
#include "game/data/progress/equipments.h"
#include "game/ui/custom_button.h"
#include "game/ui/drag_and_drop.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/localized_texts.h"
#include "game/ui/scrolls.h"

/// One item of the inventory.
class UIItemEquipment : public Component {
public:
    using Item = Progress::Equipments::Item;
    CLASS_ENUM(State, Passive, Active, InMerge, InMergeActive)

    Event<UIItemEquipment&> onClick;

    void ReInit(const Item& item);
    /// Whether some car carries it, and its badges.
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

/// What the player has of one kind, the best first. It draws and tells of presses; what they do is decided elsewhere.
class UIEquipmentsInventory : public AnimPanel {
public:
    using FilterType = EquipmentType;
    using Item = Progress::Equipments::Item;
    using Items = Progress::Equipments::Items;

    Event<UIItemEquipment&> onClickItem;
    Event<const Item&> onDropItem; ///< it was pulled back here
    /// From one kind to another. The tiles are there already and still say what is new.
    Event<FilterType, FilterType> onChangedFilter;

    /// Without a kind at first.
    void Show() override;
    /// Shows that kind, also when it is the current one.
    void ChangeFilter(FilterType filter);
    FilterType CurrentSelectedFilterType() const { return _filter; }
    CustomButton& GetButtonBy(FilterType filter) { return *_buttonsFilters[filter]; }
    /// Only what equals this item, without the filters; null: the whole kind again.
    void ShowEqualTo(const Item& item);
    void Refresh();

    void UpdateVisualAllItems();
    void DoStateAllElems(UIItemEquipment::State state);
    /// The tiles, as they lie there.
    std::vector<UIItemEquipment*> Elements() const;
    /// Null when it isn't shown.
    UIItemEquipment* GetUIItemEquipment(int progressElemId) const;
    void ScrollTo(const UIItemEquipment& tile);

    FIELDS_OF(AnimPanel, _buttonsFilters, _equipmentsItems, _txtEquipmentCaption, _scrollSystem, _panelNoEquipment)

protected:
    void OnCreated() override;

private:
    Items ItemsToShow() const;
    UIItemEquipment& CreateTile();

    InspectorDictionary<FilterType, Ref<CustomButton>> _buttonsFilters;
    IerarchyItems<UIItemEquipment> _equipmentsItems; ///< used again; those that are left over are switched off
    Ref<Label> _txtEquipmentCaption;
    Ref<ScrollSystem> _scrollSystem;
    Ref<AbstractPanel> _panelNoEquipment;
    FilterType _filter = FilterType::None;
    Item _equalTo;
};
