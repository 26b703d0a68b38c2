#include "game/data/library_trades.h"

#include "game/data/progress/library.h"

Reward LibraryTrades::RewardOf(Kind kind, int id) {
    const auto& row = ConfigLibrary::Instance().GetItemFromTypeAndId(kind, id);
    return {.type = row.typeReward, .count = row.countReward};
}

Trade::Result LibraryTrades::TakeReward(Kind kind, int id) {
    const auto& row = ConfigLibrary::Instance().GetItemFromTypeAndId(kind, id);
    const auto entry = Progress::libraryProgressManager().GetItemFromTypeAndId(kind, id);
    if (!entry || !entry->isUnlockedAndNotGetReward(row.countForOpen)) return Trade::Result::Refused;

    const Trade trade;
    entry->isRewardTaked = true;
    Rewards::Give(RewardOf(kind, id));
    return Trade::Result::Done;
}
