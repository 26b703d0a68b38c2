#include "game/arena/search_player.h"

#include "engine/ui/text_widget.h"
#include "game/arena/arena_lobby_controller.h"
#include "game/arena/users.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/custom_extensions.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/foundation/try_your_luck.h"
#include "game/services/analytics_manager.h"
#include "game/shell/game.h"

COMPONENT(ItemSearchPlayer)
COMPONENT(ControllerSearchPlayer)

void ItemSearchPlayer::SetDeffName(int index) { _txtNameDeff->SetText(Format("{} {}", Localizator::ByKey("PLAYER"), index)); }

void ItemSearchPlayer::SetActor(const IUserData& data, bool isPlayer) {
    SetActorNotAnimate(data, isPlayer);
    Show(true);
}
void ItemSearchPlayer::SetActorNotAnimate(const IUserData& data, bool isPlayer) {
    _avatar->Show(data);
    _txtName->SetTypedText(data.Name());
    _isPlayer = isPlayer;
    _id = data.Id();
}

void ItemSearchPlayer::Show(bool isThere) {
    _isRevealed = isThere;
    _animChnager->SetBool("is_PLAYER", isThere);
    _animChnager->SetBool(AnimatorParams::IsOn, false);
    Start(PopUp());
}
Routine ItemSearchPlayer::PopUp() {
    co_await NextFrame();
    _animChnager->SetBool(AnimatorParams::IsOn, true);
}

void ControllerSearchPlayer::Show() {
    if (std::exchange(_isSearching, true)) return;
    _dateTimeStart = Game::timeNow();
    UpdateTimeDuration();
    ShowLobby(false);
    Game::Instance().ResetUsersForArena();
    for (size_t i = 0; i < _listItems.size(); ++i) _listItems[i]->SetDeffName(int(i) + 1);
    _btnClose->SetInteractable(true);
    _search = Start(Search());
}
void ControllerSearchPlayer::Hide() {
    if (!std::exchange(_isSearching, false)) return;
    _search.Stop();
    _replacing.Stop();
    AbstractModal::Hide();
    ShowLobby(true);
}
void ControllerSearchPlayer::ShowLobby(bool shown) {
    auto* lobby = ArenaLobbyController::Instance();
    if (!lobby) return;
    lobby->UI().LeagueBriefing().SwitchTo(shown);
    lobby->UI().ArenaLobbyFunctional().SwitchTo(shown);
}

Routine ControllerSearchPlayer::RunClock() {
    for (;;) {
        co_await Seconds(1);
        if (_isSearching) UpdateTimeDuration();
    }
}
void ControllerSearchPlayer::UpdateTimeDuration() {
    const int seconds = std::max(0, int((Game::timeNow() - _dateTimeStart).TotalSeconds()));
    _txtTimer->SetText(StrMinutes(seconds));
}

Routine ControllerSearchPlayer::Search() {
    for (const auto& item : _listItems) item->Disconect();
    co_await Frames(2);
    const auto player = GameBase::usersRepository().GetCurrent();
    const auto& opponents = Game::Instance().GetUsersForArena();
    // The player appears first, or after one or two opponents; the other opponents follow later.
    const size_t playerIndex = TryYourLuck::TrueOrNotTrue(70) ? 0 : size_t(Random::Range(1, 3));
    for (size_t i = 0; i < _listItems.size(); ++i) {
        const IUserData& user = i == playerIndex ? *player : *opponents.at(i - (i > playerIndex));
        if (i <= playerIndex) _listItems[i]->SetActor(user, i == playerIndex);
        else _listItems[i]->SetActorNotAnimate(user, false);
    }
    AbstractModal::Show();
    co_await Seconds(MaxDelay);
    if (playerIndex == 0) {
        _listItems.at(1)->SetActorOnlyAnimate();
        co_await Seconds(Random::Range(MinDelay, MaxDelay));
    }
    for (const float chance : {5.0f, 4.0f, 3.0f})
        if (TryYourLuck::TrueOrNotTrue(chance)) co_await (_replacing = Start(Replace()));
    for (const auto& item : _listItems) {
        if (!item->IsRevealed()) item->SetActorOnlyAnimate();
        co_await Seconds(MinDelay);
    }
    LoadArena();
}

Routine ControllerSearchPlayer::Replace() {
    std::vector<size_t> others;
    for (size_t i = 0; i < _listItems.size(); ++i)
        if (!_listItems[i]->IsPlayer()) others.push_back(i);
    const size_t drawn = CustomExtensions::Random(others);
    Ref<ItemSearchPlayer> leaver; // a random opponent; if that one isn't visible yet, the last visible one before it
    for (size_t i = 0; i <= drawn; ++i)
        if (_listItems[i]->IsRevealed() && !_listItems[i]->IsPlayer()) leaver = _listItems[i];
    if (!leaver) co_return;
    leaver->Disconect();
    co_await Seconds(Random::Range(MinDelay, MaxDelay));
    const auto user = FakeUserData::GenerateIsHaveId(leaver->Id());
    leaver->SetActor(*user, false);
    Game::Instance().SetElementUser(user);
}

void ControllerSearchPlayer::LoadArena() {
    _btnClose->SetInteractable(false);
    if (Scenes::Exists(Game::GetSceneName(Game::Scenes::Arena))) SpendTicket();
    Game::LoadScene(Game::Scenes::Arena);
}

void ControllerSearchPlayer::SpendTicket() {
    auto& arena = Progress::arena();
    auto& tickets = arena.tickets;
    --tickets.count;
    if (!std::exchange(arena.uniqueStart, true)) {
        const std::string label = "unique_play" + std::to_string(arena.currentLeagueId);
        AnalyticsManager::LogEventFA("arena", "arena", label);
        AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::arena, AnalyticsManager::EventAction::arena, label);
    }
    if (tickets.IsFull()) return;
    const int missing = tickets.MAX - tickets.count, onItsWay = tickets.isNeedWaitToNextTicketRestore;
    const DateTime due = tickets.dateTimeToNext.AddMinutes(GameConstants::Instance().minutesToNextTicket * (missing - onItsWay));
    constexpr int Channel = 101;
    Progress::game().RenewNotification(Channel, "ArenaTicketsNotifi", due - Game::timeNow());
}
