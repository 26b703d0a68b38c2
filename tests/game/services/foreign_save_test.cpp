#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/scene/frame.h"
#include "engine/store/xml.h"
#include "game/contracts/outside.h"
#include "game/data/player_models.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/library.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/reconcile.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/weekly.h"
#include "game/data/purchaser.h"
#include "game/services/game_cloud_save_wrapper.h"

#include <gtest/gtest.h>

#include <regex>

namespace {
using CloudProgress = GameCloudSaveWrapper::CloudProgress;

void Start() {
    Progress::Game::ModifyProgressByConfigs();
    CheckValidBuyedCar_Bug();
    CheckValidProgress_CarsUpgrades();
    CheckValidProgress_CinematicsCount();
    CheckValidProgressOffers();
    AdaptProgressToNewVersion::Do();
    ModifierProgressForTutorial::Modify();
}

/// What screens and levels do with a saved game.
void UseEverything() {
    Progress::game().AllStars();
    Progress::game().VIP_Check();
    for (const auto& pack : LevelsConfig::Instance().Packs)
        for (const auto& level : pack.Levels) Progress::levels().IsUnlockedLevel(pack.Pack, level.Level);
    Progress::levels().TryGenerateGiftBoxOnLevel();
    Progress::levels().ChangeToNextRewards_OnRestartDailyBonus();
    for (const auto& car : Progress::cars().List) {
        const ProgressPlayerModel model(Teams::Team_1, *car, Progress::equipments());
        model.EquipmentsSlots();
        car->Upgrade();
    }
    for (const auto& item : Progress::equipments().GetAllElems()) item->VisualizeTier();
    for (const auto& slot : Progress::slotsBoxUnlockingManager().slots) {
        slot->ProgressUnlockingNormalized();
        slot->CheckUnlocking(true);
    }
    PremiumShopGoods::TryReloadItems();
    PremiumShopGoods::GetSpecOffersInPremShopVisualized();
    PremiumShopGoods::CheckSpecialOffers();
    Purchaser_v2::EnrollmentItemToProgress(Purchaser_v2::Type::VIP);
    Purchaser_v2::EnrollmentItemToProgress(Purchaser_v2::Type::Rubies5);
    if (const auto league = Progress::arena().CurrentLeague()) league->GenerateNewUsers(GameClock::Now());
    Progress::cinema().CheckProgress();
    if (Progress::weeklyMission().IsReInit_Week()) Progress::weeklyMission().StartNewWeek();
    Progress::Save();
}
}

/// The platform's copy and the cloud server's may hold anything.
TEST(ForeignSave, AnyNumberIsBroughtIntoItsRange) {
    Random::Seed(5);
    Frame::Reset();
    Start();
    Progress::identifiedGiftBoxesManager().Add(GiftBoxesConfig::GiftBox::GiftBox_Type::Big);
    Progress::slotsBoxUnlockingManager().FindFree()->InsertBox(1);
    Progress::premShop().TryAddProgressSpecOffer(Purchaser_v2::Type::Starter_Pack);
    UseEverything();
    const std::string good = Xml::Write(CloudProgress(true));
    const auto replace = [&](const std::string& what, const std::string& by) {
        SCOPED_TRACE(what + " by " + by);
        CloudProgress progress;
        std::string reason;
        ASSERT_TRUE(Xml::Read(std::regex_replace(good, std::regex(">" + what + "<"), ">" + by + "<"), progress, reason)) << reason;
        progress.ReplaceLocalSave();
        EXPECT_NO_THROW(Start());
        EXPECT_GE(Progress::game().AllStars(), 0);
        EXPECT_LE(Progress::game().AllStars(), 3 * 35);
        EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(Progress::game().CurrentCarId));
        EXPECT_NO_THROW(UseEverything());
        EXPECT_NO_THROW(Start());
    };
    for (const char* number : {"-1", "0", "99", "2147483647", "-2147483648"}) replace("-?[0-9]+", number);
    for (const char* number : {"NaN", "INF", "-1E+30"}) replace("-?[0-9]+\\.[0-9]+", number);
    for (const char* value : {"99", "-1"}) replace("(?!true|false)[A-Za-z_]+", value); // kinds of things
    Frame::Reset();
}
