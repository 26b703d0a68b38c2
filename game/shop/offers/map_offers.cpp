#include "game/shop/offers/map_offers.h"

#include "engine/core/log.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
#include "game/data/progress/levels.h"
#include "game/data/purchaser.h"
#include "game/foundation/time_left.h"
#include "game/map/map_controller.h"
#include "game/shell/game.h"
#include "game/shop/offers/special_offers_manager.h"

COMPONENT(Map_UI_SpecOffer_Small_Controller)
COMPONENT(Map_UI_UnclockLevelOffer)

using Icon = Map_UI_SpecOffer_Small_Controller;
using Manager = Map_PremiumShop_SpecialOffers_Manager;
using Sku = Purchaser_v2::Type;

void Icon::OnCreated() {
    MapOffers() = this;
    _offer->Init({}, {}, [this](Sku) { ChangeToNextOffer(); });
    const auto follow = [this](Sku) {
        if (IsShowed() || Game::CurrentState() == Game::GameState::Map) TryShow();
    };
    Progress::premShop().onAddedSpecOffer.Add(*this, follow);
    Progress::premShop().onRemoved.Add(*this, follow);
    Purchaser_v2::onBought().Add(*this, follow);
}

std::vector<Sku> Icon::Running() {
    std::vector<Sku> running;
    for (const auto& offer : Progress::premShop().GetProgressSpecOffers())
        if (offer->type != Sku::VIP && offer->IsRunning() && !IsTimeUp(offer->dateTimeTurnOff - GameClock::Now())) running.push_back(offer->type);
    return running;
}

void Icon::TryShow() {
    const auto running = Running();
    if (running.empty()) return Hide();
    if (IsShowed()) {
        if (std::ranges::find(running, _offer->Type()) == running.end()) ChangeToNextOffer();
        return;
    }
    AnimPanel::Show();
    _cycle = Start(Cycle());
}

void Icon::Hide() {
    if (!IsShowed()) return;
    AnimPanel::Hide();
    _cycle.Stop();
}

Routine Icon::Cycle() {
    ChangeToNextOffer();
    for (;;) {
        co_await RealSeconds(timeToNextOffer);
        if (Running().size() > 1) animatorSwap->SetTrigger("trigger_SWAP"); // the offer changes halfway through this animation
    }
}

void Icon::ChangeToNextOffer() {
    const auto running = Running();
    if (running.empty()) return Hide();
    int& index = Progress::premShop().specOffer_smallIcon_lastIndex;
    if (++index < 0 || index >= int(running.size())) index = 0;
    _offer->ReInit(running[size_t(index)]);
}

void Icon::OnPressBtn() { Manager::ShowNewSpecOffer(_offer->Type()); }

bool Icon::TryShowNewSpecOffers() { return Manager::TryShowNewSpecOffers(); }
bool Icon::TryShowAgainSpecOffers() { return Manager::TryShowAgainSpecOffers(); }
bool Icon::TryShowSpecOffersBeforeRemove() { return Manager::TryShowSpecOffersBeforeRemove(); }

void Map_UI_UnclockLevelOffer::OnCreated() {
    RoadOffer() = this;
    _offer->Init(
        [](Sku type) {
            Purchaser_v2::EnrollmentItemToProgress(type);
            Log::Info("SpecialOffer UnlockLevel buy {}", EnumName(type));
        },
        {}, {});
}

void Map_UI_UnclockLevelOffer::ReInit(int lockedBlockId) {
    _lockedBlockId = lockedBlockId;
    if (const auto* offer = PremiumShopConfig::Instance().GetSpecialOfferByUnlockedBlockerId(lockedBlockId)) _offer->ReInit(offer->TypeSku);
}

bool Map_UI_UnclockLevelOffer::IsUnlocked() const {
    const auto block = Progress::levels().GetLockedBlockByID(_lockedBlockId);
    return !block || block->IsUnlocked;
}
