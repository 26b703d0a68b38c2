#include "game/data/box_transactions.h"

#include "engine/core/log.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/game_section.h"

using Slot = Progress::SlotBoxUnlocking;
using Result = Transaction::Result;

namespace {
std::shared_ptr<Slot> FindSlot(int slotId, Slot::State state) {
    auto slot = Progress::slotsBoxUnlockingManager().FindById(slotId);
    return slot && slot->CurrentState() == state ? slot : nullptr;
}

std::vector<Reward> Draw(const GiftBoxesConfig::GiftBox& box) {
    auto rows = box.Rewards;
    if (!Rewards::IsAnyCardOfUse()) std::erase_if(rows, [](const auto& row) { return row.type == Reward::Type::Card_UPG_Car; });
    std::vector<Reward> drawn;
    for (const auto& row : box.GetRandomRewardsByPercents(rows, box.MinCountReward, box.MaxCountReward, GiftBoxesConfig::OnRewardDrawn)) {
        const int id = row->type == Reward::Type::Card_UPG_Car ? Rewards::DrawCarForCards() : row->ValueID;
        drawn.push_back({.type = row->type, .count = row->RewardCountWithKoef(), .id = id});
    }
    for (const auto& row : box.GetRandomRewardsEquipmentsByPercents(box.equipmentsRewards, box.equipmentsRarity))
        drawn.push_back({.type = Reward::Type::Equipment, .id = row->ValueID, .equipment = row->equipmentType, .tier = row->tier});
    std::shared_ptr<GiftBoxesConfig::GiftBox::Reward> car;
    if (box.dropCarReward && box.TryGetCarReward(car)) drawn.push_back({.type = Reward::Type::Car, .id = car->ValueID});
    return drawn;
}

void TellVideo(BoxTransactions::BoxType type) {
    using Type = BoxTransactions::BoxType;
    const char* chest = type == Type::Golden   ? "gold"
                        : type == Type::Silver ? "silver"
                        : type == Type::Basic  ? "green"
                        : type == Type::Bronze ? "bronze"
                                               : nullptr;
    if (chest) ServiceHooks::Get().onStatistics(Format("ad_watch_skip_{}_chest", chest), "", "");
}
}

Result BoxTransactions::BuySlot(int slotId) {
    const auto slot = FindSlot(slotId, Slot::State::LockedSlot);
    const auto* row = SlotsForUnlockingBoxesConfig::Instance().FindById(slotId);
    if (!slot || !row || row->isComingSoon || !row->price.Current.Is<ResourcesType>()) return Result::Refused;
    auto& game = Progress::game();
    const int price = row->price.value;
    const auto resource = row->price.Current.As<ResourcesType>();
    if (game.GetResourceByType(resource) < price) return Result::CantPay;

    const Transaction transaction;
    game.IncreaseResourceByType(resource, -price);
    slot->UnlockSlot();
    return Result::Done;
}

Result BoxTransactions::UnlockByKey(int slotId) {
    const auto slot = FindSlot(slotId, Slot::State::UnlockingBox);
    const Keys key = slot ? slot->KeyTypeForUnlockBox() : Keys::None;
    if (key == Keys::None) return Result::Refused;
    auto& game = Progress::game();
    const int count = game.GetKeysCountByType(key);
    if (count < 1) return Result::CantPay;

    const Transaction transaction;
    game.SetKeysCountByType(key, count - 1);
    slot->UnlockBox(true);
    return Result::Done;
}

Result BoxTransactions::SpeedUpByVideo(int slotId, int boxId) {
    const auto slot = FindSlot(slotId, Slot::State::UnlockingBox);
    if (!slot || slot->containsBoxId != boxId) return Result::Refused;

    const Transaction transaction;
    slot->substractSecondToUnlocked += GameConstants::Instance().SubstractTimePickLockGiftBoxForAd;
    slot->CheckUnlocking(true);
    Transaction::AfterCommit([type = slot->ContainsBoxType()] { TellVideo(type); });
    return Result::Done;
}

Result BoxTransactions::UnlockByVIP(int slotId) {
    const auto slot = FindSlot(slotId, Slot::State::UnlockingBox);
    if (!slot) return Result::Refused;
    if (!Progress::game().VIP_Active) {
        Log::Error("VIP is not active");
        return Result::CantPay;
    }
    slot->UnlockBox(false);
    return Result::Done;
}

std::vector<Reward> BoxTransactions::OpenBox(int slotId) {
    const auto slot = FindSlot(slotId, Slot::State::UnlockedBox);
    const auto type = slot ? slot->ContainsBoxType() : BoxType::none;
    if (type == BoxType::none) return {};

    const Transaction transaction;
    auto rewards = OpenBox(type);
    if (rewards.empty()) return {}; // the player keeps the box
    const int boxId = slot->containsBoxId;
    slot->ExtractBox();
    Progress::identifiedGiftBoxesManager().RemoveById(boxId);
    return rewards;
}

std::vector<Reward> BoxTransactions::OpenBox(BoxType type) {
    const auto* box = GiftBoxesConfig::Instance().GetGiftBoxByType(type);
    auto rewards = box ? Draw(*box) : std::vector<Reward>();
    if (rewards.empty()) {
        Log::Error("Nothing lies in a box of the kind {}", EnumName(type));
        return {};
    }

    const Transaction transaction;
    for (const Reward& reward : rewards) Rewards::Give(reward);
    auto& game = Progress::game();
    ++game.CountUnboxedGiftBoxes;
    if (type == BoxType::Golden) ++game.countOpened_GoldenBoxes;
    Transaction::AfterCommit([] {
        ServiceHooks::Get().onWeeklyAction(Contracts::WeeklyMissions_Manager::Type::BoxesOpen, 1);
        ServiceHooks::Get().onBoxOpened();
    });
    return rewards;
}
