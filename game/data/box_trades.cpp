#include "game/data/box_trades.h"

#include "engine/core/log.h"
#include "game/contracts/missions.h"
#include "game/contracts/outside.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/game_section.h"

using Slot = Progress::SlotBoxUnlocking;
using Result = Trade::Result;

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

void TellVideo(BoxTrades::BoxType type) {
    using Type = BoxTrades::BoxType;
    const char* chest = type == Type::Golden   ? "gold"
                        : type == Type::Silver ? "silver"
                        : type == Type::Basic  ? "green"
                        : type == Type::Bronze ? "bronze"
                                               : nullptr;
    if (chest) Outside::Get().onStatistics(Format("ad_watch_skip_{}_chest", chest), "", "");
}
}

Result BoxTrades::BuySlot(int slotId) {
    const auto slot = FindSlot(slotId, Slot::State::LockedSlot);
    const auto* row = SlotsForUnlockingBoxesConfig::Instance().FindById(slotId);
    if (!slot || !row || row->isComingSoon || !row->price.Current.Is<ResourcesType>()) return Result::Refused;
    auto& game = Progress::game();
    const int price = row->price.value;
    const auto resource = row->price.Current.As<ResourcesType>();
    if (game.GetResourceByType(resource) < price) return Result::CantPay;

    const Trade trade;
    game.IncreaseResourceByType(resource, -price);
    slot->UnlockSlot();
    return Result::Done;
}

Result BoxTrades::UnlockByKey(int slotId) {
    const auto slot = FindSlot(slotId, Slot::State::UnlockingBox);
    const Keys key = slot ? slot->KeyTypeForUnlockBox() : Keys::None;
    if (key == Keys::None) return Result::Refused;
    auto& game = Progress::game();
    const int count = game.GetKeysCountByType(key);
    if (count < 1) return Result::CantPay;

    const Trade trade;
    game.SetKeysCountByType(key, count - 1);
    slot->UnlockBox(true);
    return Result::Done;
}

Result BoxTrades::SpeedUpByVideo(int slotId, int boxId) {
    const auto slot = FindSlot(slotId, Slot::State::UnlockingBox);
    if (!slot || slot->containsBoxId != boxId) return Result::Refused;

    const Trade trade;
    slot->substractSecondToUnlocked += GameConstants::Instance().SubstractTimePickLockGiftBoxForAd;
    slot->CheckUnlocking(true);
    Trade::Tell([type = slot->ContainsBoxType()] { TellVideo(type); });
    return Result::Done;
}

Result BoxTrades::UnlockByVIP(int slotId) {
    const auto slot = FindSlot(slotId, Slot::State::UnlockingBox);
    if (!slot) return Result::Refused;
    if (!Progress::game().VIP_Active) {
        Log::Error("VIP is not active");
        return Result::CantPay;
    }
    slot->UnlockBox(false);
    return Result::Done;
}

std::vector<Reward> BoxTrades::OpenBox(int slotId) {
    const auto slot = FindSlot(slotId, Slot::State::UnlockedBox);
    const auto type = slot ? slot->ContainsBoxType() : BoxType::none;
    if (type == BoxType::none) return {};

    const Trade trade;
    auto rewards = OpenBox(type);
    if (rewards.empty()) return {}; // the player keeps the box
    const int boxId = slot->containsBoxId;
    slot->ExtractBox();
    Progress::identifiedGiftBoxesManager().RemoveById(boxId);
    return rewards;
}

std::vector<Reward> BoxTrades::OpenBox(BoxType type) {
    const auto* box = GiftBoxesConfig::Instance().GetGiftBoxByType(type);
    auto rewards = box ? Draw(*box) : std::vector<Reward>();
    if (rewards.empty()) {
        Log::Error("Nothing lies in a box of the kind {}", EnumName(type));
        return {};
    }

    const Trade trade;
    for (const Reward& reward : rewards) Rewards::Give(reward);
    auto& game = Progress::game();
    ++game.CountUnboxedGiftBoxes;
    if (type == BoxType::Golden) ++game.countOpened_GoldenBoxes;
    Trade::Tell([] {
        Outside::Get().onWeeklyAction(Contracts::WeeklyMissions_Manager::Type::BoxesOpen, 1);
        Outside::Get().onBoxOpened();
    });
    return rewards;
}
