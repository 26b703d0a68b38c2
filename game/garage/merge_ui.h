#pragma once

#include "engine/ui/effects.h"
#include "game/contracts/game_states.h"
#include "game/garage/garage_screen.h"
#include "game/garage/merge_system.h"
#include "game/ui/custom_button.h"
#include "game/ui/localized_texts.h"
#include "game/ui/price_views.h"
#include "game/ui/stat_views.h"

/// A slot for an item to merge, or for the result.
class MergeSlot : public Component {
public:
    CLASS_ENUM(State, Empty, WaitForAdd, Filled, ActiveToMerge)

    Event<> onClick;
    Event<const Progress::Equipments::Item&> onDrop;
    void Insert(const Progress::Equipments::Item& item);
    void Insert(const EquipmentModel& model);
    void DoState(State state);
    void ChangeColorByTier(int tier);

    FIELDS_OF(Component, _item, _sparks)

protected:
    void OnCreated() override;

private:
    Ref<ItemTile> _item;
    Ref<CanvasParticles> _sparks;     ///< around the item
    Progress::Equipments::Item _held; ///< item in this slot, which can be dragged out
};

/// The item's stats now and one tier higher, the price of merging, and the button.
class MergeEquipmentInfo : public AnimPanel {
public:
    Event<> onClickMergeActive, onClickMergeDeActive;

    void ReInit(const MergeSystem& merge);

    FIELDS_OF(AnimPanel, _txtCaption, _tierNow, _tierNext, _uiEquipmentsStatsVizualizer, _mergePrices, _mergeButtons)

protected:
    void OnCreated() override;

private:
    Ref<Text> _txtCaption;
    Ref<Teeth> _tierNow, _tierNext;
    Ref<UIEquipmentsStatsVizualizer> _uiEquipmentsStatsVizualizer;
    Ref<UIPrices> _mergePrices;
    Ref<ItemButton> _mergeButtons;
};

/// Warns that an item has the top tier and can't be merged.
class PanelAttentionMaxEquipmentTier : public AnimPanel {
public:
    void InsertElem(const EquipmentModel& model) { _equipmentElem->Insert(model); }
    FIELDS_OF(AnimPanel, _btnShade, _btnProcede, _equipmentElem)

protected:
    void OnCreated() override;

private:
    Ref<Button> _btnShade, _btnProcede;
    Ref<ItemTile> _equipmentElem;
};

/// The merge slots, and the bars that connect them to the result.
class MergeUI : public GarageScreen {
public:
    Event<size_t> onClickSlot;
    Event<const Progress::Equipments::Item&> onDropOnSlot;
    Event<> onClickTake; ///< the player takes the result: by the button, or by a tap anywhere else

    Game::GameState GameState() const override { return Game::GameState::Merge; }
    void Hide() override;
    void ReInit(const MergeSystem& merge);
    /// Highlights the free slots for the item being dragged.
    void ShowFree(const MergeSystem& merge);
    /// Reminds the player what is still missing.
    void ScaleInfo() { _txtInfo->Get<Animator>()->SetTrigger("Remind"); }

    FIELDS_OF(GarageScreen, _mergeSlots, _slotsConnectors, _resultSlot, _btnTake, _btnOutsideTapZone, _txtInfo)

protected:
    void OnCreated() override;

private:
    /// Lights up one slot after another, each with its connector.
    Routine LightUp();

    std::vector<Ref<MergeSlot>> _mergeSlots;
    std::vector<Ref<Bar>> _slotsConnectors; ///< one for each slot, in the same order
    Ref<MergeSlot> _resultSlot;
    Ref<Button> _btnTake, _btnOutsideTapZone;
    Ref<Label> _txtInfo;
    RoutineHandle _lighting;
};
