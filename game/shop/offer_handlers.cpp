#include "game/shop/offer_handlers.h"

#include "engine/core/log.h"
#include "engine/scene/frame.h"
#include "engine/scene/loop.h"
#include "game/contracts/background.h"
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
constexpr float DELAY_WAIT = 0.1f; // real seconds

/// The chapters of the row. Each pass goes on from where the last one had to wait.
class OfferRow {
public:
    void Pass() {
        if (_waitsFor == WaitsFor::Stars && !HasStars()) return;
        if (_waitsFor <= WaitsFor::FirstOffer) {
            _waitsFor = WaitsFor::FirstOffer;
            if (PremiumShopGoods::IsVisualized(RepeatOffersConfig::Instance().activeAfterHide)) return;
            _waitsFor = WaitsFor::Turn;
        }
        if (_waitsFor == WaitsFor::Turn && !Offer()) return;
        if (PremiumShopGoods::IsVisualized(_offered.type)) return;
        NextComesAfter(GameClock::Now());
        _waitsFor = WaitsFor::Turn;
    }

private:
    enum class WaitsFor { Stars, FirstOffer, Turn, Leaving };

    static bool HasStars() {
        const int stars = Progress::game().AllStars();
        return stars >= GameConstants::Instance().needStarsToCanShowSpecOffers && stars >= RepeatOffersConfig::Instance().minStarsToStart;
    }

    /// Nobody would ever see such an offer leave.
    static bool StandsThereAlways(Contracts::Purchaser_v2::Type type) {
        const auto* visual = PremiumShopConfig::Instance().GetSpecialOfferAndVisualDataByType(type);
        return visual && visual->typeVisual == PremiumShopConfig::SpecialOfferAndVisualData::TypeVisual::Always;
    }

    /// True when the next one is in the shop.
    bool Offer() {
        const auto& items = RepeatOffersHandler::Data().items;
        if (items.empty()) {
            RepeatOffersHandler::Stop();
            return false;
        }
        Progress::RepeatOffers& place = Progress::repeatOffers();
        const int count = int(items.size());
        if (place.index < 0 || place.index >= count) place.index = 0;
        const auto& last = items[size_t((place.index + count - 1) % count)];
        if (place.needWaitDelayToNext && PremiumShopGoods::IsVisualized(last.type)) { // since before the game was closed
            _offered = last;
            _waitsFor = WaitsFor::Leaving;
            return true;
        }
        if (place.needWaitDelayToNext && !IsTimeUp(place.dateTimeDelayEndToNext - GameClock::Now())) return false;
        if (std::ranges::find(Game::States(), Game::GameState::Unboxing) != Game::States().end()) return false;

        _offered = items[size_t(place.index)];
        if (StandsThereAlways(_offered.type) || !Progress::PremiumShop::IsCanShowSpecOfferByType(_offered.type)) {
            ++place.index;
            place.needWaitDelayToNext = false;
            return false;
        }
        if (!PremiumShopGoods::IsVisualized(_offered.type) && !Progress::premShop().TryAddProgressSpecOffer(_offered.type)) return false;
        ++place.index;
        const auto running = Progress::premShop().GetItemVisual_SpecOfferByType(_offered.type);
        NextComesAfter(running ? running->dateTimeTurnOff : GameClock::Now()); // it may run out while the game is closed
        _waitsFor = WaitsFor::Leaving;
        return true;
    }

    void NextComesAfter(DateTime end) const {
        Progress::RepeatOffers& place = Progress::repeatOffers();
        place.needWaitDelayToNext = true;
        place.dateTimeDelayEndToNext = end.AddMinutes(_offered.minutesDelayToNext);
    }

    WaitsFor _waitsFor = WaitsFor::Stars;
    RepeatOffersConfig::Data::Item _offered;
};

Loop theLoop;

/// The cars that are watched; none while the handler is off.
std::optional<std::vector<Subscription>> theUpgrades;

const bool isConnected = [] {
    BackgroundHandlers().push_back({"SpecOfferEventUpgradeCarHandler", SpecOfferEventUpgradeCarHandler::IsRunned,
                                    SpecOfferEventUpgradeCarHandler::Run, SpecOfferEventUpgradeCarHandler::Stop});
    BackgroundHandlers().push_back({"RepeatOffersHandler", RepeatOffersHandler::IsRunned, RepeatOffersHandler::Run, RepeatOffersHandler::Stop});
    Frame::On(Frame::Stage::Reset, [] {
        RepeatOffersHandler::Stop();
        SpecOfferEventUpgradeCarHandler::Stop();
    });
    return true;
}();
}

bool RepeatOffersHandler::IsRunned() { return theLoop.IsRunning(); }
void RepeatOffersHandler::Stop() { theLoop.Stop(); }
void RepeatOffersHandler::Run() {
    if (IsRunned()) throw std::logic_error("RepeatOffersHandler IsRunned == true");
    theLoop.Start(DELAY_WAIT, [row = OfferRow()]() mutable {
        try {
            row.Pass();
        } catch (const std::exception& error) {
            Log::Error("The row of offers ends: {}", error.what());
            Stop();
        }
    });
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
