#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/scene/frame.h"
#include "engine/store/json.h"
#include "engine/store/xml.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/purchases.h"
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
#include "game/services/tarvolo_cloud_save_wrapper.h"
#include "tests/fuzz/fuzz.h"
#include "tests/game/data/campaign.h"
#include "tests/game/data/saved_game.h"

#include <gtest/gtest.h>

#include <regex>

namespace {
using CloudProgress = GameCloudSaveWrapper::CloudProgress;

/// Does what screens and levels do with a saved game.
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

/// Returns what the platform would store for a player who has done a bit of everything.
std::string MakeSave() {
    SavedGame::Start();
    Progress::identifiedGiftBoxesManager().Add(GiftBoxesConfig::GiftBox::GiftBox_Type::Big);
    Progress::slotsBoxUnlockingManager().FindFree()->InsertBox(1);
    Progress::premShop().TryAddProgressSpecOffer(Purchaser_v2::Type::Starter_Pack);
    UseEverything();
    return Xml::Write(CloudProgress(true));
}
}

/// Copies from the platform or the cloud server may contain any values.
TEST(ForeignSave, ValuesAreClampedToTheirRange) {
    const std::string good = MakeSave();
    const auto replace = [&](const std::string& what, const std::string& by) {
        SCOPED_TRACE(what + " by " + by);
        CloudProgress progress;
        std::string reason;
        ASSERT_TRUE(Xml::Read(std::regex_replace(good, std::regex(">" + what + "<"), ">" + by + "<"), progress, reason)) << reason;
        progress.ReplaceLocalSave();
        EXPECT_NO_THROW(SavedGame::Start());
        EXPECT_GE(Progress::game().AllStars(), 0);
        EXPECT_LE(Progress::game().AllStars(), 3 * CountLevels());
        EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(Progress::game().CurrentCarId));
        EXPECT_NO_THROW(UseEverything());
        EXPECT_NO_THROW(SavedGame::Start());
    };
    for (const char* number : {"-1", "0", "99", "2147483647", "-2147483648"}) replace("-?[0-9]+", number);
    for (const char* number : {"NaN", "INF", "-1E+30"}) replace("-?[0-9]+\\.[0-9]+", number);
    for (const char* value : {"99", "-1"}) replace("(?!true|false)[A-Za-z_]+", value); // names of enum values
}

TEST(ForeignSave, ContentOfANewerVersionIsSetAside) {
    MakeSave();
    auto& server = TarvoloCloudSaveWrapper::Instance();
    server.CloudDataSave(
        {.userSaveJson = R"({"game": {"Currency": 5, "CurrentCarId": 77, "someday": [1]}, "cars": {"List": [{"ID": 77, "Buyed": true}]},
        "levels": {"BoxOnLevel_Type": 77, "LastLoad_Level": 4},
        "identifiedGiftBoxesManeger": {"maxId": 3, "giftBoxes": [{"progressId": 1, "type": 99}, {"progressId": 2, "type": 1}]}})"});
    EXPECT_EQ(Progress::game().Currency, 5);
    EXPECT_EQ(Progress::levels().LastLoad_Level, 4);
    EXPECT_EQ(Progress::game().CurrentCarId, 0) << "the map behind the window still uses this car";
    EXPECT_TRUE(Progress::cars().GetIdsBuyedCar().empty());
    ASSERT_EQ(Progress::identifiedGiftBoxesManager().giftBoxes.size(), 1u) << "the other box is of an unknown kind";
    EXPECT_EQ(Progress::identifiedGiftBoxesManager().giftBoxes[0]->progressId, 2);
    EXPECT_NE(Preferences::GetText("newer boxes 0").find("<type>99</type>"), std::string::npos);
    EXPECT_THROW(server.CloudDataSave({.userSaveJson = R"({"game": {"Currency": "many"}})"}), std::runtime_error) << "a wrong type counts as damage";
    EXPECT_EQ(Progress::game().Currency, 5);
}

/// The platform stores XML, the cloud server JSON. Each sample is a single section.
TEST(Fuzz, SavedGames) {
    const std::string good = MakeSave();
    struct Sections : FieldVisitor {
        std::vector<std::string> samples;
        void Field(const char* name, void* value, const Type& type) override {
            std::string text = Xml::Write(type.inner(value), *type.item);
            text.erase(0, text.find('\n') + 1);
            text.replace(0, text.find_first_of(" >"), std::string("<") + name);
            text.replace(text.rfind("</") + 2, std::string::npos, std::string(name) + ">");
            if (text.size() < 20'000) samples.push_back("<CloudProgress>" + text + "</CloudProgress>");
            samples.push_back(Format(R"({"{}": {}})", name, Json::Write(type.inner(value), *type.item)));
        }
    } sections;
    CloudProgress(true).VisitFields(sections);
    const Progress::Sections::NewerThings things{Xml::Write(Progress::equipments()), Xml::Write(Progress::identifiedGiftBoxesManager()),
                                                 Xml::Write(Progress::cars())};
    sections.samples.push_back(Format(R"({"newerThings": {}})", Json::Write(things)));
    Fuzz(
        sections.samples,
        [&](const std::string& text) {
            Frame::Reset();
            Random::Seed(5);
            CloudProgress progress, before;
            std::string reason;
            Xml::Read(good, before, reason);
            before.ReplaceLocalSave();
            if (text.starts_with('<')) {
                Xml::Read(text, progress, reason);
                progress.ReplaceLocalSave();
            } else {
                try {
                    TarvoloCloudSaveWrapper::Instance().CloudDataSave({.userSaveJson = text});
                } catch (const std::runtime_error&) { // the saved game is rejected as a whole
                    return;
                }
            }
            SavedGame::Start();
            Expect(Progress::game().AllStars() >= 0 && Progress::cars().IsBuyedCarFromId(Progress::game().CurrentCarId),
                   "the player has no valid car");
            UseEverything();
            SavedGame::Start();
        },
        60);
}
