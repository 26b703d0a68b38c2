#include "game/hud/hud_revive.h"

#include "engine/core/text.h"
#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/services/analytics_manager.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/shell/game.h"

COMPONENT(HUD_Revive)

namespace {
void Say(SceneObject& button, const std::string& text) { button.Find("Label")->Get<Text>()->SetText(text); }
}

void HUD_Revive::OnFirstFrame() {
    if (!_isShown) Panel->SetActive(false);
}
void HUD_Revive::Show(std::function<void()> revive, std::function<void()> notRevive, std::function<void()> giveUp) {
    const auto& game = Progress::game();
    _isShown = true;
    priceReviveRuby = game.AllStars() * 5 + 50;
    Say(*UseBoosterRuby_But, Format("<icon=diamond> {}", priceReviveRuby));
    Rubies->SetText(std::to_string(game.Currency));
    UseBooster_But->SetActive(game.ReviveCount >= 1);
    UseBoosterRuby_But->SetActive(game.ReviveCount < 1 && game.Currency >= priceReviveRuby);
    WatchAD_But->SetActive(!game.VIP_Active);
    VIP_But->SetActive(game.VIP_Active);
    UseBooster_But->Get<Box>()->style = game.VIP_Active ? "plain" : "take"; // beside the free way, the others look plain
    UseBoosterRuby_But->Get<Box>()->style = game.VIP_Active ? "plain" : "pay";
    Say(*UseBooster_But, Format("<icon=heartbeat> ×{}", game.ReviveCount));
    OnRevive = std::move(revive);
    OnNotRevive = std::move(notRevive);
    OnGiveUp = std::move(giveUp);
    _moving.Stop();
    _moving = Start(Appear(Panel->IsActive() ? 0 : 1)); // no delay when the panel returns after a failed ad
}
Routine HUD_Revive::Appear(float delay) {
    co_await Seconds(delay);
    Panel->SetActive(true);
    ShowAnimator->SetBool(AnimatorParams::IsOn, true);
}
void HUD_Revive::SetTxtTimer(const std::string& strTime) {
    if (strTime == Timer_Text->GetText()) return;
    Timer_Text->SetText(strTime);
    if (Panel->IsActive()) Sound::PlayOnce("event:/UI/revive_tick");
}
void HUD_Revive::Hide(float delay) {
    if (!std::exchange(_isShown, false)) return;
    _moving.Stop();
    if (!Panel->IsActive()) return;
    _moving = Start(Leave(delay));
}
Routine HUD_Revive::Leave(float delay) {
    if (delay > 0) {
        ShowAnimator->SetBool("is_OVER", true);
        co_await Seconds(delay);
    }
    ShowAnimator->SetBool(AnimatorParams::IsOn, false);
    co_await Seconds(0.5f);
    Panel->SetActive(false);
}

void HUD_Revive::Press_Booster() {
    if (!_isShown || Progress::game().ReviveCount <= 0) return;
    --Progress::game().ReviveCount;
    Revived(true);
}
void HUD_Revive::Press_Boosters_Ruby() {
    if (!_isShown || Progress::game().Currency < priceReviveRuby) return;
    Progress::game().Currency -= priceReviveRuby;
    Sound::PlayOnce("event:/UI/buy");
    Revived(true);
}
void HUD_Revive::Press_AD() {
    if (!_isShown) return; // too late: an ad couldn't revive the player any more
    const Ref<HUD_Revive> self = this;
    LabCaveWrapper::Instance().ShowVideo("gameplay revive", [self](bool sucess) {
        if (self) self->Revived_Video(sucess);
    });
}
void HUD_Revive::Press_GiveUp() {
    if (_isShown) OnGiveUp();
}
void HUD_Revive::Revived(bool sucess) {
    if (!_isShown) return;
    Hide();
    if (const auto& answer = sucess ? OnRevive : OnNotRevive) answer();
}
void HUD_Revive::Revived_Video(bool sucess) {
    Revived(sucess);
    if (!sucess) return;
    if (int& watched = Game::Instance().CountWatchVideo; watched > 0) --watched;
    const auto& levels = Progress::levels();
    const std::string level = Format("level_{}_{}", levels.LastLoad_Pack, levels.LastLoad_Level);
    AnalyticsManager::LogEvent("video", "ads_watched", "revive");
    AnalyticsManager::LogEvent("revive", "revive", level);
    AnalyticsManager::LogEventFA("revive", "revive", level);
}
