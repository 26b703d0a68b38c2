#include "game/data/library_transactions.h"

#include "game/data/progress/library.h"

Reward LibraryTransactions::RewardOf(Kind kind, int id) {
    const auto& row = ConfigLibrary::Instance().GetItemFromTypeAndId(kind, id);
    return {.type = row.typeReward, .count = row.countReward};
}

Transaction::Result LibraryTransactions::TakeReward(Kind kind, int id) {
    const auto& row = ConfigLibrary::Instance().GetItemFromTypeAndId(kind, id);
    const auto entry = Progress::libraryProgressManager().GetItemFromTypeAndId(kind, id);
    if (!entry || !entry->isUnlockedAndNotGetReward(row.countForOpen)) return Transaction::Result::Refused;

    const Transaction transaction;
    entry->isRewardTaked = true;
    Rewards::Give(RewardOf(kind, id), Rewards::Source::Bonus);
    return Transaction::Result::Done;
}
