#include "game/services/game_center.h"

#include "engine/core/log.h"
#include "engine/device/game_services.h"
#include "engine/store/preferences.h"
#include "game/contracts/service_hooks.h"
#include "game/data/level_tally.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"
#include "game/services/cloud_save_manager.h"

namespace {
constexpr const char* EnemyKills = "lb_EnemyKills";
constexpr const char* CivilKills = "lb_CivilKills";
constexpr const char* ResourcesCollected = "lb_ResourcesCollected";
constexpr const char* RubiesCollected = "lb_RubiesCollected";

void CountLevel(const LevelTally& tally) {
    using By = LevelTally::DamageType;
    const int byBite = tally.KilledEnemiesBy(By::EatTuboBite), byBombs = tally.KilledEnemiesBy(By::Bomb), byGuns = tally.KilledEnemiesBy(By::Bullet);
    GameCenter::OnCivilKilled(tally.killedCivils);
    GameCenter::OnEnemyKilled(tally.KilledEnemies() + byBite + byBombs + byGuns);
    GameCenter::OnEnemyKilled_ByMegaBite(byBite);
    GameCenter::OnEnemyKilled_ByBombs(byBombs);
    GameCenter::OnEnemyKilled_ByGuns(byGuns);
    GameCenter::OnDestruct(tally.destructedObjs);
    if (tally.addedStars > 0) GameCenter::OnAddStars(tally.addedStars);
    if (tally.SecretPlaceOpen) GameCenter::OnSecretPlace_Open(1);
    static constexpr void (*Bosses[])() = {GameCenter::OnKillBoss_1, GameCenter::OnKillBoss_2, GameCenter::OnKillBoss_3, GameCenter::OnKillBoss_4,
                                           GameCenter::OnKillBoss_5};
    const size_t killed = size_t(Progress::game().BossKilled);
    if (tally.IsNewBoss && killed <= std::size(Bosses)) Bosses[killed - 1]();
}

const Subscription connected[] = {
    LevelTally::onEnd().AddForever(CountLevel),
    ServiceHooks::Get().onSignIn.AddForever(GameCenter::Login),
    ServiceHooks::Get().onResourcesCollected.AddForever(GameCenter::OnResourcesCollect),
    ServiceHooks::Get().onBoxOpened.AddForever([] { GameCenter::OnOpenGiftBox(1); }),
    ServiceHooks::Get().onCarUpgraded.AddForever([] { GameCenter::OnUpgradeCar(1); }),
    Progress::Equipments::onAdded().AddForever([](auto&) { GameCenter::OnBuyGadget(1); }),
};

std::string NameOf(std::string_view id) { return Localizator::ByKey(id); }

const GameCenter::Achievement* Find(GameCenter::Ach ach) {
    for (const auto& achievement : GameCenter::achievements())
        if (achievement.Name == ach) return &achievement;
    return nullptr;
}
}

const std::vector<GameCenter::Achievement>& GameCenter::achievements() {
    static const std::vector<Achievement> all = {{Ach::Mechanic, 10},    {Ach::Senior_Mechanic, 100},
                                                 {Ach::Engineer, 5},     {Ach::Senior_Engineer, 15},
                                                 {Ach::Hunter, 100},     {Ach::Bomber, 500},
                                                 {Ach::Shooter, 200},    {Ach::Strongman, 1},
                                                 {Ach::Unstoppable, 1},  {Ach::Decuman, 1},
                                                 {Ach::Juggernaut, 1},   {Ach::Magnat, 1500},
                                                 {Ach::General, 50},     {Ach::Destroyer, 5000},
                                                 {Ach::Merciless, 25},   {Ach::Glutton, 150},
                                                 {Ach::Prospector, 80},  {Ach::Brave, 15},
                                                 {Ach::Champion, 84},    {Ach::Curious, 15},
                                                 {Ach::Berserker, 5000}, {Ach::Ninja, 1},
                                                 {Ach::Spaceman, 1}};
    return all;
}

namespace {
constexpr const char* SignInKey = "GP_SHOW_START";
constexpr int Failed = 1, Succeeded = 2;
}
bool GameCenter::IsSignInLikely() { return Preferences::GetInt(SignInKey, Succeeded) == Succeeded; }
void GameCenter::Login() {
    GameServices::SignIn([](bool ok) {
        Log::Info("The player {} signed in", ok ? "has" : "has not");
        Preferences::SetInt("GP_CONNENTED", 1);
        Preferences::SetInt(SignInKey, ok ? Succeeded : Failed);
        if (ok) CloudSaveManager::TryLoad();
    });
}

void GameCenter::ShowAchievements() {
    GameServices::ShowAchievements(Localizator::ByKey("ACHIEVEMENTS"), [](std::string_view id) {
        const std::string howTo = Localizator::ByKey(std::string(id) + "_INFO");
        return NameOf(id) + "\n" + TextDecorator::DecorateTagSize(TextDecorator::DecorateTagColor(howTo, "#A8CAC9"), 28);
    });
}
void GameCenter::ShowLeaderBoards() { GameServices::ShowLeaderboards(Localizator::ByKey("LEADERBOARDS"), NameOf); }

void GameCenter::SubmitScore_EnemiesKilled(int n) { GameServices::SubmitScore(EnemyKills, n); }
void GameCenter::SubmitScore_CivilsKilled(int n) { GameServices::SubmitScore(CivilKills, n); }
void GameCenter::SubmitScore_ResourcesCollected(int n) { GameServices::SubmitScore(ResourcesCollected, n); }
void GameCenter::SubmitScore_RubiesCollected(int n) { GameServices::SubmitScore(RubiesCollected, n); }

void GameCenter::CheckAchievement(Ach ach, int Value) {
    const Achievement* achievement = Find(ach);
    if (achievement && Value >= achievement->Value) GameServices::Unlock(achievement->Id());
}
void GameCenter::CheckAchievement_Increment(Ach ach, int Value) {
    if (const Achievement* achievement = Find(ach)) GameServices::AddSteps(achievement->Id(), Value);
}
