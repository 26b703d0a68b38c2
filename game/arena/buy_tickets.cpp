#include "game/arena/buy_tickets.h"

#include "engine/ui/text_widget.h"
#include "game/arena/arena_lobby_controller.h"
#include "game/contracts/purchases.h"
#include "game/data/config/game_constants.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/transaction.h"
#include "game/data/purchaser.h"
#include "game/foundation/time_left.h"
#include "game/services/analytics_manager.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"

COMPONENT(Pane_BuyTickets)

namespace {
constexpr auto Gift = Purchaser_v2::Type::Tickets;

void ShowInLobby() {
    if (auto* lobby = ArenaLobbyController::Instance()) lobby->UI().ArenaLobbyFunctional().UpdateVisual();
}
}

void Pane_BuyTickets::OnCreated() {
    _btnClose->onClick.Add(*this, [this] { Hide(); });
    _btnGet->onClick.Add(*this, [this] { Get(); });
    _btnVip->onClick.Add(*this, [this] { VideoWatched(IsShowed()); }); // a second press does nothing, as the first one hides this panel
    _btnVideo->onClick.Add(*this, [this] {
        LabCaveWrapper::Instance().ShowVideo("ticket video", [self = Ref<Pane_BuyTickets>(this)](bool success) {
            if (self) self->VideoWatched(success);
        });
    });
}

void Pane_BuyTickets::Show() {
    AnimPanel::Show();
    Init();
}

bool Pane_BuyTickets::IsLocked() { return Progress::arena().tickets.countVideoWatched >= GameConstants::Instance().countVideoUseFromTicket; }

void Pane_BuyTickets::Init() {
    PremiumShopGoods::TryReloadItems();
    const bool isVip = Progress::game().VIP_Active;
    _pnlGift->SetActive(!PremiumShopGoods::IsTaken(Gift));
    _btnVip->Object().SetActive(isVip && !IsLocked());
    _btnVideo->Object().SetActive(!isVip && !IsLocked());
    _animPurchased->SetBool(GameConstants::AnimatorParam_Is_PURCHASED, IsLocked());
    _txtGift->SetText("×" + std::to_string(Goods::RewardsOf(Gift).at(0).count));
    _txtQuantity->SetText("×" + std::to_string(GameConstants::Instance().countTicketsAddFromVideo));
}

void Pane_BuyTickets::OnFrame() {
    if (!IsShowed()) return;
    if (Game::IsNeedReloadPremShop()) Init();
    if (!IsLocked()) return;
    const DateTime film = Progress::arena().tickets.dateTimeToNextVideo;
    const DateTime gift = Progress::premShop().StartTime.AddHours(PremiumShopConfig::Instance().HoursToResetCommons);
    _txtTimer->SetText(GetStrTimeLeft((PremiumShopGoods::IsTaken(Gift) ? std::min(film, gift) : film) - Game::timeNow()));
    if (film > Game::timeNow()) return;
    Progress::arena().tickets.countVideoWatched = 0;
    Init();
}

void Pane_BuyTickets::Get() {
    if (!IsShowed() || PremiumShopGoods::IsTaken(Gift)) return;
    Purchaser_v2::EnrollmentItemToProgress(Gift);
    ShowInLobby();
    Hide();
}

void Pane_BuyTickets::VideoWatched(bool success) {
    if (!success) return;
    AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::video, AnalyticsManager::EventAction::ads_watched, "arena_ticket");
    AnalyticsManager::LogEventFA("ad_watch_arena_ticket");
    const auto& constants = GameConstants::Instance();
    const Transaction transaction;
    auto& tickets = Progress::arena().tickets;
    ++tickets.countVideoWatched;
    tickets.count += constants.countTicketsAddFromVideo;
    ShowInLobby();
    if (IsLocked()) {
        if (tickets.dateTimeToNextVideo == DateTime()) tickets.dateTimeToNextVideo = Game::timeNow();
        tickets.dateTimeToNextVideo = tickets.dateTimeToNextVideo.AddMinutes(constants.minutesToNextTicketVideo);
    }
    Hide();
}
