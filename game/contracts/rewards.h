#pragma once

#include "engine/core/event.h"
#include "game/contracts/kinds.h"

#include <functional>

struct Reward;

/// The one presentation of rewards: boxes that open, cards, equipment, resources, cars. What it shows is credited before it is
/// shown, unless the caller takes that on himself with `OnTakeRewardFromColled`. One request is shown after another, cars last.
class IRewardUnboxing {
public:
    using BoxType = Contracts::GiftBoxesConfig::GiftBox_Type;

    virtual ~IRewardUnboxing() = default;

    /// A box of the player's that lies in no slot: drawn, credited, then shown piece by piece.
    virtual void ShowUnboxing(BoxType boxType, bool openWithKey) = 0;
    /// A single one, out of a box of that kind, which is only seen. `isGive`: it isn't credited yet.
    virtual void ShowReward(BoxType from, const Reward& reward, bool isGive) = 0;
    /// Outside the garage, taking it leads there.
    virtual void GiveAndShowRewardCar(int carID) = 0;

    // Set before the request that they belong to
    std::function<void()> OnTakeRewardFromColled; ///< runs in place of the credit when the next reward is taken
    std::function<void()> OnCloseFromColled;      ///< may also be set after the call; runs once when everything was shown

    virtual Event<>& OnShowUnboxing() = 0;
    virtual Event<>& onHideUnboxing() = 0;
    virtual Event<>& onTakedLastReward() = 0;
};
inline Ref<IRewardUnboxing>& RewardUnboxing() {
    static Ref<IRewardUnboxing> owner;
    return owner;
}
