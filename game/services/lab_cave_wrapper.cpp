#include "game/services/lab_cave_wrapper.h"

#include "engine/core/log.h"
#include "engine/device/ads.h"
#include "engine/device/server_config.h"
#include "game/contracts/service_hooks.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/services/analytics_manager.h"
#include "game/services/attribution.h"
#include "game/services/build_settings.h"
#include "game/services/no_video_panel.h"
#include "game/services/plugin_andoid_cross_promo.h"

COMPONENT(LabCaveWrapper)

namespace {
const Subscription atStart = ServiceHooks::Get().onStartServices.AddForever([] {
    LabCaveWrapper::Instance().InitWrapper();
    const std::string& server = ServerConfig::Get().documentServer;
    PluginAndoidCrossPromo::Instance().Init(server + "/admin/project/getconfig/11/46/settings.json",
                                            server + "/admin/project/getconfig/11/146/settings.json");
});

void WriteLog(std::string_view text) { Log::Info("Ads: {}", text); }

void Count(AnalyticsManager::EventAction kind, const std::string& label) {
    AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::cross_promotion, kind, label);
}

void LogCrossPromotion(AnalyticsManager::EventAction kind, std::string_view why) {
    WriteLog(Format("show cross promo {}", why));
    Count(kind, "start");
}
void LogInterstitial() { AppsFlyerWrapper::Instance().LogEvent("IT_finish", {{"", ""}}); }

/// Calls a copy: the callback may request the next ad and so replace itself.
void Raise(const LabCaveWrapper::Callback& callback) {
    if (const auto held = callback) held();
}
}

void LabCaveWrapper::OnCreated() {
    const std::pair<Event<>*, const char*> steps[] = {{&Ads::onOpened, "RewardedVideoAdOpenedEvent"},
                                                      {&Ads::onStarted, "RewardedVideoAdStartedEvent"},
                                                      {&Ads::onEnded, "RewardedVideoAdEndedEvent"},
                                                      {&Ads::onShowFailed, "RewardedVideoAdShowFailedEvent"}};
    for (const auto& [event, name] : steps) event->Add(*this, [name] { WriteLog(name); });
    Ads::onRewarded.Add(*this, &LabCaveWrapper::GrantedReward);
    Ads::onClosed.Add(*this, &LabCaveWrapper::RewardClosed);
    Ads::onInterstitialClosed.Add(*this, &LabCaveWrapper::InterstitialAdClosedEvent);
}

void LabCaveWrapper::InitWrapper() {
    Ads::Start(BuildSettings::Get().adsApplication, GDPRUse());
    RequestRewardBasedVideo();
    RequestInterstitial();
}

bool LabCaveWrapper::GDPRUse() { return Progress::settings().ShowGDPRads && Progress::settings().GDPRads == "1"; }
void LabCaveWrapper::PassConsentOn() { Ads::SetPersonal(GDPRUse()); }

void LabCaveWrapper::RequestRewardBasedVideo() { WriteLog("Need to request reward"); }
void LabCaveWrapper::RequestInterstitial() {
    WriteLog("Need to request interstitial");
    Ads::LoadInterstitial();
}

void LabCaveWrapper::ShowVideo(const std::string& location, std::function<void(bool)> onVideoSucess, Callback) {
    using Kind = AnalyticsManager::EventAction;
    RewardAccepted = [location, onVideoSucess] {
        AppsFlyerWrapper::Instance().LogEvent("RV_finish", {{"Placement", location}});
        onVideoSucess(true);
    };
    if (Progress::game().VIP_Active) return Raise(RewardAccepted);

    RewardSkip = [onVideoSucess] { onVideoSucess(false); };
    auto& others = PluginAndoidCrossPromo::Instance();
    others.RewardSuccess = [this] {
        Count(Kind::rewarded, "finish");
        GrantedReward();
    };
    others.CloseCross = [this] {
        WriteLog("close cross promo");
        RewardClosed();
    };

    if (others.ShowRewardShowRate()) LogCrossPromotion(Kind::rewarded, "show rate");
    else if (Ads::IsRewardedReady()) Ads::ShowRewarded(location);
    else if (others.ShowRewardForce()) LogCrossPromotion(Kind::rewarded, "force");
    else NoVideoPanel::LoadPane();
}

void LabCaveWrapper::GrantedReward() {
    WriteLog("Reward Granted");
    RewardSkip = {};
    Raise(RewardAccepted);
}

void LabCaveWrapper::RewardClosed() {
    WriteLog("Reward closed");
    Raise(std::exchange(RewardSkip, {}));
}

void LabCaveWrapper::ShowInterstitial(Callback AfterInter) {
    using Kind = AnalyticsManager::EventAction;
    if (Progress::game().VIP_Active) return;

    InterstitialClosed = std::move(AfterInter);
    auto& others = PluginAndoidCrossPromo::Instance();
    others.CloseCross = [this] {
        LogInterstitial();
        Count(Kind::interstitial, "finish");
        Raise(InterstitialClosed);
    };

    if (others.ShowInterShowRate()) LogCrossPromotion(Kind::interstitial, "show rate");
    else if (Ads::IsInterstitialReady()) Ads::ShowInterstitial();
    else if (others.ShowInterForce()) LogCrossPromotion(Kind::interstitial, "force");
    else Raise(InterstitialClosed);
}

void LabCaveWrapper::InterstitialAdClosedEvent() {
    LogInterstitial();
    Raise(InterstitialClosed);
}
