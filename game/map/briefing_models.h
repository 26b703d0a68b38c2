#pragma once

#include "game/data/progress/levels.h"
#include "game/foundation/multy_enums.h"

#include <memory>
#include <string>
#include <vector>

ENUM(BrieffingViewType, CommonView = 1, Locked = 3, ComingSoon)

/// Something that a level still gives.
struct ModelReward {
    SerializedEnum enumType;
    int quantity = 0, idEquipment = 0, idTier = 0;
};

/// What the briefing shows of a level; made anew each time it is filled.
struct AbstractBrieffingModel {
    struct Mission {
        using Type = Contracts::Missions_Level::Type;
        Type type{};
        int target = -1;
        std::vector<ModelReward> rewards;
        Pool::Enemy BossType{};
        std::string Ico;

        /// With the target, or the boss, in it.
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
/// Fills what every view needs of a level and makes the model for one of them.
std::shared_ptr<AbstractBrieffingModel> GenerateModel(BrieffingViewType view, int pack, int level);
/// What winning the level pays now: first-win rewards of the stars not yet won, the others' repeat rewards.
std::vector<ModelReward> GetRewards(const LevelsConfig::LevelClass& config, const Progress::Levels::LevelClass& saved);
}
