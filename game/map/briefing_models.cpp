#include "game/map/briefing_models.h"

#include "engine/core/text.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"

#include <algorithm>
#include <stdexcept>

std::string AbstractBrieffingModel::Mission::GetLocalizedDescriptionWithTarget() const {
    std::string text = Localizator::ByKey(MissionsConfig::Instance().GetDescription(type));
    if (type == Type::BossKilled) {
        static constexpr std::pair<Pool::Enemy, const char*> Names[] = {{Pool::Enemy::Car_Enemy_Boss_01, "BOSS NAME #1"},
                                                                        {Pool::Enemy::Car_Enemy_Boss_02, "BOSS NAME #2"},
                                                                        {Pool::Enemy::Car_Enemy_Boss_03, "BOSS NAME #3"},
                                                                        {Pool::Enemy::Car_Enemy_Boss_04, "BOSS NAME #4"},
                                                                        {Pool::Enemy::Car_Enemy_Boss_05, "BOSS NAME #5"}};
        const auto* name = std::ranges::find(Names, BossType, &std::pair<Pool::Enemy, const char*>::first);
        return text + " " + Localizator::ByKey(name == std::end(Names) ? "" : name->second);
    }
    const std::string number = TextDecorator::DecorateTagColor(TextDecorator::DecorateTagSize(std::to_string(target), 50), "#FFE400");
    for (size_t star = 0; (star = text.find('*', star)) != std::string::npos; star += number.size()) text.replace(star, 1, number);
    return text;
}

namespace Brieffing {
std::vector<ModelReward> GetRewards(const LevelsConfig::LevelClass& config, const Progress::Levels::LevelClass& saved) {
    std::vector<ModelReward> rewards;
    const size_t count = std::min(config.Stages.size(), saved.stages.size());
    for (size_t star = 0; star < count; ++star) {
        const auto& stage = config.Stages[count - 1 - star]; // the first star is the last stage's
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

std::string GetLevelCaption(int pack, int level) {
    return Format("{} {}{}", Localizator::ByKey("LEVEL"), MissionsConfig::Instance().GetPackSimbol(pack), level);
}

namespace {
AbstractBrieffingModel::Mission MissionOf(const LevelsConfig::LevelClass& config, const Progress::Levels::LevelClass& saved) {
    const auto& mission = config.LevelMission;
    const Pool::Enemy boss = config.IsBossLevel() ? mission.BossType : Pool::Enemy{};
    return {mission.MissionType, int(mission.TargetCount), GetRewards(config, saved), boss,
            MissionsConfig::Instance().GetIco(mission.MissionType, boss)};
}

std::shared_ptr<AbstractBrieffingModel> Common(const std::shared_ptr<LevelModel>& level, int stageIndex) {
    auto model = std::make_shared<BrieffingCommonModel>();
    const auto& game = Progress::game();
    const auto& config = level->configLevel;
    model->levelModel = level;
    model->indexStage = stageIndex;
    const auto part = game.GetRocketPart(config.RocketPartID);
    model->isShowRocketPart = game.Tutorial_RocketDestroy_Cinematic_Compleate && config.RocketPartID != -1 && part && !part->IsFound;
    model->isShowSecretPlace = config.isExistSecretPlace && !level->progressLevel->IsSecretComplete;
    return model;
}

std::shared_ptr<AbstractBrieffingModel> Locked(const LevelsConfig::LevelClass& config, int stageIndex) {
    auto model = std::make_shared<BrieffingLockedModel>();
    model->isBossLevel = config.IsBossLevel();
    const Pool::Enemy boss = config.GetStage(stageIndex, -1).MainMission().BossType;
    model->bossType = boss == Pool::Enemy::none ? config.LevelMission.BossType : boss;
    return model;
}
}

std::shared_ptr<AbstractBrieffingModel> GenerateModel(BrieffingViewType view, int pack, int level, int stageIndex) {
    const auto about = std::make_shared<LevelModel>(pack, level);
    std::shared_ptr<AbstractBrieffingModel> model;
    if (view == BrieffingViewType::CommonView) model = Common(about, stageIndex);
    else if (view == BrieffingViewType::Locked) model = Locked(about->configLevel, stageIndex);
    else model = std::make_shared<BrieffingComingSoonModel>();
    if (view != BrieffingViewType::ComingSoon) model->mainMission = MissionOf(about->configLevel, *about->progressLevel);
    model->pack = pack;
    model->level = level;
    model->currentStars = about->progressLevel->StarsCurrent;
    model->maxStars = int(about->configLevel.Stages.size());
    return model;
}
}
