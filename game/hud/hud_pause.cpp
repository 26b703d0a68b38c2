#include "game/hud/hud_pause.h"

#include "game/contracts/items.h"
#include "game/data/config/icons.h"
#include "game/data/config/leagues.h"
#include "game/data/config/rocket_parts.h"
#include "game/data/level_title.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/hud/hud_controller.h"
#include "game/level/level_controller.h"
#include "game/shell/game.h"
#include "game/ui/pictures.h"

COMPONENT(HUD_SetResources)
COMPONENT(HUD_Pause_Confirm_Pane)
COMPONENT(HUD_Pause_v2)

namespace {
/// Title of the current level, or of the league in an arena match.
std::string Title() {
    if (Game::IsArena())
        if (const auto* league = LeaguesConfig::Instance().TryGetById(Progress::arena().currentLeagueId)) return Localizator::ByKey(league->caption);
    return LevelTitle(Progress::levels().LastLoad_Pack, Progress::levels().LastLoad_Level);
}

/// Texts for leaving a level: the button's label, the question, and what leaving costs.
struct Farewell {
    const char *button, *question, *price;
};
Farewell FindFarewell() {
    if (Game::IsArena()) return {"LEAVE THIS MATCH", "LEAVE MATCH", "LEAVE MATCH_INFO"};
    if (HUD_Pause_v2::LeadsOutOfTheGame()) return {"EXIT", "LEAVE GAME", "LEAVE LEVEL_INFO"};
    return {"LEAVE THIS LEVEL", "LEAVE LEVEL", "LEAVE LEVEL_INFO"};
}
}

void HUD_SetResources::SetResources(const LevelTally& found) {
    _time->SetText(Pictures::TextTag("clock-o") + " " + StrMinutes(int(found.seconds)));
    _tiles.DestroyAll();
    for (const auto type : EnumValues<ResourcesType>()) Add(ProxyEnumData::GetSpriteBy(type), found.GetResource(type));
    Add("golden-key", found.GoldKey);
    Add("silver-key", found.SilverKey);
    for (const auto type : found.giftBoxesRewards) Add(ProxyEnumData::GetSpriteBy(type), 1);
    const int part = found.RocketPartOnLevel_Collect_ID;
    if (part >= 0) Add(RocketPartsConfig::Instance().GetPart(part)->Ico, 1);
}
void HUD_SetResources::Add(const std::string& picture, int count) {
    if (count <= 0) return;
    UIItemCount& tile = _tiles.CreateNewItem();
    tile.SetSprite(picture);
    tile.SetCount(count);
}

void HUD_Pause_Confirm_Pane::Show(std::function<void()> onConfirmed) {
    _onConfirmed = std::move(onConfirmed);
    AnimPanel::Show();
}
void HUD_Pause_Confirm_Pane::Yes() {
    if (_onConfirmed) _onConfirmed();
}

void HUD_Pause_v2::Init(std::function<void()> onResume, std::function<void()> onRetreate, std::function<void()> onRestart) {
    OnResume = std::move(onResume);
    OnRetreate = std::move(onRetreate);
    OnRestart = std::move(onRestart);
}

void HUD_Pause_v2::ShowPage(bool settings) {
    _main->SetActive(!settings);
    _settings->SetActive(settings);
    if (!settings) return;
    const auto& levels = Progress::levels();
    const bool isTutorial = levels.LastLoad_Pack == 0 && levels.LastLoad_Level == 0;
    Controlls->Object().SetActive(!isTutorial);
    if (!isTutorial) Controlls->Init();
    SoundMusic->Init();
    Quality->Init();
}

void HUD_Pause_v2::Show() {
    if (IsShowed()) return;
    ScreenPanel::Show();
    ShowPage(false);
    RestartBut->SetActive(!Game::IsArena());
    _goesOn->SetActive(Game::IsArena());
    if (Game::IsArena()) _shade->color.a = 0.6f; // light enough for the renderer to keep drawing the match
    else _hold.Set({.stopsPlay = true, .timeScale = 0});
    LevelNum->SetText(Title());
    const Farewell farewell = FindFarewell();
    LeaveBut->GetInChildren<Label>()->SetKey(farewell.button);
    pause_Confirm_Pane->SetTexts(farewell.question, farewell.price);
    _activeControlls = Progress::settings().TypeControll;
}

void HUD_Pause_v2::Hide() {
    if (!IsShowed()) return;
    _hold.Release();
    ScreenPanel::Hide();
    ReportControls(_activeControlls);
    const auto* level = AbstractLevelController::Running();
    if (auto* hud = Scenes::FindFirst<HUD_Controller>(); hud && level && level->Player()) hud->ReInitControlls(*level->Player());
}

void HUD_Pause_v2::ResumePress() {
    Hide();
    if (pause_Confirm_Pane->IsShowed()) pause_Confirm_Pane->Hide();
    if (OnResume) OnResume();
}
void HUD_Pause_v2::RetreatePress() {
    if (OnRetreate) OnRetreate();
}
void HUD_Pause_v2::RestartPress() {
    if (OnRestart) OnRestart();
}
void HUD_Pause_v2::BackPress() {
    if (pause_Confirm_Pane->IsShowed()) pause_Confirm_Pane->Hide();
    else if (_settings->ActiveSelf()) ShowPage(false);
    else ResumePress();
}
void HUD_Pause_v2::SettingsPress() { ShowPage(true); }
bool HUD_Pause_v2::LeadsOutOfTheGame() {
    const auto& levels = Progress::levels();
    const int pack = levels.LastLoad_Pack, level = levels.LastLoad_Level;
    const auto saved = levels.GetCurrentLevel();
    return !Game::IsArena() && (levels.IsTutorialLevel(pack, level) || (pack == 1 && level == 1 && saved && saved->StarsCurrent == 0));
}
void HUD_Pause_v2::AskToLeave() {
    const auto* level = Level_Controller::Instance();
    _found->Object().SetActive(level != nullptr);
    _sign->SetActive(!level);
    if (level) _found->SetResources(level->Tally);
    pause_Confirm_Pane->Show([this] { RetreatePress(); });
}
