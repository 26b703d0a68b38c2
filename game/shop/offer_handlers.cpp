#include "game/shop/offer_handlers.h"

#include "engine/scene/frame.h"
#include "engine/scene/routine.h"
#include "game/contracts/background_handlers.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/game_states.h"
#include "game/data/config/cars.h"
#include "game/data/config/game_constants.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/shop.h"
#include "game/foundation/time_left.h"
#include "game/shell/game.h"

#include <stdexcept>

namespace {
constexpr float DELAY_WAIT = 0.1f; // real seconds between two checks

bool HasStars() {
    const int stars = Progress::game().AllStars();
    return stars >= GameConstants::Instance().needStarsToCanShowSpecOffers && stars >= RepeatOffersConfig::Instance().minStarsToStart;
}

/// Whether the shop always has this offer. The endless series skips such offers, since they would never make room for the next one.
bool IsAlwaysOffered(Contracts::Purchaser_v2::Type type) {
    const auto* visual = PremiumShopConfig::Instance().GetSpecialOfferAndVisualDataByType(type);
    return visual && visual->typeVisual == PremiumShopConfig::SpecialOfferAndVisualData::TypeVisual::Always;
}

using Item = RepeatOffersConfig::Data::Item;

void NextComesAfter(const Item& offered, DateTime end) {
    Progress::RepeatOffers& progress = Progress::repeatOffers();
    progress.needWaitDelayToNext = true;
    progress.dateTimeDelayEndToNext = end.AddMinutes(offered.minutesDelayToNext);
}

/// Returns the offer that is in the shop now, after adding the next one if it's due. Empty while the next one has to wait.
std::optional<Item> OfferNext(const std::vector<Item>& items) {
    Progress::RepeatOffers& progress = Progress::repeatOffers();
    const int count = int(items.size());
    if (progress.index < 0 || progress.index >= count) progress.index = 0;
    const Item last = items[size_t((progress.index + count - 1) % count)], next = items[size_t(progress.index)];
    if (progress.needWaitDelayToNext && PremiumShopGoods::IsVisualized(last.type)) return last; // still running from before the game was closed
    if (progress.needWaitDelayToNext && !IsTimeUp(progress.dateTimeDelayEndToNext - GameClock::Now())) return std::nullopt;
    if (std::ranges::find(Game::States(), Game::GameState::Unboxing) != Game::States().end()) return std::nullopt;

    if (IsAlwaysOffered(next.type) || !Progress::PremiumShop::IsCanShowSpecOfferByType(next.type)) {
        ++progress.index;
        progress.needWaitDelayToNext = false;
        return std::nullopt;
    }
    if (!PremiumShopGoods::IsVisualized(next.type) && !Progress::premShop().TryAddProgressSpecOffer(next.type)) return std::nullopt;
    ++progress.index;
    const auto running = Progress::premShop().GetItemVisual_SpecOfferByType(next.type);
    NextComesAfter(next, running ? running->dateTimeTurnOff : GameClock::Now()); // the offer may run out while the game is closed
    return next;
}

Routine OfferInTurn() {
    while (!HasStars()) co_await RealSeconds(DELAY_WAIT);
    while (PremiumShopGoods::IsVisualized(RepeatOffersConfig::Instance().activeAfterHide)) co_await RealSeconds(DELAY_WAIT);
    for (; !RepeatOffersHandler::Data().items.empty(); co_await RealSeconds(DELAY_WAIT)) {
        const auto offered = OfferNext(RepeatOffersHandler::Data().items);
        if (!offered) continue;
        while (PremiumShopGoods::IsVisualized(offered->type)) co_await RealSeconds(DELAY_WAIT);
        NextComesAfter(*offered, GameClock::Now());
    }
}

RoutineHandle theRow;

/// Subscriptions to the upgrades of all cars. Empty while the handler is off.
std::optional<std::vector<Subscription>> theUpgrades;

const bool isConnected = [] {
    BackgroundHandlers().push_back({"SpecOfferEventUpgradeCarHandler", SpecOfferEventUpgradeCarHandler::IsRunned,
                                    SpecOfferEventUpgradeCarHandler::Run, SpecOfferEventUpgradeCarHandler::Stop});
    BackgroundHandlers().push_back({"RepeatOffersHandler", RepeatOffersHandler::IsRunned, RepeatOffersHandler::Run, RepeatOffersHandler::Stop});
    Frame::AddCallback(Frame::Stage::Reset, [] {
        RepeatOffersHandler::Stop();
        SpecOfferEventUpgradeCarHandler::Stop();
    });
    return true;
}();
}

bool RepeatOffersHandler::IsRunned() { return theRow.IsRunning(); }
void RepeatOffersHandler::Stop() { theRow.Stop(); }
void RepeatOffersHandler::Run() {
    if (IsRunned()) throw std::logic_error("RepeatOffersHandler IsRunned == true");
    theRow = Routines::Start(nullptr, OfferInTurn());
}
const RepeatOffersConfig::Data& RepeatOffersHandler::Data() { return Progress::cachedData().repeatOffersConfig; }

bool SpecOfferEventUpgradeCarHandler::IsRunned() { return theUpgrades.has_value(); }
void SpecOfferEventUpgradeCarHandler::Run() {
    if (IsRunned()) throw std::logic_error("SpecOfferEventUpgradeCarHandler IsRunned == true");
    theUpgrades.emplace();
    for (const auto& car : Progress::cars().List) theUpgrades->push_back(car->onUpgraded.AddForever(OnUpgradedCar));
}
void SpecOfferEventUpgradeCarHandler::Stop() {
    if (!IsRunned()) return;
    for (Subscription& each : *theUpgrades) each.End();
    theUpgrades.reset();
}

void SpecOfferEventUpgradeCarHandler::OnUpgradedCar(int carId) {
    using Kind = PremiumShopConfig::SpecOffer::Type;
    const auto car = Progress::cars().ReturnCar(carId);
    const auto* row = CarsData::Instance().GetCarData(carId);
    if (!car || !row || !Progress::cars().IsWasUpgradedAnyCarsByCards()) return;
    for (const auto& each : Progress::cachedData().specOfferEventUpgradeCarConfig.WhereBy(row->type)) {
        if (each.showSpecOfferAtUpgradeLevel != car->ActiveLevel_Upgrade + 1) continue;
        for (const auto& offer : PremiumShopConfig::Instance().SpecialOffers)
            if (offer.specOfferType == Kind::CarPack && offer.cardCarId == carId) {
                Progress::premShop().TryAddProgressSpecOffer(offer.TypeSku);
                break;
            }
    }
}
