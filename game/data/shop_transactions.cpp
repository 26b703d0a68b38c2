#include "game/data/shop_transactions.h"

#include "game/data/progress/game_section.h"
#include "game/data/progress/shop.h"
#include "game/data/purchaser.h"
#include "game/data/rewards.h"

namespace {
/// Pays for the item at `position`, marks it as bought and calls `give`.
template<class Row, class Give>
Transaction::Result Buy(const Progress::PremiumShop::CommonItems& shelf, int position, const std::vector<Row>& rows, Give&& give) {
    if (position < 0 || position >= int(shelf.size()) || shelf[size_t(position)]->Buyed) return Transaction::Result::Refused;
    const int id = shelf[size_t(position)]->ID;
    if (id < 0 || id >= int(rows.size())) return Transaction::Result::Refused;
    const Row& row = rows[size_t(id)];
    if (Progress::game().Currency < row.Price) return Transaction::Result::CantPay;

    const Transaction transaction;
    Progress::game().Currency -= row.Price;
    shelf[size_t(position)]->Buyed = true;
    give(row);
    return Transaction::Result::Done;
}
}

Transaction::Result ShopTransactions::BuyResource(int position) {
    return Buy(Progress::premShop().Resources_CommonItems, position, PremiumShopConfig::Instance().ResourcesCommon,
               [](const auto& row) { Rewards::Give(Rewards::From(row.Type, row.Quantity), Rewards::Source::Bought); });
}

Transaction::Result ShopTransactions::BuyCard(int position) {
    return Buy(Progress::premShop().Cards_CommonItems, position, PremiumShopConfig::Instance().CardsCommon,
               [](const auto& row) { Rewards::Give({.type = Reward::Type::Card_UPG_Car, .count = row.Quantity, .id = row.CarId}); });
}
