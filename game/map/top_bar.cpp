#include "game/map/top_bar.h"

#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/garage.h"
#include "game/contracts/purchases.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/reconcile.h"
#include "game/data/progress/shop.h"
#include "game/foundation/localization.h"
#include "game/map/no_internet_modal.h"
#include "game/services/analytics_manager.h"
#include "game/services/tarvolo_server_panes.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/shell/screens.h"
#include "game/ui/count_animation.h"
#include "game/ui/pictures.h"
#include "game/ui/vip_visuals.h"

COMPONENT(UI_TopPane)

using State = Game::GameState;

namespace {
/// False for new players, who have other things to learn first.
bool HasRoomForMissions() {
    using ModifierProgressForTutorial::IsCompleted, ModifierProgressForTutorial::Pattern;
    return IsCompleted(Pattern::Map_StartLevel_A1) && IsCompleted(Pattern::Garage_Boxes) && IsCompleted(Pattern::Garage_UpgradeCar);
}
}

void UI_TopPane::OnCreated() {
    TopBar() = this;
    _rowOfResources = Resources_Obj->GetTransform().Parent();
    Game::onChangedState().Add(*this, [this](State) { Follow(); });
    BindButtons();
    SceneObject* made = Templates::Make("paneModal_noInternetConnection_v2", GetTransform().Parent());
    if (!made) return;
    _noInternetModal = made->GetInChildren<::NoInternetModal>();
    _noInternetModal->onClickLeave.Add(*this, [this] { _noInternetModal->Hide(); });
}

void UI_TopPane::BindButtons() {
    _btnSetting->onClick().Add(*this, [this] { SettingsPress(); });
    for (CustomButton* button : {_btnExit.Get(), _btnBack.Get()}) button->onClick().Add(*this, [] { Screens::Back(); });
    const auto opens = [this](CustomButton& button, State state) { button.onClick().Add(*this, [state] { PanelOf(state)->Show(); }); };
    opens(*_btnDailyBonus, State::DailyBonus);
    opens(*_btnWeeklyMissions, State::WeeklyMissions);
    _btnPremiumShop->onClick().Add(*this, [this] { ShopPress(); });
    btnVIP->onClick.Add(*this, [] {
        Shop()->Show(IPremiumShop::Sections::special_offers);
        GameFuncs::Instance().DoActionAfterTime(0.2f, [] {
            if (Game::CurrentState() == State::PremiumShop) Shop()->ShowInfoPopup(Contracts::Purchaser_v2::Type::VIP);
        });
    });
}

void UI_TopPane::OnEnabled() {
    Start(WatchShop());
    _values = SavedValues();
    for (size_t i = 0; i < CounterCount; ++i) Write(i, _values[i]);
    CheckVIP();
}

void UI_TopPane::Follow() {
    const Screen* screen = Screens::Top();
    const auto parts = screen ? screen->BarParts() : TopBarParts();
    if (!parts) return; // a dialog on top leaves the bar as it is
    if (*parts == TopBarParts()) return Hide();
    Show();
    ReInitResources(false);
    LayOut(*parts);
}

void UI_TopPane::LayOut(const TopBarParts& parts) {
    using Button = TopBarParts::Button;
    _btnSetting->SwitchTo(parts.button == Button::Settings);
    _btnBack->SwitchTo(parts.button == Button::Back);
    _btnExit->SwitchTo(parts.button == Button::Exit);
    BtnSave->SetActive(parts.button == Button::Settings && Game::currentGameScene == Game::Scenes::Map);
    _panelTopLeft->SwitchTo(parts.leftPanel);
    _panelMissionsAndDaily->SwitchTo(parts.missions && HasRoomForMissions());
    _panelBoxesReminders->SwitchTo(parts.boxes);
    _panelPremShopWithResources->SwitchTo(parts.shop || parts.resources);
    _btnPremiumShop->Object().Parent()->SetActive(parts.shop);
    ShowResourcesBelow(false);
    Resources_Obj->SetActive(parts.resources);
    Stars_Obj->SetActive(parts.stars);
    Keys_Obj->SetActive(parts.keys && !Progress::game().VIP_Active);
    VIP_Text->Object().SetActive(!parts.stars || !parts.resources); // next to stars and resources, the bar has no room for the VIP countdown
}

void UI_TopPane::MoveMissionsToLeftPanel() { _panelMissionsAndDaily->GetTransform().SetParent(&_panelTopLeft->GetTransform(), false); }

void UI_TopPane::ShowResourcesBelow(bool shown) {
    Transform& resources = Resources_Obj->GetTransform();
    Transform& row = shown ? *_rowBelow : *_rowOfResources;
    if (resources.Parent() != &row) {
        resources.SetParent(&row, false);
        resources.SetSiblingIndex(Keys_Obj->GetTransform().Parent() == &row ? Keys_Obj->GetTransform().SiblingIndex() + 1 : 0);
    }
    Resources_Obj->SetActive(shown);
}

// Buttons

void UI_TopPane::ShopPress() {
    if (Game::CurrentState() == State::PremiumShop) {
        Shop()->Hide();
        return Notificators();
    }
    Log::Info("Shop press");
    Shop()->Show(Progress::premShop().FreeResources_Buyed ? IPremiumShop::Sections::special_offers : IPremiumShop::Sections::resourcesByRuby);
    animFreeNotifi->SetBool(AnimatorParams::IsOn, false);
    animNewNotifi->SetBool(AnimatorParams::IsOn, false);
    AnalyticsManager::LogEventFA("shop_click");
    AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::lobby, AnalyticsManager::EventAction::clicks, "prem_shop", -1);
}

