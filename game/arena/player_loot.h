#pragma once

#include "game/foundation/multy_enums.h"
#include "game/level/game_play_player_model.h"

#include <optional>

/// After a won match the player chooses one of three boxes. What he gets was drawn before.
class PlayerLootController : public Component {
public:
    struct Model {
        struct Reward {
            SerializedEnum enumType; ///< a car, an item, a resource or a car's cards
            int id = 0, quantity = 0;
        };
        std::shared_ptr<GamePlayPlayerModel> WinnerCarId, LooserCarId;
        std::vector<Reward> Rewards; ///< one for each box
        int WinRewardIndex = 0;
    };
    /// Before the scene is loaded.
    static void SetModel(Model model) { _model = std::move(model); }
    static const std::optional<Model>& GetModel() { return _model; }
    static void Reset() { _model.reset(); }

    FIELDS_OF(Component)

private:
    static inline std::optional<Model> _model;
};
