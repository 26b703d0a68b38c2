#include "game/map/briefing_models.h"

#include "engine/core/text.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/enemies.h"
#include "game/data/config/missions.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"

#include <algorithm>
#include <stdexcept>

std::string AbstractBrieffingModel::Mission::GetLocalizedDescriptionWithTarget() const {
    const std::string words = MissionsConfig::Instance().GetDescription(type);
    if (BossType != Pool::Enemy::none) {
        const auto* boss = EnemiesConfig::Instance().GetEnemyByType(BossType);
        return Localizator::ByKey(words) + " " + Localizator::ByKey(boss ? Format("BOSS NAME #{}", boss->bossIndex) : "");
    }
    return Localizator::ByKey(words, TextDecorator::DecorateTagColor(TextDecorator::DecorateTagSize(std::to_string(target), 50), "#FFE400"));
}

namespace Brieffing {
std::vector<ModelReward> GetRewards(const LevelsConfig::LevelClass& config, const Progress::Levels::LevelClass& saved) {
    std::vector<ModelReward> rewards;
    const size_t count = std::min(config.Stages.size(), saved.stages.size());
    for (size_t star = 0; star < count; ++star) {
        const auto& stage = config.Stages[count - 1 - star]; // stages are listed in reverse: the first star belongs to the last stage
        const bool won = saved.stages[star]->missions.at(0)->IsWinned();
        const auto& entries = won ? stage.Missions.at(0).unUniqueWinRewards : stage.Missions.at(0).uniqueWinRewards;
        for (const auto& entry : entries.Items()) {
            const auto same = std::ranges::find(rewards, entry.Current, &ModelReward::enumType);
            if (same != rewards.end()) same->quantity += entry.value.quantity;
            else rewards.push_back({entry.Current, entry.value.quantity, entry.value.id, entry.value.tier});
        }
    }
    return rewards;
}

namespace {
AbstractBrieffingModel::Mission MissionOf(const LevelsConfig::LevelClass& config, const Progress::Levels::LevelClass& saved) {
    const auto& mission = config.LevelMission;
    return {mission.MissionType, int(mission.TargetCount), GetRewards(config, saved), mission.BossType,
            MissionsConfig::Instance().GetIco(mission.MissionType, mission.BossType)};
}

std::shared_ptr<AbstractBrieffingModel> Common(const LevelsConfig::LevelClass& config, const Progress::Levels::LevelClass& saved) {
    auto model = std::make_shared<BrieffingCommonModel>();
    const auto& game = Progress::game();
    const auto part = game.GetRocketPart(config.RocketPartID);
    model->isShowRocketPart = game.Tutorial_RocketDestroy_Cinematic_Compleate && config.RocketPartID != -1 && part && !part->IsFound;
    model->isShowSecretPlace = config.isExistSecretPlace && !saved.IsSecretComplete;
    return model;
}
}

std::shared_ptr<AbstractBrieffingModel> GenerateModel(BrieffingViewType view, int pack, int level) {
    const auto* config = LevelsConfig::Instance().GetLevelInfo(pack, level);
    const auto saved = Progress::levels().GetLevel(pack, level);
    if (!config || !saved) throw std::out_of_range(Format("There is no level {}_{}", pack, level));
    const auto model = view == BrieffingViewType::CommonView ? Common(*config, *saved) : std::make_shared<AbstractBrieffingModel>();
    if (view != BrieffingViewType::ComingSoon) model->mainMission = MissionOf(*config, *saved);
    model->pack = pack;
    model->level = level;
    model->currentStars = saved->StarsCurrent;
    model->maxStars = int(config->Stages.size());
    return model;
}
}