void UI_TopPane::SettingsPress() {
    Log::Info("Settings press");
    PanelOf(State::Settings)->Show();
    AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::lobby, AnalyticsManager::EventAction::clicks, "settings", -1);
}

void UI_TopPane::SavePress() {
    Log::Info("Save press");
    if (!_saveCloudFromTarvoloServer) _saveCloudFromTarvoloServer = SaveCloudFromTarvoloServer::LoadPrefab(GetTransform().Parent());
    if (_saveCloudFromTarvoloServer) _saveCloudFromTarvoloServer->Show();
}

void UI_TopPane::ShowNoInternet() {
    _noInternetModal->Show();
    _noInternetModal->Init(true);
}

void UI_TopPane::ShowNewGoodsIn(const std::string& time) {
    NewGoods_Obj->SetActive(!time.empty());
    NewGoods_Text->SetText(Localizator::ByKey("NEW GOODS IN") + "\n" + time);
}

// Counters

UI_TopPane::Values UI_TopPane::SavedValues() {
    const auto& game = Progress::game();
    return {game.Alloy, game.Chems, game.Energycell, game.Electronics, game.Currency, game.GoldenKeys, game.SilverKeys, game.AllStars()};
}

Animator& UI_TopPane::Counter(size_t index) const {
    const std::array counters = {&Alloy_Anim,    &Chems_Anim,      &Energycell_Anim, &Electronics_Anim,
                                 &Currensy_Anim, &KeysGolden_Anim, &KeysSilver_Anim, &Stars_Anim};
    return **counters.at(index);
}

void UI_TopPane::Write(size_t index, int value) { Counter(index).GetInChildren<Text>()->SetText(std::to_string(value)); }

void UI_TopPane::ReInitResources(bool delayAnim) {
    if (Game::CurrentState() == State::Unboxing) return; // the counters run once the bar is visible again
    const Values now = SavedValues();
    for (size_t i = 0; i < CounterCount; ++i) {
        if (now[i] == _values[i]) continue;
        _recounts[i].Stop(); // an older, delayed animation could end last and leave an outdated number
        if (IsRunning()) _recounts[i] = Start(Recount(i, _values[i], now[i], delayAnim));
        _values[i] = now[i];
    }
}

Routine UI_TopPane::Recount(size_t index, int from, int to, bool delayed) {
    static constexpr uint32_t Grows = NameId("is_RECALCULATE"), Shrinks = NameId("is_DECREASE");
    if (delayed) co_await Seconds(TimeDelayOnAnimation);
    Animator& counter = Counter(index);
    counter.SetBool(Shrinks, to < from);
    counter.SetBool(Grows, to >= from);
    CountAnimation animation(from, to);
    for (int shown; IsShowed() && counter.IsRunning() && animation.Next(shown); co_await NextFrame()) Write(index, shown);
    Write(index, to); // jumps to the end while hidden, so that no counting is heard
    counter.SetBool(Shrinks, false);
    counter.SetBool(Grows, false);
}

Routine UI_TopPane::WatchShop() {
    for (;;) {
        co_await Seconds(1);
        const State state = Game::CurrentState();
        if (state == State::Cinema || state == State::PremiumShop) continue;
        PremiumShopGoods::TryReloadItems();
        Notificators();
    }
}

void UI_TopPane::Notificators() {
    const auto& shop = Progress::premShop();
    animFreeNotifi->SetBool(AnimatorParams::IsOn, !shop.FreeResources_Buyed && !IsActiveTutorial());
    if (animFreeNotifi->GetBool(AnimatorParams::IsOn)) return;
    animNewNotifi->SetBool(AnimatorParams::IsOn, (shop.NeedMarkerNewCard || shop.NeedMarkerNewRuby) && !IsActiveTutorial());
}

void UI_TopPane::CheckVIP() {
    Progress::game().VIP_Check();
    _timerCorut.Stop();
    if (Progress::game().VIP_Active && IsRunning()) _timerCorut = Start(CountVIP());
    VIP_obj->SetActive(Progress::game().VIP_Active);
}

Routine UI_TopPane::CountVIP() {
    co_await NextFrame();
    const DateTime end = Progress::game().VIP_End();
    const auto part = [](int value, const char* unit) { return std::to_string(value) + Localizator::ByKey(unit) + " "; };
    for (;;) {
        const TimeSpan left = end - Game::timeNow();
        if (left.Days() >= 1) VIP_Text->SetText(part(left.Days(), "D") + part(left.Hours(), "H"));
        else if (left.Hours() >= 1) VIP_Text->SetText(part(left.Hours(), "H") + part(left.Minutes(), "M"));
        else if (left.Days() <= 0 && left.Hours() <= 0 && left.Minutes() <= 0 && left.Seconds() <= 0) break;
        else VIP_Text->SetText(part(left.Minutes(), "M") + part(left.Seconds(), "S"));
        co_await Seconds(1);
    }
    CheckVIP();
    Follow(); // shows the counters for keys again, which are hidden from VIP players
    Get<UI_VIP_VisualManager>()->ReInit();
}
