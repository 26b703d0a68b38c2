#include "game/map/cinema.h"

#include "engine/scene/time.h"
#include "engine/ui/text_widget.h"
#include "game/cinematics/cinematic.h"
#include "game/contracts/markers.h"
#include "game/data/config/levels.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/weekly.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/services/pane_download_addressables.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"
#include "game/ui/pictures.h"

#include <algorithm>

COMPONENT(Cinema_Categories)
COMPONENT(Map_UI_Cinema_Panel)
COMPONENT(Map_UI_Cinema_Cinematic)
COMPONENT(Map_UI_Cinema)

using State = Game::GameState;

void Map_UI_Cinema_Panel::Init(int index, std::function<void()> onReward) {
    _index = index;
    _onReward = std::move(onReward);
    ReInit();
}

void Map_UI_Cinema_Panel::OnEnabled() {
    if (_onReward) ReInit(); // deactivating the tile has reset its animator
}

void Map_UI_Cinema_Panel::ReInit() {
    using enum GiftTile::State;
    const auto& line = Progress::cinema();
    const Reward reward = CinemaRewardTrack::At(_index);
    const bool isTaken = _index < line.CollectedPanelsCount, isNext = _index == line.CollectedPanelsCount, isOpen = isNext && line.IsPaneTimeEnd();
    const bool isVip = Progress::game().VIP_Active;
    ShowReward(reward, "+" + std::to_string(reward.count));
    SetState(isTaken ? Taken : isOpen ? Open : Closed);
    TakeReward_Btn->SetActive(isOpen && !isVip);
    TakeReward_VIP_Btn->SetActive(isOpen && isVip);
    Waits->SetActive(isNext && !isOpen);
    if (isNext) TimeToUnloked->SetText(GetStrTimeLeft(line.TimeLeftToPanel()));
}

void Map_UI_Cinema_Cinematic::Init(int index, const CinemaConfig::Cinematic& row, std::function<void(const std::string&)> onWatch) {
    _row = row;
    _onWatch = std::move(onWatch);
    Number->SetText(std::to_string(index + 1));
    Pictures::Show(*Picture, row.ico);
    ReInit();
}

bool Map_UI_Cinema_Cinematic::IsUnlocked() const {
    const auto saved = Progress::cinema().GetCinematicByType(_row.type);
    return saved && saved->isUnlocked;
}

void Map_UI_Cinema_Cinematic::ReInit() {
    Caption->SetText(Localizator::ByKey(_row.caption));
    _stateAnimator->SetBool("is_UNLOCKED", IsUnlocked());
}

void Map_UI_Cinema_Cinematic::Watch_Press() {
    if (IsUnlocked()) _onWatch(_row.sceneName);
}

void Map_UI_Cinema::OnCreated() {
    const auto repeat = [](SceneObject& first, int count) { // `count` includes the first one
        for (int i = 1; i < count; ++i) Templates::Copy(first, first.GetTransform().Parent());
    };
    constexpr int HolesInRow = 34;
    for (const auto& row : Holes) repeat(row->Child(0).Object(), HolesInRow);
    repeat(*PanelTemplate, int(CinemaConfig::Instance().Panels.size()));
    repeat(*FilmTemplate, int(CinemaConfig::Instance().cinematics.size()));
    for (auto* panel : Object().GetAllInChildren<Map_UI_Cinema_Panel>()) _panels.push_back(panel);
    for (auto* film : Object().GetAllInChildren<Map_UI_Cinema_Cinematic>()) _films.push_back(film);
    Categories->Init();
    Categories->onChanging().Add(*this, [this](Types type) { _switchAnimator->SetBool(AnimatorParams::IsOn, type == Types::cinematics); });
}

void Map_UI_Cinema::Show(Types type) {
    if (IsShowed()) return;
    MapScreen::Show();
    if (!Categories->IsChanging()) Categories->SimulatePress(type);
}

void Map_UI_Cinema::Reopen() {
    Show();
    _animator->SkipBlends(); // while fading in, the cinema would show the map behind it
}

void Map_UI_Cinema::Fill() {
    Progress::cinema().CheckProgress();
    Progress::cinema().CheckUnlockCinematicsByProgress();
    FillPanels();
    FillFilms();
    _scroll.Stop();
    if (!Progress::cinema().IsLastRewardCollected()) _scroll = Start(ScrollToNext());
    Progress::game().RenewNotification(2, "CinemaNotification", CinemaRewardTrack::EndTime() - Game::timeNow());
}

void Map_UI_Cinema::Tick() {
    const TimeSpan left = CinemaRewardTrack::EndTime() - Game::timeNow();
    TimeToReset_Text->SetText(GetStrTimeLeft(left));
    for (const auto& panel : _panels) panel->ReInit();
    if (IsTimeUp(left)) Start(BeginNewLine());
}

