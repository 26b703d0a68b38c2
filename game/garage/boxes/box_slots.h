#pragma once

#include "engine/ui/effects.h"
#include "game/contracts/game_states.h"
#include "game/garage/boxes/waiting_boxes.h"
#include "game/garage/garage_screen.h"

/// A slot in which a box unlocks. Shows the view for its current state.
class ItemSlotUI : public Component {
public:
    using State = Progress::SlotBoxUnlocking::State;

    Event<State> onClick;

    void Init(std::shared_ptr<Progress::SlotBoxUnlocking> slot);
    void ReInit();
    int Id() const { return _slot->progressId; }
    const std::shared_ptr<Progress::SlotBoxUnlocking>& Slot() const { return _slot; }
    /// Call when a box starts to fly to this slot.
    void AwaitBox() { Get<Animator>()->SetTrigger("is_AWAITING"); }
    /// Where a box lands in the slot; the tutorial's arrow points there, too.
    Widget& ArrowPlaceHolder() const { return *_arrowPlaceHolder; }

    FIELDS_OF(Component, _views, _imgBox, _arrowPlaceHolder, _imgPrice, _txtPrice, _txtStars, _txtTimeLeft, _imgFillAmount, _undexBoxParticleSystem,
              _free)

protected:
    void OnFrame() override;

private:
    void ShowPrice();

    InspectorDictionary<State, Ref<SceneObject>> _views;
    Ref<Image> _imgBox;
    Ref<Widget> _arrowPlaceHolder;
    Ref<Image> _imgPrice;
    Ref<Text> _txtPrice, _txtStars, _txtTimeLeft;
    Ref<Bar> _imgFillAmount;
    Ref<CanvasParticles> _undexBoxParticleSystem;
    Ref<SceneObject> _free; // tells VIP players that they needn't wait
    std::shared_ptr<Progress::SlotBoxUnlocking> _slot;
};

/// All slots for boxes, and the boxes that wait for one.
class SlotsBoxUnlockingManagerUI : public GarageScreen {
public:
    std::optional<TopBarParts> BarParts() const override {
        TopBarParts parts = Parts;
        parts.stars = true;
        return parts;
    }
    Event<ItemSlotUI&> onClickBuySlot, onClickPickBox, onClickUnlockingState, onClickOpenBox;

    Game::GameState GameState() const override { return Game::GameState::SlotsBoxUnlocking; }
    void GenerateSlots();
    void ReInit();
    const std::vector<Ref<ItemSlotUI>>& Slots() const { return _slotsItems.InstantietedItemsInPlaceHolder(); }
    ::BoxesItemsCount& BoxesItemsCount() const { return *_boxesItemsCount; }

    FIELDS_OF(GarageScreen, _slotsItems, _boxesItemsCount)

private:
    IerarchyItems<ItemSlotUI> _slotsItems;
    Ref<::BoxesItemsCount> _boxesItemsCount;
};
