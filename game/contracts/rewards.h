#pragma once

#include "engine/core/event.h"
#include "game/contracts/enum_forwards.h"

#include <functional>

struct Reward;

/// Presents all rewards: opened boxes, cards, equipment, resources, cars. They are credited before they are shown, unless the caller
/// takes care of that with `OnTakeRewardFromColled`. Requests are shown one after another, cars last.
class IRewardUnboxing {
public:
    using BoxType = Contracts::GiftBoxesConfig::GiftBox_Type;

    virtual ~IRewardUnboxing() = default;

    /// Opens a box that isn't in a slot: draws and credits its contents, then shows them one by one.
    virtual void ShowUnboxing(BoxType boxType, bool openWithKey) = 0;
    /// Shows a single reward coming out of a box of type `from`. `isGive`: credits the reward as well.
    virtual void ShowReward(BoxType from, const Reward& reward, bool isGive) = 0;
    /// Gives the player a car and shows it. If that happens outside the garage, the garage opens when the player takes the car.
    virtual void GiveAndShowRewardCar(int carID) = 0;

    // Callbacks for the next request. Set them before making it.
    std::function<void()> OnTakeRewardFromColled; ///< called when the next reward is taken, instead of crediting it
    std::function<void()> OnCloseFromColled;      ///< called once, when everything has been shown; may also be set after the request

    virtual Event<>& OnShowUnboxing() = 0;
    virtual Event<>& onHideUnboxing() = 0;
    virtual Event<>& onTakedLastReward() = 0;
};
inline Ref<IRewardUnboxing>& RewardUnboxing() {
    static Ref<IRewardUnboxing> owner;
    return owner;
}
