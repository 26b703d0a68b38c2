#pragma once

#include "engine/core/enums.h"

#include <initializer_list>
#include <string>
#include <vector>

/// Reports the player's progress to the platform: 23 achievements and four leaderboards.
class GameCenter {
public:
    CLASS_ENUM(Ach, none, Mechanic, Senior_Mechanic, Engineer, Senior_Engineer, Hunter, Bomber, Shooter, Strongman, Unstoppable, Decuman, Juggernaut,
               Magnat, General, Destroyer, Merciless, Glutton, Prospector, Brave, Champion, Curious, Berserker, Ninja, Spaceman)

    struct Achievement {
        Ach Name;
        int Value; ///< lowest value at which `CheckAchievement` unlocks it

        std::string Id() const { return "ach_" + EnumName(Name); }
    };
    static const std::vector<Achievement>& achievements();

    /// Signs the player in, in the background.
    static void Login();
    /// Whether the last sign-in succeeded, or none has been attempted yet.
    static bool IsSignInLikely();

    static void ShowAchievements();
    static void ShowLeaderBoards();

    static void SubmitScore_EnemiesKilled(int n);
    static void SubmitScore_CivilsKilled(int n);
    static void SubmitScore_ResourcesCollected(int n);
    static void SubmitScore_RubiesCollected(int n);

    /// Unlocks the achievement if `Value` is high enough.
    static void CheckAchievement(Ach ach, int Value);
    /// Adds `Value` steps to the achievement. The platform unlocks it after enough steps.
    static void CheckAchievement_Increment(Ach ach, int Value);

    static void OnKillBoss_1() { CheckAchievement(Ach::Strongman, 1); }
    static void OnKillBoss_2() { CheckAchievement(Ach::Unstoppable, 1); }
    static void OnKillBoss_3() { CheckAchievement(Ach::Decuman, 1); }
    static void OnKillBoss_4() { CheckAchievement(Ach::Juggernaut, 1); }
    static void OnKillBoss_5() { CheckAchievement(Ach::Ninja, 1); }
    static void SpaceMan() { CheckAchievement(Ach::Spaceman, 1); }

    static void OnCivilKilled(int v) { Increment({Ach::Merciless, Ach::Glutton}, v); }
    static void OnEnemyKilled(int v) { Increment({Ach::Berserker}, v); }
    static void OnEnemyKilled_ByMegaBite(int v) { Increment({Ach::Hunter}, v); }
    static void OnEnemyKilled_ByBombs(int v) { Increment({Ach::Bomber}, v); }
    static void OnEnemyKilled_ByGuns(int v) { Increment({Ach::Shooter}, v); }
    static void OnDestruct(int v) { Increment({Ach::Destroyer}, v); }
    static void OnUpgradeCar(int v) { Increment({Ach::Mechanic, Ach::Senior_Mechanic}, v); }
    static void OnBuyGadget(int v) { Increment({Ach::Engineer, Ach::Senior_Engineer}, v); }
    static void OnOpenGiftBox(int v) { Increment({Ach::Prospector}, v); }
    static void OnResourcesCollect(int v) { Increment({Ach::Magnat}, v); }
    static void OnAddStars(int v) { Increment({Ach::General, Ach::Champion}, v); }
    static void OnCompleteWeeklyMission(int v) { Increment({Ach::Brave}, v); }
    static void OnSecretPlace_Open(int v) { Increment({Ach::Curious}, v); }

private:
    static void Increment(std::initializer_list<Ach> all, int steps) {
        for (const Ach ach : all) CheckAchievement_Increment(ach, steps);
    }
};
