#pragma once

#include "game/contracts/game_states.h"
#include "game/garage/boxes/waiting_boxes.h"

/// Asks the player which box to put into a slot.
class SlotsForBoxesPickBoxModal : public AbstractModal {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::PickingBoxModal; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.shop = true}; }
    void Show() override;
    ::BoxesItemsCount& BoxesItemsCount() const { return *_boxesItemsCount; }
    Transform& ArrowPlaceHolder() const { return *_arrowPlaceHolder; }

    FIELDS_OF(AbstractModal, _boxesItemsCount, _arrowPlaceHolder)

private:
    Ref<::BoxesItemsCount> _boxesItemsCount;
    Ref<Transform> _arrowPlaceHolder;
};

/// Offers to open a box early. Closes as soon as the box is open, whatever opened it.
class SlotsForBoxesUnlockingBoxModal : public AbstractModal {
public:
    using Slot = Progress::SlotBoxUnlocking;

    Event<> onFailUnlockByKey; ///< the player has no such key

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::UnlockingBoxModal; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts{.shop = true}; }
    void ReInit(std::shared_ptr<Slot> slot);

    FIELDS_OF(AbstractModal, _keysUI, _txtName, _imageIcoBox, _txtTimeLeft, _imgFillAmount, _imgKeyForUnlock, _btnUnlockByKey, _btnSpeedUpByAds,
              _btnUnlockByVIP)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    void OnClickUnlockByKey();
    void OnClickSpeedUpByAd();

    Ref<KeysUI> _keysUI;
    Ref<Text> _txtName, _txtTimeLeft;
    Ref<Image> _imageIcoBox, _imgKeyForUnlock;
    Ref<Bar> _imgFillAmount;
    Ref<Button> _btnUnlockByKey, _btnSpeedUpByAds, _btnUnlockByVIP;
    std::shared_ptr<Slot> _slot;
    Subscription _unlocked;
};
