#pragma once

#include "engine/core/event.h"
#include "game/contracts/kinds.h"

#include <functional>

/// The one presentation of rewards: boxes that open, cards, equipment, resources, cars. What it shows is credited before it is
/// shown, unless the caller takes that on himself with `OnTakeRewardFromColled`. One request is shown after another, cars last.
class IRewardUnboxing {
public:
    using BoxType = Contracts::GiftBoxesConfig::GiftBox_Type;
    using RewardType = Contracts::AbstractReward::Type;
    using EquipmentType = Contracts::AbstractEquipment::EquipmentType;

    virtual ~IRewardUnboxing() = default;

    /// A box of the player's that lies in no slot: drawn, credited, then shown piece by piece.
    virtual void ShowUnboxing(BoxType boxType, bool openWithKey) = 0;
    /// `giftBoxType` only chooses the box that is seen.
    virtual void GiveAndShowRewardResource(BoxType giftBoxType, RewardType rewardType, int count, int valueId, bool isGive,
                                           EquipmentType equipmentType, int tier) = 0;
    /// The caller credits it.
    virtual void ShowReward(BoxType giftBoxType, RewardType rewardType, int count, int valueId) = 0;
    virtual void ShowEquipmentReward(BoxType giftBoxType, int count, int valueId, int tier, EquipmentType type, bool needAddToProgress) = 0;
    /// Outside the garage, taking it leads there.
    virtual void GiveAndShowRewardCar(int carID) = 0;
    /// Only goes among the player's boxes.
    virtual void GiveAndShowRewardGiftBox(BoxType giftBoxType, int count, bool needShowPresentation) = 0;
    virtual void TakeRewardPress() = 0;

    // Set before the request that they belong to
    int Reward_CardCarID = -1;                    ///< whose cards the next card reward gives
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
