#include "game/hud/hud_results_arena.h"

#include "engine/sound/sound.h"
#include "game/data/progress/arena.h"
#include "game/foundation/localization.h"
#include "game/level/car_stand.h"
#include "game/services/analytics_manager.h"
#include "game/ui/league_badge.h"

#include <limits>

COMPONENT(HUD_NewResultsArenaItemPlayerInfo)
COMPONENT(HUD_NewResultsArenaItemPlaceholder)
COMPONENT(HUD_NewResultsArena)

void HUD_NewResultsArenaItemPlayerInfo::Setup(const ArenaPlayerResult::Model& player) {
    Object().SetActive(true);
    avatar->Show(*player.userData);
    face->SetPicture(player.face);
    txtName->SetTypedText(player.userData->Name());
    txtKills->SetText(std::to_string(player.kills));
    card->style = player.isPlayer ? "Bone" : "Petrol";
    if (player.isPlayer) txtPlace->color.reset(); // silver is unreadable on the player's bright card
}

void HUD_NewResultsArenaItemPlaceholder::SetCar(Car_Player& car) {
    Object().SetActive(true);
    PutOnStand(car, *ParentFromCar);
}
void HUD_NewResultsArenaItemPlaceholder::SetWinLose(bool isWin) { AnimPlaceHolder->SetBool(isWin ? "is_WIN" : "is_LOSE", true); }

void HUD_NewResultsArena::Show(bool isWin, const HUD_Results::ArenaModel& arenaModel, HUD_Results::OnFuncEvent onFuncEvent) {
    _win = isWin;
    _onFuncEvent = std::move(onFuncEvent);
    Object().SetActive(true);
    const int league = Progress::arena().currentLeagueId;
    LeagueBadge::Show(*imgLeagueBadge, league);
    btnGetReward->SetActive(isWin);
    btnGoLobby->SetActive(!isWin);
    title->SetText(Localizator::ByKey(isWin ? "VICTORY" : "DEFEAT"));
    title->color = Color::Hex(isWin ? 0x06191E : 0xFFF0D2);
    jaw->fill = Color::Hex(isWin ? 0xFF6A13 : 0x8E1B2C);

    auto players = arenaModel.Players;
    std::ranges::stable_sort(players,
                             [](const auto& a, const auto& b) { return a.kills != b.kills ? a.kills > b.kills : a.isPlayer && !b.isPlayer; });
    size_t rank = 0;
    float nameSize = std::numeric_limits<float>::max(); // the longest name sets the font size for all
    for (size_t i = 0; i < players.size() && i < ListPlayerInfo.size(); ++i) {
        const auto& player = players[i];
        ListPlayerInfo[i]->Setup(player);
        nameSize = std::min(nameSize, ListPlayerInfo[i]->NameSize());
        if (player.actor && i < ListPlaceHolders.size()) ListPlaceHolders[i]->SetCar(*player.actor);
        if (player.isPlayer) rank = i;
    }
    for (const auto& card : ListPlayerInfo) card->SetNameSize(nameSize);
    const std::string name = "arena" + std::to_string(league), label = "place" + std::to_string(rank);
    AnalyticsManager::LogEventFA(name, name, label);
    AnalyticsManager::LogEvent("arena", name, label);
    Sound::PlayOnce(isWin ? "event:/UI/win" : "event:/UI/lose");
    Start(Reveal());
}

Routine HUD_NewResultsArena::Reveal() {
    co_await NextFrame();
    animHeader->SetBool("is_WIN", _win);
    animHeader->SetBool(AnimatorParams::IsOn, true);
    for (size_t i = ListPlayerInfo.size(); i-- > 0;) {
        ListPlayerInfo[i]->Show();
        if (i < ListPlaceHolders.size()) ListPlaceHolders[i]->Show();
        co_await RealSeconds(timeDelayShow);
    }
    for (size_t i = 0; i < ListPlaceHolders.size(); ++i) ListPlaceHolders[i]->SetWinLose(i == 0);
    animGetReward->SetBool(AnimatorParams::IsOn, true);
}

void HUD_NewResultsArena::OnClickArenaLobby() {
    if (_onFuncEvent) _onFuncEvent(_win ? HUD_Results::FuncEvents::Arena_GetLoot : HUD_Results::FuncEvents::Arena_Lobby);
}
