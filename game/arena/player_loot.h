#pragma once

#include "game/arena/loot_box.h"
#include "game/arena/player_loot_ui.h"
#include "game/level/game_play_player_model.h"

#include <optional>

/// Receives the animation events that mark the end of each part of the presentation.
class AnimatorPlayerLootEvents : public Component {
public:
    Event<> onWinnerEnd, onStrikeEnd, onShuffleEnd;

    void AnimEvent_WinnerEnd() { onWinnerEnd(); }
    void AnimEvent_StrikeEnd() { onStrikeEnd(); }
    void AnimEvent_ShuffleEnd() { onShuffleEnd(); }

    FIELDS_OF(Component)
    METHODS_OF(Component, AnimEvent_WinnerEnd, AnimEvent_StrikeEnd, AnimEvent_ShuffleEnd)
};

/// After a won match the player's car attacks a loser's, which drops three boxes. They show their content and are shuffled, and the
/// player picks one. The prize was drawn and given when the match was won.
class PlayerLootController : public Component {
public:
    struct Model {
        struct Reward {
            SerializedEnum enumType; ///< car, item or resource
            int id = 0, quantity = 0;
        };
        ::Reward Won() const;

        std::shared_ptr<GamePlayPlayerModel> WinnerCarId, LooserCarId;
        std::vector<Reward> Rewards; ///< one for each box
        int WinRewardIndex = 0;
    };
    /// Call before the scene is loaded.
    static void SetModel(Model model) { _model = std::move(model); }
    static const std::optional<Model>& GetModel() { return _model; }
    static void Reset() { _model.reset(); }

    FIELDS_OF(Component, _ui, _animatorEvents, _animator, _lootBoxes, _placeHolderPlayerWinner, _placeHolderPlayerLooser, _delayToWin, _delayToStrike,
              _delayToShuffle)

protected:
    void OnFirstFrame() override;
    void OnDestroyed() override { Reset(); }

private:
    static void GenerateCar(const std::shared_ptr<GamePlayPlayerModel>& team, Transform& placeHolder);
    Routine Win();
    Routine Strike();
    Routine ShowLoot();
    void LetChoose();
    void OnChengeLootState(LootBox::States state, size_t box);
    Routine ShowAmount(size_t box);
    void Take(int box);
    Routine Leave(float seconds);

    static inline std::optional<Model> _model;

    Ref<PlayerLootUI> _ui;
    Ref<AnimatorPlayerLootEvents> _animatorEvents;
    Ref<Animator> _animator;
    std::vector<Ref<LootBox>> _lootBoxes;
    Ref<Transform> _placeHolderPlayerWinner, _placeHolderPlayerLooser;
    float _delayToWin = 1, _delayToStrike = 1, _delayToShuffle = 1; // seconds
    bool _isClickedTaked = false, _onShuffleEnd = false;
};
