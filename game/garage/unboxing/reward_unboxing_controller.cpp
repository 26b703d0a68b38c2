#include "game/garage/unboxing/reward_unboxing_controller.h"

#include "engine/sound/sound.h"
#include "engine/ui/pointers.h"
#include "game/contracts/rewards.h"
#include "game/data/box_transactions.h"
#include "game/data/config/equipment.h"
#include "game/data/garage_transactions.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"

#include <algorithm>
#include <utility>

COMPONENT(RewardUnboxingController)

namespace {
// Durations in seconds. It takes 1.65 s until a box is open: `PreparingTime` plus `OpeningTime`.
constexpr float PreparingTime = 0.15f; ///< for worker threads to build the models
constexpr float OpeningTime = 1.5f;    ///< until the lid of a box is open
constexpr float HidingTime = 0.8f;
constexpr float LatePressTime = 0.5f; ///< after the end, when one more press on "Take" would hit the button that leaves the garage

/// Opens the garage with the new car. False if the player is there already.
bool GoToGarage(int carID) {
    if (Game::currentGameScene == Game::Scenes::Garage) return false;
    GarageTransactions::SelectCar(carID);
    Game::OpenGarage(Game::OpenAfterLoadGarage::Cars, carID);
    return true;
}
}

void RewardUnboxingController::OnCreated() {
    RewardUnboxing() = this;
    UI_TakePanel->onTake.Add(*this, [this] { TakeRewardPress(); });
}

void RewardUnboxingController::ShowUnboxing(BoxType boxType, bool openWithKey) {
    ShowOpened(boxType, openWithKey, BoxTransactions::OpenBox(boxType));
}

void RewardUnboxingController::ShowOpened(BoxType boxType, bool openWithKey, std::vector<Reward> rewards) {
    if (!rewards.empty()) Enqueue({boxType, openWithKey, std::move(rewards), {}});
}

void RewardUnboxingController::ShowReward(BoxType from, const Reward& reward, bool isGive) {
    if (isGive && !OnTakeRewardFromColled) Rewards::Give(reward);
    Enqueue({from, false, {reward}, {}});
}
void RewardUnboxingController::GiveAndShowRewardCar(int carID) { ShowReward(BoxType::none, {.type = Reward::Type::Car, .id = carID}, true); }

void RewardUnboxingController::Enqueue(Request request) {
    for (Reward& reward : request.rewards)
        if (reward.type == Reward::Type::Equipment)
            if (const auto* item = EquipmentsManager::GetAbstractEquipmentBy(reward.equipment, reward.id))
                reward.tier = item->VisualizeTier(reward.tier);
    request.onTake = std::exchange(OnTakeRewardFromColled, nullptr);
    if (OnCloseFromColled) _onClose.push_back(std::exchange(OnCloseFromColled, nullptr));
    const auto before = request.IsCar() ? _waiting.end() : std::ranges::find_if(_waiting, &Request::IsCar);
    _waiting.insert(before, std::move(request));
    if (!IsShowed()) Begin();
}

void RewardUnboxingController::Begin() {
    Show();
    Screens::Open(*this);
    _onShowUnboxing();
    InterriorGO->SetActive(true);
    UI_TakePanel->Show();
    NextRequest();
}

void RewardUnboxingController::NextRequest() {
    _request = std::move(_waiting.front());
    _waiting.pop_front();
    _index = 0;
    UI_TakePanel->SetControls(false, false);
    UI_TakePanel->SetMoreLeft(0);
    _stand->Clear();
    Start(Present());
}

Routine RewardUnboxingController::Present() {
    _stand->Prepare(_request.box, _request.rewards);
    co_await Seconds(PreparingTime);
    if (!_request.IsCar()) {
        _stand->ShowBox(_request.box, _request.openWithKey);
        co_await Seconds(OpeningTime);
    }
    NextReward();
}

void RewardUnboxingController::NextReward() {
    const Reward& reward = _request.rewards.at(_index++);
    const bool isFirst = _index == 1, isCar = reward.type == Reward::Type::Car;
    if (isCar && !isFirst) { // a car is shown alone, after everything else
        _waiting.push_back({.rewards = {reward}});
        return NextRequest();
    }
    const int left = int(_request.rewards.size() - _index);
    _stand->ShowReward(reward);
    _pnlRewardUnboxingEquipmentName->ReInit(reward);
    int more = left;
    for (const Request& next : _waiting) more += int(next.rewards.size());
    UI_TakePanel->SetMoreLeft(more);
    UI_TakePanel->SetControls(true, isFirst || left > 0);
    Sound::PlayOnce(isCar || (reward.type == Reward::Type::Equipment && reward.tier >= 4) ? "event:/UI/reward_rare" : "event:/UI/reward");
    _canTake = true;
}

void RewardUnboxingController::TakeRewardPress() {
    if (!std::exchange(_canTake, false)) return;
    const Reward taken = _request.rewards.at(_index - 1);
    const bool isCar = taken.type == Reward::Type::Car;
    const auto onTake = std::exchange(_request.onTake, nullptr);
    _stand->HideReward();
    _pnlRewardUnboxingEquipmentName->Hide();
    if (onTake) onTake();
    else if (!isCar) UI_TakePanel->AddTaken(taken);

    if (_index < _request.rewards.size()) return NextReward();
    _onTakedLastReward();
    if (!_waiting.empty()) return NextRequest();
    UI_TakePanel->SetControls(false, false);
    if (onTake || !isCar || !GoToGarage(taken.id)) Start(Leave());
}

Routine RewardUnboxingController::Leave() {
    co_await Seconds(HidingTime);
    if (_waiting.empty()) End();
    else NextRequest();
}

void RewardUnboxingController::End() {
    _stand->Clear();
    InterriorGO->SetActive(false);
    UI_TakePanel->Hide();
    Pointers::IgnoreFor(LatePressTime);
    _onHideUnboxing(); // must come before closing, since listeners may open their own screens on top
    Screens::Close(*this);
    Hide(); // until this line, new requests were only queued; from now on they are shown immediately
    auto onClose = std::exchange(_onClose, {});
    if (OnCloseFromColled) onClose.push_back(std::exchange(OnCloseFromColled, nullptr));
    for (const auto& call : onClose) call();
    if (!IsShowed() && !_waiting.empty()) Begin();
}
