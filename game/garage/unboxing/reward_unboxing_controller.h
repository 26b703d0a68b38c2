#pragma once

#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/contracts/rewards.h"
#include "game/garage/unboxing/reward_stand.h"
#include "game/garage/unboxing/take_panel.h"

#include <deque>

/// Presents rewards on the stand, one after another. They already belong to the player, so nothing is lost if the game is closed
/// before the end.
class RewardUnboxingController : public AbstractPanel, public IRewardUnboxing, public Screen {
public:
    /// Null in a scene without a reward stand.
    static RewardUnboxingController* Instance() { return dynamic_cast<RewardUnboxingController*>(RewardUnboxing().Get()); }

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Unboxing; }
    Cover Covers() const override { return Cover::Scene; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts(); }
    void Back() override {} ///< rewards have to be taken

    void ShowUnboxing(BoxType boxType, bool openWithKey) override;
    /// Presents the content of a box that was opened already.
    void ShowOpened(BoxType boxType, bool openWithKey, std::vector<Reward> rewards);
    void ShowReward(BoxType from, const Reward& reward, bool isGive) override;
    void GiveAndShowRewardCar(int carID) override;

    Event<>& OnShowUnboxing() override { return _onShowUnboxing; }
    Event<>& onHideUnboxing() override { return _onHideUnboxing; }
    Event<>& onTakedLastReward() override { return _onTakedLastReward; }

    FIELDS_OF(AbstractPanel, InterriorGO, _stand, UI_TakePanel, _pnlRewardUnboxingEquipmentName)

protected:
    void OnCreated() override;

private:
    struct Request {
        BoxType box = BoxType::none;
        bool openWithKey = false;
        std::vector<Reward> rewards;
        std::function<void()> onTake;

        bool IsCar() const { return rewards.front().type == Reward::Type::Car; }
    };
    void Enqueue(Request request);

    void TakeRewardPress();
    void Begin();
    void NextRequest();
    Routine Present();
    void NextReward();
    Routine Leave();
    void End();

    Ref<SceneObject> InterriorGO;
    Ref<RewardStand> _stand;
    Ref<GiftBoxes_UI_TakePanel> UI_TakePanel;
    Ref<PanelRewardUnboxingEquipmentName> _pnlRewardUnboxingEquipmentName;

    std::deque<Request> _waiting; ///< rewards still to be presented; cars come last
    Request _request;
    size_t _index = 0;     ///< index of the next reward
    bool _canTake = false; ///< a reward is on the stand, waiting to be taken
    std::vector<std::function<void()>> _onClose;
    Event<> _onShowUnboxing, _onHideUnboxing, _onTakedLastReward;
};
