#pragma once

#include "game/data/progress/levels.h"
#include "game/foundation/multy_enums.h"

#include <memory>
#include <string>
#include <vector>

ENUM(BrieffingViewType, CommonView = 1, Locked = 3, ComingSoon)

/// A reward that can still be won in the level.
struct ModelReward {
    SerializedEnum enumType;
    int quantity = 0, idEquipment = 0, idTier = 0;
};

/// The contents of a level's briefing; created again for each update.
struct AbstractBrieffingModel {
    struct Mission {
        using Type = Contracts::Missions_Level::Type;
        Type type{};
        int target = -1;
        std::vector<ModelReward> rewards;
        Pool::Enemy BossType{};
        std::string Ico;

        /// The description, with the target or the boss inserted.
        std::string GetLocalizedDescriptionWithTarget() const;
    };
    virtual ~AbstractBrieffingModel() = default;

    int pack = 0, level = 0;
    Mission mainMission;
    int currentStars = 0, maxStars = 0;
};

struct BrieffingCommonModel : AbstractBrieffingModel {
    bool isShowRocketPart = false, isShowSecretPlace = false;
};

namespace Brieffing {
/// Creates the model for `view`, filled with what every view needs.
std::shared_ptr<AbstractBrieffingModel> GenerateModel(BrieffingViewType view, int pack, int level);
/// Returns the rewards for winning the level now: first-win rewards for stars not yet won, repeat rewards for the others.
std::vector<ModelReward> GetRewards(const LevelsConfig::LevelClass& config, const Progress::Levels::LevelClass& saved);
}
