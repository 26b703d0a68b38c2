#include "game/map/launch_pad.h"

#include "engine/core/log.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/items.h"
#include "game/contracts/rewards.h"
#include "game/data/config/levels.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/transaction.h"
#include "game/services/analytics_manager.h"
#include "game/services/game_center.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"

#include <algorithm>

COMPONENT(LaunchPadCategories)
COMPONENT(LaunchPad_UI_LaunchControlls)
COMPONENT(SpaceshipRestoreCompletedPanel)
COMPONENT(LaunchPad_UI_Controller)
COMPONENT(LaunchPad_Controller)

using State = Game::GameState;

namespace {
int CountInstalled() {
    return int(std::ranges::count_if(Progress::game().RocketParts, [](const auto& part) { return part->IsInstalled; }));
}
}

void LaunchPad_UI_LaunchControlls::Show() {
    TxtParts->SetText(Format("{}/{}", CountInstalled(), int(Progress::game().RocketParts.size())));
    AnimPanel::Show();
}

void SpaceshipRestoreCompletedPanel::OnCreated() {
    btnTakeReward->onClick.Add(*this, [this] {
        if (!IsShowed() || std::exchange(Progress::game().isReceivedRewardForRestoredRocket, true)) return;
        Hide();
        RewardUnboxing()->ShowUnboxing(IRewardUnboxing::BoxType::Rocket, false);
    });
}

void LaunchPad_Controller::OnCreated() {
    Game::currentGameScene = Game::Scenes::LaunchPad;
    Screens::Open(*this);
    UI->Display->onShow().Add(*this, [this] { UI->LaunchControlls->Hide(); });
    UI->LaunchControlls->onShow().Add(*this, [this] { UI->Display->Hide(); });
    UI->Categories->Init();
    UI_TopPane::Instance()->AddToLeftPanel(UI->Categories->GetTransform());
    UI->Categories->onChanging().Add(*this, &LaunchPad_Controller::OnChangingCategory);
    UI->Display->onPressSection.Add(*this, [this](int id) { Platform->Deliver(id); });
    UI->Display->onInstall.Add(*this, &LaunchPad_Controller::InstallPress);
    UI->Display->onFind.Add(*this, &LaunchPad_Controller::FindPress);
    RewardUnboxing()->onHideUnboxing().Add(*this, [this] { Init(); });
}

void LaunchPad_Controller::OnFirstFrame() {
    Init();
    UI->Categories->SimulatePress(Categories::SpaceShip);
    Start(CheckRewardForRestoreCompletedRocket());
}

void LaunchPad_Controller::Init() {
    Platform->Init();
    UI->Display->Init();
    if (!Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate) return;
    if (std::exchange(Progress::settings().launchpadNewContentShowed, true)) return;
    if (auto* pane = Pane_NewContent::Load(UI->GetTransform())) pane->Show(Pane_NewContent::NewContent::Launchpad);
}

void LaunchPad_Controller::OnTop() {
    UI->Categories->Panel().Show();
    UI->NoTouchPanel->Hide();
    OnChangingCategory(UI->Categories->Current());
}

void LaunchPad_Controller::OnCovered(Cover cover) {
    UI->Categories->Panel().Hide();
    if (cover != Cover::Scene) return;
    UI->Display->Hide();
    UI->LaunchControlls->Hide();
    UI->CompletedPanel->Hide();
}

void LaunchPad_Controller::Back() {
    if (!Screens::IsSceneCovered()) Game::LoadScene(Game::Scenes::Map);
}

void LaunchPad_Controller::OnChangingCategory(Categories category) {
    if (category == Categories::None) return;
    _camera->SetBool("is_LAUNCH", category == Categories::ControlRoom);
    if (category == Categories::SpaceShip) UI->Display->Show();
    else UI->LaunchControlls->Show();
}

void LaunchPad_Controller::InstallPress(int id) {
    auto& game = Progress::game();
    const auto part = game.GetRocketPart(id);
    if (!part || !part->IsFound || part->IsInstalled) return;
    const Transaction transaction;
    part->IsInstalled = true;
    if (game.IsRocketRestored()) GameCenter::SpaceMan();
    Platform->SetAnimationPart(id);
    Platform->Deliver(0);
    UI->Display->ReInit();
    Start(CheckRewardForRestoreCompletedRocket());
    AnalyticsManager::LogEventFA("rocket_parts", "rocket_parts", std::to_string(CountInstalled()));
}

void LaunchPad_Controller::FindPress(int rocketPartID) {
    const auto part = Progress::game().GetRocketPart(rocketPartID);
    if (!part || part->IsFound) return; // pressed while the button was fading out
    const auto level = LevelsConfig::Instance().GetPackLevelsByRocketPartID(rocketPartID);
    Game::OpenMap(Game::OpenAfterLoadMap::RotateToLevelAndShowBrieffing, level.Pack, level.Level);
}

Routine LaunchPad_Controller::CheckRewardForRestoreCompletedRocket() {
    const auto& game = Progress::game();
    if (!game.IsRocketRestored() || game.isReceivedRewardForRestoredRocket) co_return;
    UI->NoTouchPanel->Show();
    co_await Seconds(secondsDelayToShowCompletedPanel);
    UI->NoTouchPanel->Hide();
    UI->CompletedPanel->Show();
}