void Map_UI_Cinema::FillPanels() {
    int index = 0;
    for (const auto& panel : _panels) panel->Init(index++, [this] { RewardTake(); });
}

void Map_UI_Cinema::FillFilms() {
    const auto& rows = CinemaConfig::Instance().cinematics;
    int open = 0;
    for (size_t i = 0; i < _films.size(); ++i) {
        _films[i]->Init(int(i), rows.at(i), [this](const std::string& scene) { ShowCinematic(scene); });
        open += _films[i]->IsUnlocked();
    }
    countUnlockedCinematics_Text->SetText(Format("{}/{}", open, int(rows.size())));
}

Routine Map_UI_Cinema::BeginNewLine() {
    const Types type = Categories->Current();
    Hide();
    co_await Seconds(1);
    if (Game::CurrentState() == State::Map && !Screens::IsSceneCovered()) Show(type);
}

Routine Map_UI_Cinema::ScrollToNext() {
    co_await NextFrame(); // until the layout is complete
    const int next = Progress::cinema().CollectedPanelsCount;
    const float target = std::min(PanelsList->Range(), _panels.at(size_t(next))->Get<Widget>()->size.x * float(std::max(0, next - 1)));
    float offset = PanelsList->Offset();
    for (int frame = 0; frame < 30 && PanelsList->Offset() == offset; ++frame) { // stops when the player scrolls
        offset += (target - offset) * 0.15f;
        PanelsList->SetOffset(offset);
        offset = PanelsList->Offset();
        co_await NextFrame();
    }
}

void Map_UI_Cinema::OnFrame() {
    constexpr float End = 0.89f;
    EndProgressPoint->SetActive(IsShowed() && Categories->Current() == Types::cinema && !Progress::cinema().IsLastRewardCollected() &&
                                PanelsList->Range() > 0 && PanelsList->NormalizedPosition() <= End);
}

void Map_UI_Cinema::RewardTake() {
    if (!Progress::cinema().IsPaneTimeEnd() || Game::CurrentState() != State::Cinema) return;
    LabCaveWrapper::Instance().ShowVideo("cinema reward", [self = Ref<Map_UI_Cinema>(this)](bool isWatched) {
        if (self && isWatched) self->TakeVideoReward();
    });
}

void Map_UI_Cinema::TakeVideoReward() {
    const int index = Progress::cinema().CollectedPanelsCount;
    const auto reward = CinemaRewardTrack::TakeNext();
    if (!reward) return;
    for (const auto& panel : _panels) panel->ReInit();
    MapMarkerSystem()->ReInit();
    ShowTaken({&*reward, 1}, Reward::BoxType::Video, *_panels.at(size_t(index)));
}

// Replaying cut scenes

void Map_UI_Cinema::ShowCinematic(const std::string& nameScene) {
    if (_replay.IsRunning()) return;
    if (Scenes::Exists(nameScene)) _replay = Start(Replay(nameScene));
    else Fetch(nameScene);
}

void Map_UI_Cinema::Fetch(const std::string& film) {
    const auto& replays = LevelsConfig::Instance().Replays;
    const auto replay = replays.find(film); // only cut scenes set in a level are listed; the others need no download
    const Ref<PaneDownloadAddressables> offer = Scenes::FindFirst<PaneDownloadAddressables>(Scenes::Which::All);
    if (replay == replays.end() || !offer) return;
    offer->Show(replay->second.level.Pack, [this, offer, film] {
        offer->Hide();
        if (IsShowed()) ShowCinematic(film);
    });
}

/// Loads the cut scene before the cinema disappears and unloads it after the cinema is back; otherwise the globe would appear in
/// between.
Routine Map_UI_Cinema::Replay(std::string film) {
    const auto load = Scenes::LoadAsync(film, LoadMode::Additive);
    co_await Until([&] { return load->IsDone(); });
    const auto isOver = std::make_shared<bool>(false);
    const auto end = [isOver] { *isOver = true; };
    MapCinematics()->BeginCinematic([film, end] {
        if (const Scene* scene = Scenes::Find(film))
            for (const auto& root : scene->Roots()) FallSilent(*root);
        end();
    });
    _animator->SkipBlends(); // while fading out or in, the cinema would show the cut scene behind it
    if (auto* replay = Scenes::FindFirst<IReplay>()) replay->Init(end);
    else end();
    co_await Until([&] { return *isOver; });
    MapCinematics()->EndCinematic();
    Show(Types::cinematics);
    _animator->SkipBlends();
    Scenes::Unload(film);
}
