#include "engine/app/app.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/store/xml.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/missions.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/block_levels.h"
#include "game/data/config/enemies.h"
#include "game/data/config/equipment_tables.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/leagues.h"
#include "game/data/player_models.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/library.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/repair.h"
#include "game/data/progress/shop.h"
#include "game/data/progress/transaction.h"
#include "game/data/progress/weekly.h"
#include "game/data/purchaser.h"
#include "tests/game/data/campaign.h"
#include "tests/game/data/saved_game.h"

#include <csignal>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

namespace {
using Kind = EquipmentType;
using Box = GiftBoxesConfig::GiftBox::GiftBox_Type;
using Sku = Contracts::Purchaser_v2::Type;

TEST_F(SavedGame, StoresEachSectionAsItsOwnDocument) {
    Preferences::SetText("Progress+PremiumShop+p_premShop", R"(<?xml version="1.0" encoding="utf-8"?>
<PremiumShop>
  <Unknown>1</Unknown>
  <StartTime>2024-05-01T12:30:15.25Z</StartTime>
  <Resources_CommonItems><CommonItem><ID>3</ID><Buyed>true</Buyed></CommonItem></Resources_CommonItems>
  <cardsPremiumItemsIndexes><int>2</int></cardsPremiumItemsIndexes>
  <buyedSkus><Type>Starter_Pack</Type></buyedSkus>
</PremiumShop>)");
    Preferences::SetText("Progress+Game+p_game",
                         "<Game><weightedProbability><weightedProbabilitiesDatas><Data><type>Alloy</type>"
                         "<DynamicWeightedProbability>1.5</DynamicWeightedProbability></Data></weightedProbabilitiesDatas></weightedProbability>"
                         "<Currency>25</Currency><GiftBoxes><GiftBox_Type>Big</GiftBox_Type></GiftBoxes></Game>");
    Preferences::SetText("Progress+Cars+p_cars", "<Cars><List><Car><ID>many</ID></Car></List></Cars>");
    Preferences::SetText("Progress+User+_user", "<User><name>  </name></User>");

    EXPECT_EQ(Progress::premShop().Resources_CommonItems.at(0)->Buyed, true);
    EXPECT_TRUE(Progress::premShop().IsBuyedBySku(Sku::Starter_Pack));
    EXPECT_EQ(Progress::premShop().specOffer_smallIcon_lastIndex, -1);
    EXPECT_EQ(Progress::game().Currency, 25);
    EXPECT_EQ(Progress::game().GiftBoxes, std::vector{Box::Big});
    EXPECT_FLOAT_EQ(Progress::game().weightedProbability.GetDataByType(AbstractReward::Weight::Alloy)->GetDynamicWeightedProbability(), 1);
    EXPECT_TRUE(Progress::cars().List.empty());
    EXPECT_EQ(Progress::user().name, "  ");
    EXPECT_EQ(Progress::instance().curProgressSelected, 0);

    Progress::Save();
    EXPECT_EQ(Preferences::GetText("Progress+Cars+p_cars.bad"), "<Cars><List><Car><ID>many</ID></Car></List></Cars>");
    const std::string shop = Preferences::GetText("Progress+PremiumShop+p_premShop");
    EXPECT_EQ(shop.find(R"(<?xml version="1.0" encoding="utf-8"?>
<PremiumShop xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xmlns:xsd="http://www.w3.org/2001/XMLSchema">
  <StartTime>2024-05-01T12:30:15.25Z</StartTime>
  <TakeFreeResourcesBox>0001-01-01T00:00:00</TakeFreeResourcesBox>
  <FreeResources_Buyed>false</FreeResources_Buyed>)"),
              0u)
        << shop;
    EXPECT_NE(shop.find("  <Cards_CommonItems />\n  <cardsPremiumItemsIndexes>\n    <int>2</int>\n"), std::string::npos) << shop;
    EXPECT_NE(Preferences::GetText("System.Int32+curProgressSelected").find("<int>0</int>"), std::string::npos);
    EXPECT_NE(Preferences::GetText("Progress+Settings+p_settings").find("<ResolutionDevice />"), std::string::npos);
}

TEST_F(SavedGame, SlotsAreSeparateAndAResetKeepsTheCurrentOne) {
    Progress::game().Currency = 5;
    Progress::instance().ChangeProgress(2);
    EXPECT_EQ(Progress::game().Currency, 0);
    Progress::game().Currency = 9;
    Progress::ResetProgress();
    EXPECT_EQ(Progress::instance().curProgressSelected, 2);
    Progress::game().Alloy = 3;
    Progress::game(Progress::sections().game); // saves only this section, at once
    EXPECT_NE(Preferences::GetText("2Progress+Game+p_game").find("<Alloy>3</Alloy>"), std::string::npos);
    EXPECT_FALSE(Preferences::Has("2Progress+Cars+p_cars"));
    Restart();
    EXPECT_EQ(Progress::game().Currency, 5);
}

TEST_F(SavedGame, SurvivesBeingKilledWhileItSaves) {
    Start();
    Progress::Save();
    Restart();
    const auto file = Files::Data() / "preferences";
    for (int round = 0; round < 12; ++round) {
        const auto before = std::filesystem::last_write_time(file);
        const pid_t child = fork();
        if (child == 0) {
            for (int i = 1;; ++i) {
                Progress::game().Currency = Progress::game().Alloy = i;
                Progress::Save();
                Preferences::Flush();
            }
        }
        for (int wait = 0; std::filesystem::last_write_time(file) == before && wait < 20'000; ++wait) usleep(500);
        usleep(useconds_t(1000 * round)); // the kill hits a save at a different point each time
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        Preferences::Reload();
        EXPECT_GT(Progress::game().Currency, 0);
        EXPECT_EQ(Progress::game().Currency, Progress::game().Alloy);
        EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(0));
        Restart();
    }
}

TEST_F(SavedGame, KillingTheGameLosesOnlySecondsAndNoTransaction) {
    const auto kill = [] {
        Preferences::Reload(); // drops whatever isn't on the disk
        Frame::Reset();
    };
    Start();
    Progress::Save(); // the next automatic save is some seconds away
    {
        const Transaction transaction;
        Progress::game().Currency = 7;
    }
    Frame::Advance(0.02f);
    kill();
    EXPECT_EQ(Progress::game().Currency, 7);
    Progress::game().Alloy = 5;
    for (int i = 0; i < 90; ++i) Frame::Advance(0.1f);
    kill();
    EXPECT_EQ(Progress::game().Alloy, 5);

    const int tickets = Progress::arena().tickets.count;
    App::Run({.scene = "flat", .script = "wait 0.1; cheat +1 Ticket", .headless = true}); // quits after the script
    kill();
    EXPECT_EQ(Progress::arena().tickets.count, tickets + 1);
}

TEST_F(SavedGame, ADamagedFileLosesOnlyItsUnreadableParts) {
    Start();
    for (const int id : {1, 2, 3}) Progress::cars().ReturnCar(id)->Buyed = true;
    for (const Kind kind : {Kind::Bomb, Kind::Drone, Kind::Gadget, Kind::Ram, Kind::Turret})
        for (int tier = 1; tier < 5; ++tier) Progress::equipments().Add(kind, 1, tier);
    for (int level = 1; level < 8; ++level) Win(1, level, 3);
    Progress::game().Currency = 1234;
    Progress::Save();
    Preferences::Flush();
    Win(2, 1, 2);
    Progress::game().Currency = 2345;
    Progress::Save();
    Preferences::Flush();
    const auto file = Files::Data() / "preferences", last = Files::Data() / "preferences.last";
    const std::string whole = *Files::Read(file), before = *Files::Read(last);
    const size_t items = Progress::equipments()._elems.size();

    Log::SetPrintLevel(Log::Level(3));
    std::mt19937 rng(5);
    const auto draw = [&](size_t most) { return size_t(rng() % most); };
    for (int round = 0; round < 200; ++round) {
        SCOPED_TRACE(round);
        std::string text = whole;
        const size_t at = draw(text.size());
        switch (round % 4) {
        case 0: text[at] = char(text[at] ^ (1 << draw(8))); break;
        case 1: text.erase(at, draw(200)); break;
        case 2: text.resize(at); break;
        case 3: std::fill_n(text.begin() + std::ptrdiff_t(at), std::min(text.size() - at, size_t(512)), '\0'); break;
        }
        const bool hasLast = round % 8 < 4;
        Files::Write(file, text);
        if (hasLast) Files::Write(last, before);
        else std::filesystem::remove(last);
        Frame::Reset();
        Preferences::Reload();
        Start();
        Progress::Save();
        Restart();
        Start();
        const auto& game = Progress::game();
        if (hasLast) {
            EXPECT_TRUE(game.Currency == 1234 || game.Currency == 2345) << game.Currency;
            EXPECT_EQ(Progress::equipments()._elems.size(), items);
            EXPECT_GE(game.AllStars(), 21);
            EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(2));
        } else if (round % 4 != 2) { // only one spot is damaged, so nearly everything is left
            const int lost = (game.Currency != 2345) + (Progress::equipments()._elems.size() + 1 < items) + (game.AllStars() < 20);
            EXPECT_LE(lost, round % 4 == 3 ? 2 : 1) << "the damage may span two entries";
        }
        std::error_code error;
        for (const auto& entry : std::filesystem::directory_iterator(Files::Data()))
            if (entry.path().filename().string().starts_with("preferences.damaged")) std::filesystem::remove(entry, error);
    }
}

TEST_F(SavedGame, DuplicateRecordsAreRemoved) {
    Start();
    auto& packs = Progress::levels().Packs;
    packs.push_back(std::make_shared<Progress::Levels::PackClass>(*packs[1]));
    packs.back()->Levels.push_back(packs.back()->Levels.front());
    packs[1]->Levels.push_back(std::make_shared<Progress::Levels::LevelClass>(*packs[1]->Levels.front()));
    const auto count = packs.size() - 1, levels = packs[1]->Levels.size() - 1;
    Progress::Save();
    Restart();
    Start();
    EXPECT_EQ(Progress::levels().Packs.size(), count);
    EXPECT_EQ(Progress::levels().Packs[1]->Levels.size(), levels);
}

TEST_F(SavedGame, InvalidIdsAreRepairedWithoutOtherLosses) {
    Start();
    auto& items = Progress::equipments();
    for (const int id : {7, 7, -1}) items.Add(Kind::Drone, 1)->progressElemID = id; // -1 stands for an empty slot
    auto& boxes = Progress::identifiedGiftBoxesManager();
    items.Add(Kind::Drone, 99); // a drone that doesn't exist
    for (const Box kind : {Box::Silver, Box::Silver, Box::none}) boxes.Add(kind);
    boxes.giftBoxes[1]->progressId = 1;
    auto& slots = Progress::slotsBoxUnlockingManager().slots;
    slots[1]->progressId = 3;
    Progress::game().RocketParts[0]->ID = 99;
    Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate = true;
    Progress::libraryProgressManager().itemsEnemy[0]->id = 99;
    Progress::cars().ReturnCar(0)->bombsSlots[0]->Equip(7);
    Progress::cars().ReturnCar(7)->gadgetsSlots[1]->slotID = 0;
    Start();

    std::set<int> ids;
    for (const auto& item : items.GetAllElems()) ids.insert(item->progressElemID);
    EXPECT_EQ(ids.size(), 4u);
    EXPECT_GE(*ids.begin(), 0);
    EXPECT_GT(items._maxId, *ids.rbegin());
    ASSERT_EQ(boxes.giftBoxes.size(), 2u);
    EXPECT_NE(boxes.giftBoxes[0]->progressId, boxes.giftBoxes[1]->progressId);
    EXPECT_EQ(slots.size(), SlotsForUnlockingBoxesConfig::Instance().slots.size());
    EXPECT_TRUE(Progress::slotsBoxUnlockingManager().FindById(1));
    EXPECT_TRUE(Progress::game().GetRocketPart(1)->IsFound) << "counts as found, as no level holds it any more";
    for (const auto& part : Progress::game().RocketParts) part->IsInstalled = part->ID <= 5;
    EXPECT_TRUE(Progress::game().IsRocketRestored());
    for (const auto& enemy : EnemiesConfig::Instance().enemiesData)
        EXPECT_TRUE(Progress::LibraryProgress::FinditemForId(Progress::libraryProgressManager().itemsEnemy, enemy.id)) << enemy.name;
    EXPECT_FALSE(Progress::cars().ReturnCar(0)->bombsSlots[0]->IsBusy()) << "a bomb slot can't hold a drone";
    EXPECT_TRUE(Progress::cars().ReturnCar(7)->GetSlotBy(Kind::Gadget, 1));
}

/// The player's account may hold an intact copy, which the damaged game would replace.
TEST_F(SavedGame, LossesAreReportedAgainAfterARestart) {
    Start();
    Progress::Save();
    Preferences::SetText("Progress+Cars+p_cars", "<Cars");
    for (int i = 0; i < 2; ++i) {
        Restart();
        Start();
        EXPECT_EQ(Progress::instance().losses.partly, std::vector<std::string>{"Cars"});
        Progress::Save();
    }
}

/// As on two computers that share a folder, one of them with an older version.
TEST_F(SavedGame, ContentOfANewerVersionIsKeptForIt) {
    constexpr int NewCar = 77, OtherNewCar = 78;
    Start();
    Progress::equipments().Add(Kind::Bomb, 9, 2);
    const int saw = Progress::equipments().Add(Kind::Drone, 1)->progressElemID;
    auto& boxes = Progress::identifiedGiftBoxesManager();
    boxes.Add(Box::Platinum);
    ASSERT_TRUE(Progress::slotsBoxUnlockingManager().FindFree()->InsertBox(boxes.maxId));
    Progress::Save();
    const auto add = [](const std::string& entry, const std::string& end, const std::string& record) {
        std::string text = Preferences::GetText(entry);
        text.insert(text.find(end), record);
        Preferences::SetText(entry, text);
    };
    add("Progress+Cars+p_cars", "</List>",
        Format("<Car><ID>{}</ID><Buyed>true</Buyed><ActiveLevel_Upgrade>3</ActiveLevel_Upgrade><dronesSlots><SlotData><isUnlocked>true</isUnlocked>"
               "<progressElemID>{}</progressElemID></SlotData></dronesSlots></Car><Car><ID>{}</ID></Car>",
               NewCar, saw, OtherNewCar));
    add("Progress+IdentifiedGiftBoxesManeger+_identifiedGiftBoxesManager", "</giftBoxes>",
        "<GiftBox><progressId>50</progressId><type>Diamond</type></GiftBox>");

    std::erase_if(Bombs_Config::Instance().Bombs, [](const auto& bomb) { return bomb.ID == 9; });
    std::erase_if(GiftBoxesConfig::Instance().GiftBoxes, [](const auto& box) { return box.GiftBoxType == Box::Platinum; });
    for (int i = 0; i < 2; ++i) {
        Restart();
        Start();
        EXPECT_TRUE(Progress::instance().losses.IsEmpty());
        EXPECT_TRUE(HasUnknownContent());
        EXPECT_FALSE(Progress::equipments().IsExist(Kind::Bomb, 9));
        EXPECT_FALSE(Progress::cars().IsBuyedCarFromId(NewCar));
        EXPECT_TRUE(Progress::identifiedGiftBoxesManager().giftBoxes.empty());
        EXPECT_TRUE(Progress::slotsBoxUnlockingManager().FindFree());
        const auto car = Progress::cars().ReturnCar(0);
        car->GetSlotBy(Kind::Drone, 0)->Equip(saw); // the saw drone is free, as this version doesn't know the car that carries it
        Progress::Save();
    }

    Configs::Reload();
    auto& cars = CarsData::Instance().Cars;
    cars.push_back(*CarsData::Instance().GetCarData(int(Cars::MAX)));
    cars.back().ID = NewCar;
    auto& ladders = CarsUpgrades::Instance().Cars;
    ladders.push_back(*CarsUpgrades::Instance().GetCarUpgrades(int(Cars::MAX)));
    ladders.back().ID = NewCar;
    for (int i = 0; i < 2; ++i) {
        Restart();
        Start();
        Progress::Save();
        const auto back = Progress::equipments().GetElemsBy(Kind::Bomb, 9);
        ASSERT_EQ(back.size(), 1u);
        EXPECT_EQ(back[0]->tier, 2);
        EXPECT_TRUE(Progress::cars().IsBuyedCarFromId(NewCar));
        EXPECT_EQ(Progress::cars().ReturnCar(NewCar)->ActiveLevel_Upgrade, 3);
        EXPECT_FALSE(Progress::cars().ReturnCar(NewCar)->GetSlotBy(Kind::Drone, 0)->IsBusy()) << "the drone is on another car now";
        ASSERT_EQ(Progress::identifiedGiftBoxesManager().giftBoxes.size(), 1u);
        EXPECT_EQ(Progress::identifiedGiftBoxesManager().giftBoxes[0]->type, Box::Platinum);
        EXPECT_TRUE(HasUnknownContent()) << "a box of an unknown kind";
        EXPECT_NE(Preferences::GetText("newer boxes 0").find("<type>Diamond</type>"), std::string::npos);
    }
    Progress::ResetProgress();
    EXPECT_FALSE(HasUnknownContent()) << "a reset removes everything";
}

TEST_F(SavedGame, CorrectingAClockThatWasAheadBlocksNothing) {
    Start();
    AdvanceHours(24 * 365 * 10.0);
    Start();
    Purchaser_v2::EnrollmentItemToProgress(Purchaser_v2::Type::VIP);
    AdvanceHours(24);
    Progress::weeklyMission().StartNewWeek();
    Progress::cinema().CheckProgress();
    Progress::premShop().StartTime = GameClock::Now();
    auto& ticket = Progress::arena().tickets.dateTimeToNext;
    const int minutes = GameConstants::Instance().minutesToNextTicket;
    ticket = GameClock::Now().AddMinutes(minutes);
    AdvanceHours(-24 * 365 * 10.0);
    Start();
    const DateTime now = GameClock::Now();
    EXPECT_EQ(Progress::weeklyMission().TimeStart_Week, now);
    EXPECT_EQ(Progress::cinema().StartTime, now);
    EXPECT_EQ(Progress::premShop().StartTime, now);
    EXPECT_EQ(ticket, now.AddMinutes(minutes));
    EXPECT_EQ(Progress::premShop().GetItemVisual_SpecOfferByType(Purchaser_v2::Type::VIP)->dateTimeTurnOff, Progress::game().VIP_End());

    ticket = now.AddHours(3).AddMinutes(minutes); // as after an arena match that was played with the clock ahead
    FixFutureDates();
    EXPECT_EQ(ticket, now.AddMinutes(minutes));
}

/// A clock may be hours ahead until the network corrects it: if two operating systems share a computer, one may misread the other's
/// time zone.
TEST_F(SavedGame, CorrectingTheClockKeepsDatesAtMidnight) {
    Start();
    const DateTime midnight = GameClock::Now().Date().AddDays(1);
    const auto league = Progress::arena().CurrentLeague();
    league->dateTimeEndLeague = midnight;
    for (const double hours : {2.0, 15.0, 24 * 400.0}) {
        AdvanceHours(hours);
        Progress::cinema().StartTime = GameClock::Now();
        Progress::game().TimeLastCollected_DailyBonus = GameClock::Now().Date();
        AdvanceHours(-hours);
        FixFutureDates();
        EXPECT_EQ(league->dateTimeEndLeague, midnight) << hours;
        EXPECT_EQ(Progress::game().TimeLastCollected_DailyBonus, midnight.AddDays(-1)) << hours;
    }
    AdvanceHours(-24); // the clock may be behind, too
    FixFutureDates();
    EXPECT_EQ(league->dateTimeEndLeague, midnight);
}

/// Computers without a clock battery start in 1970 until the network sets the time.
TEST_F(SavedGame, AClockThatStartsIn1970EndsNothing) {
    Start();
    Progress::weeklyMission().StartNewWeek();
    const DateTime now = GameClock::Now(), week = Progress::weeklyMission().TimeStart_Week;
    const auto league = Progress::arena().CurrentLeague();
    league->dateTimeEndLeague = now.Date().AddDays(1);
    GameClock::Value() = DateTime(1970, 1, 1, 0, 1, 0, DateTime::Kind::Utc);
    Start();
    GameClock::Value() = now.AddMinutes(5);
    Start();
    EXPECT_EQ(Progress::weeklyMission().TimeStart_Week, week);
    EXPECT_EQ(league->dateTimeEndLeague, now.Date().AddDays(1));
}

TEST_F(SavedGame, TheFirstStartFillsInDefaultsAndTheSecondChangesNothing) {
    Start();
    EXPECT_FALSE(Progress::levels().GetLevel(1, 1)->Locked);
    EXPECT_TRUE(Progress::levels().GetLevel(1, 2)->Locked);
    EXPECT_EQ(Progress::levels().GetLevel(1, 2)->stages.size(), 3u);
    EXPECT_EQ(Progress::cars().GetIdsBuyedCar(), std::vector{0});
    const auto bomb = Progress::equipments().GetElemBy(Kind::Bomb, 1);
    ASSERT_TRUE(bomb);
    EXPECT_FALSE(bomb->isNew);
    EXPECT_TRUE(Progress::cars().ReturnCar(0)->IsEquipped(*bomb));
    EXPECT_EQ(Progress::game().DailyBonusArrs_Indexes.size(), 7u);
    EXPECT_EQ(Progress::game().RocketParts.size(), 5u);
    EXPECT_EQ(Progress::game().weightedProbability.weightedProbabilitiesDatas.size(), 7u);
    EXPECT_TRUE(Progress::slotsBoxUnlockingManager().FindFree());
    EXPECT_TRUE(Progress::tutorial().IsCompleted());
    EXPECT_TRUE(Progress::arena().CurrentLeague());
    EXPECT_TRUE(Progress::user().GetAvaById(0)->isUnlocked);

    Progress::Save();
    const std::string before = All();
    Start();
    Progress::Save();
    EXPECT_EQ(All(), before);

    Progress::cars().List.clear(); // as after damage
    Progress::Save();
    Restart();
    Start();
    EXPECT_TRUE(Progress::cars().ReturnCar(0)->IsEquipped(*Progress::equipments().GetElemBy(Kind::Bomb, 1)));
}

TEST_F(SavedGame, OldSavesAreBroughtUpToDate) {
    Start();
    Progress::game().GiftBoxes = {Box::Golden, Box::Silver};
    auto old = std::make_shared<Progress::Gadgets::Gadget>();
    old->Buyed = true;
    old->Section = 1;
    old->ID = 3;
    Progress::gadgets().List.push_back(old);
    Progress::levels().GetLevel(1, 1)->StageCurrent = 3;
    Progress::levels().GetLevel(1, 2)->StageCurrent = 2;
    auto lost = std::make_shared<Progress::Levels::LevelClass>();
    lost->Level = 77;
    Progress::levels().GetPack(1)->Levels.push_back(lost);
    Progress::levels().LastLoad_Pack = 9;
    Progress::equipments().GetElemBy(Kind::Bomb, 1)->tier = 99;
    Start();
    const auto& boxes = Progress::identifiedGiftBoxesManager().giftBoxes;
    ASSERT_EQ(boxes.size(), 2u);
    EXPECT_EQ(boxes[0]->type, Box::Golden);
    EXPECT_EQ(Progress::equipments().GetElemsBy(Kind::Turret, 3).size(), 1u);
    const auto done = Progress::levels().GetLevel(1, 1), begun = Progress::levels().GetLevel(1, 2);
    EXPECT_TRUE(done->Complate);
    EXPECT_EQ(done->StarsCurrent, 3);
    EXPECT_EQ(done->StageMax, 2);
    EXPECT_EQ(begun->StarsCurrent, 2);
    EXPECT_TRUE(begun->stages[1]->missions[0]->IsWinned());
    EXPECT_FALSE(begun->stages[2]->missions[0]->IsWinned());
    EXPECT_FALSE(Progress::levels().GetLevel(1, 3)->Locked);
    EXPECT_EQ(std::ranges::count(Progress::levels().GetPack(1)->Levels, lost), 0);
    EXPECT_EQ(Progress::levels().LastLoad_Pack, 1);
    EXPECT_EQ(Progress::equipments().GetElemBy(Kind::Bomb, 1)->tier, 5);
}

TEST_F(SavedGame, TheCampaignCanBePlayedToItsEnd) {
    Start();
    Progress::Game& game = Progress::game();
    auto& config = LevelsConfig::Instance();
    for (const auto& [stars, hasKeys] : {std::pair{2, false}, {3, false}, {3, true}}) {
        EXPECT_EQ(Progress::levels().GetLevel(3, 8)->Complate, hasKeys) << "levels locked by keys are optional";
        for (bool moved = true; moved;) {
            moved = false;
            for (const auto& block : Progress::levels().LockedBlocks)
                if (!block->IsUnlocked && BlockLevels::Instance().GetCanByuBlockById(block->ID)) moved = block->IsUnlocked = true;
            for (const auto& pack : config.Packs)
                for (const auto& level : pack.Levels) {
                    const auto saved = Progress::levels().GetLevel(pack.Pack, level.Level);
                    if (level.type == LevelsConfig::LevelClass::Types::Arena || saved->StarsCurrent >= stars || pack.Pack == 0) continue;
                    if (hasKeys) saved->IsUnlockedByKey = true;
                    if (!Progress::levels().IsUnlockedLevel(pack.Pack, level.Level)) continue;
                    Win(pack.Pack, level.Level, stars);
                    for (int i = 0; i < stars; ++i)
                        for (const auto& reward : level.Stages.at(size_t(2 - i)).Missions[0].uniqueWinRewards.Items())
                            if (reward.Current.Is<ResourcesType>())
                                game.IncreaseResourceByType(reward.Current.As<ResourcesType>(), reward.value.quantity);
                    moved = true;
                }
        }
    }
    EXPECT_EQ(game.AllStars(), CountLevels() * 3);
    EXPECT_TRUE(game.IsUnlockedCinemaOnMap());
}

TEST_F(SavedGame, AWonLevelCountsOnceAndOpensTheNext) {
    Start();
    std::vector<float> reported;
    Tracked owner;
    ServiceHooks::Get().onWeeklyAction.Add(owner, [&](auto, float value) { reported.push_back(value); });
    const auto level = Progress::levels().GetLevel(1, 1);
    bool all = false, added = false;
    level->SetCompleteCurrentStage(2, all, added);
    EXPECT_FALSE(all);
    EXPECT_TRUE(added);
    EXPECT_EQ(level->StageCurrent, 2);
    EXPECT_TRUE(Progress::levels().IsUnlockedLevel(1, 2));
    level->SetCompleteCurrentStage(1, all, added);
    EXPECT_EQ(level->StarsCurrent, 2) << "a worse result takes no stars away";
    level->SetCompleteCurrentStage(3, all, added);
    EXPECT_TRUE(all);
    EXPECT_EQ(level->StageMax, 3);
    EXPECT_EQ(level->StageCurrent, 0);
    EXPECT_EQ(reported, (std::vector<float>{2, -1, 1}));
    const auto tutorial = Progress::levels().GetLevel(0, 0);
    tutorial->SetCompleteCurrentStage(3, all, added);
    EXPECT_EQ(tutorial->StarsCurrent, 0);
    EXPECT_FALSE(added);
}

TEST_F(SavedGame, AGiftBoxOnTheMapExpiresAndReappearsElsewhere) {
    Start();
    auto& levels = Progress::levels();
    EXPECT_FALSE(levels.TryGenerateGiftBoxOnLevel()) << "boxes appear only on levels that were won";
    for (int level = 1; level <= 4; ++level) Win(1, level, 3);
    levels.LastLoad_Pack = 1;
    levels.LastLoad_Level = 4; // where the player's car is on the map
    Progress::identifiedGiftBoxesManager().Add(Box::Bronze);
    const double stays = LevelsConfig::Instance().BoxOnMap_LifeTime_Hour, pause = LevelsConfig::Instance().BoxOnMap_ToNext_Hour;
    for (int time = 0, last = levels.LastLoad_Level; time < 10; ++time) {
        ASSERT_TRUE(levels.TryGenerateGiftBoxOnLevel());
        const int place = levels.BoxOnLevel_Level;
        EXPECT_TRUE(place >= 1 && place <= 3 && place != last) << place << " after " << last;
        last = place;
        AdvanceHours(stays - 0.1);
        EXPECT_TRUE(levels.TryGenerateGiftBoxOnLevel());
        EXPECT_EQ(levels.BoxOnLevel_Level, place);
        for (const double hours : {0.2, pause - 0.2}) {
            AdvanceHours(hours);
            EXPECT_FALSE(levels.TryGenerateGiftBoxOnLevel());
        }
        AdvanceHours(0.2);
    }
    ASSERT_TRUE(levels.TryGenerateGiftBoxOnLevel());
    Progress::identifiedGiftBoxesManager().RemoveById(1);
    levels.BoxOnLevel_Active = false;
    EXPECT_FALSE(levels.TryGenerateGiftBoxOnLevel()) << "the wait isn't shorter for players without boxes";
    const int before = std::exchange(LevelsConfig::Instance().GiftBoxCount_MastActivateOnMap, 1);
    EXPECT_TRUE(levels.TryGenerateGiftBoxOnLevel()) << "unless the configuration says so";
    LevelsConfig::Instance().GiftBoxCount_MastActivateOnMap = before;
}

TEST_F(SavedGame, GiftBoxesOpenAfterTheirWaitingTime) {
    Start();
    auto& boxes = Progress::identifiedGiftBoxesManager();
    for (int i = 0; i < 5; ++i) boxes.Add(Box::Bronze);
    const auto slot = Progress::slotsBoxUnlockingManager().FindFree();
    ASSERT_TRUE(slot);
    for (const auto& [box, seconds] : std::vector<std::pair<int, int>>{{1, 10}, {2, 60}, {3, 300}, {4, 900}}) {
        slot->InsertBox(box);
        EXPECT_EQ((slot->endTimeToUnlocked - slot->startTimeToUnlocking).TotalSeconds(), seconds);
        EXPECT_EQ(Progress::GetNotUnlockingBoxes().size(), size_t(5 - box));
        EXPECT_EQ(slot->CurrentState(), Progress::SlotBoxUnlocking::State::UnlockingBox);
        if (box < 4) {
            AdvanceHours(seconds / 3600.0);
            slot->CheckUnlocking(false);
        } else { // an ad can replace half of the wait
            AdvanceHours(450 / 3600.0);
            EXPECT_DOUBLE_EQ(slot->ProgressUnlockingNormalized(), 0.5);
            slot->substractSecondToUnlocked += 450;
            slot->CheckUnlocking(true);
        }
        EXPECT_EQ(slot->CurrentState(), Progress::SlotBoxUnlocking::State::UnlockedBox);
        slot->ExtractBox();
        boxes.RemoveById(box);
    }
    slot->InsertBox(99); // there is no such box
    EXPECT_FALSE(slot->IsExistBox());
    boxes.Add(Box::Big);
    EXPECT_EQ(boxes.giftBoxes.back()->progressId, 6);
}

TEST_F(SavedGame, EveryBoxHoldsSomethingAndTheWeightsStillAddUpToOne) {
    Start();
    for (int i = 0; i < 800; ++i) {
        for (auto& box : GiftBoxesConfig::Instance().GiftBoxes) {
            const auto rewards = GiftBoxesConfig::GiftBox::GetRandomRewardsByPercents(box.Rewards, box.MinCountReward, box.MaxCountReward,
                                                                                      GiftBoxesConfig::OnRewardDrawn);
            const auto items = GiftBoxesConfig::GiftBox::GetRandomRewardsEquipmentsByPercents(box.equipmentsRewards, box.equipmentsRarity);
            EXPECT_GE(rewards.size() + items.size(), 1u) << EnumName(box.GiftBoxType);
            for (const auto& reward : rewards) EXPECT_GE(reward->RewardCountWithKoef(), 1);
            for (const auto& item : items) EXPECT_TRUE(EquipmentsManager::GetAbstractEquipmentBy(item->equipmentType, item->ValueID));
        }
        float sum = 0;
        for (const auto& data : Progress::game().weightedProbability.weightedProbabilitiesDatas) {
            EXPECT_GE(data->GetDynamicWeightedProbability(), 0);
            sum += data->GetDynamicWeightedProbability();
        }
        ASSERT_NEAR(sum, 1, 1e-4);
    }
}

TEST_F(SavedGame, GuaranteedRewardsKeepTheirPosition) {
    Start();
    using Reward = GiftBoxesConfig::GiftBox::Reward;
    const auto make = [](AbstractReward::Type type, bool sure) {
        Reward reward;
        reward.type = type;
        reward.IsAnyWay = sure;
        return reward;
    };
    using Type = AbstractReward::Type;
    const std::vector<Reward> front = {make(Type::Ruby, true), make(Type::Alloy, false), make(Type::Chems, false)};
    const std::vector<Reward> back = {make(Type::Alloy, false), make(Type::Chems, false), make(Type::Ruby, true)};
    const auto first = GiftBoxesConfig::GiftBox::GetRandomRewardsByPercents(front, 2, 2),
               last = GiftBoxesConfig::GiftBox::GetRandomRewardsByPercents(back, 3, 3);
    ASSERT_EQ(first.size(), 2u);
    EXPECT_EQ(first.front()->type, Type::Ruby);
    ASSERT_EQ(last.size(), 3u);
    EXPECT_EQ(last.back()->type, Type::Ruby);
}

TEST_F(SavedGame, SpecialOffersFollowTheirSchedule) {
    Start();
    auto& shop = Progress::premShop();
    EXPECT_FALSE(shop.TryAddProgressSpecOffer(Sku::Mega_Pack)) << "too few stars";
    EXPECT_TRUE(shop.TryAddProgressSpecOffer(Sku::Starter_Pack));
    for (int level = 1; level <= 4; ++level) Win(1, level, 3);
    auto* row = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(Sku::Mega_Pack);
    *row = {.TypeSku = Sku::Mega_Pack, .carId = 7, .hourToHide = 24, .hourToShowAgain = 2, .hourToNextCanShow = 48, .minTimeLeftToAnimTimer = 60};
    shop.specOfferCacheds.clear();
    const DateTime now = GameClock::Now();
    ASSERT_TRUE(shop.TryAddProgressSpecOffer(Sku::Mega_Pack));
    const auto offer = shop.GetItemVisual_SpecOfferByType(Sku::Mega_Pack);
    EXPECT_EQ(offer->dateTimeTurnOff, now.AddHours(24));
    EXPECT_EQ(offer->dateTimeToCanNextShow, now.AddHours(72));
    EXPECT_EQ(offer->dateTimeToAnimTimer, now.AddHours(23));
    EXPECT_EQ(offer->dateTimeToShowAgain, now.AddHours(2));
    AdvanceHours(71);
    EXPECT_FALSE(shop.TryAddProgressSpecOffer(Sku::Mega_Pack));
    AdvanceHours(1);
    EXPECT_TRUE(shop.TryAddProgressSpecOffer(Sku::Mega_Pack));
    EXPECT_FALSE(shop.TryAddProgressSpecOffer(Sku::Starter_Pack)) << "offered only once";
    Progress::cars().ReturnCar(7)->Buyed = true;
    EXPECT_FALSE(shop.IsContainsItemVisual_SpecOffersByType(Sku::Mega_Pack));
}

TEST_F(SavedGame, ALeagueCanBeFilledFromASmallPoolOfUsers) {
    Start();
    const auto league = Progress::arena().CurrentLeague();
    league->GenerateNewUsers(DateTime(2027, 1, 1));
    EXPECT_EQ(league->users.size(), 49u);
    EXPECT_EQ(league->users[0]->lastDayUpdateKills, 0);
    UsersConfig::Instance()._datas.resize(10);
    league->GenerateNewUsers(DateTime(2026, 2, 1));
    EXPECT_EQ(league->users.size(), 10u);
    EXPECT_EQ(league->users[0]->lastDayUpdateKills, 31);
}

TEST_F(SavedGame, UpgradesStopAtTheTopAndUnearnedCarsAreRemoved) {
    Start();
    const auto car = Progress::cars().ReturnCar(0);
    const int steps = CarsUpgrades::Instance().GetMaxLevelUpgrade(0);
    for (int i = 0; i < steps + 3; ++i) car->Upgrade();
    EXPECT_EQ(car->ActiveLevel_Upgrade, steps);
    EXPECT_TRUE(car->dronesSlots[0]->isUnlocked);
    EXPECT_EQ(car->HP_Level, int(CarsData::Instance().GetCarData(0)->HP.size()) - 1);
    EXPECT_EQ(Progress::identifiedGiftBoxesManager().giftBoxes.size(), 2u);

    Progress::cars().ReturnCar(1)->Buyed = true; // not earned: its boss isn't defeated
    Progress::cars().ReturnCar(7)->Buyed = true; // bought in the shop
    Progress::game().CurrentCarId = 1;
    CheckValidBuyedCar_Bug();
    EXPECT_EQ(Progress::cars().GetIdsBuyedCar(), (std::vector{0, 7}));
    EXPECT_EQ(Progress::game().CurrentCarId, 0);

    const ProgressPlayerModel model(Teams::Team_1, *car, Progress::equipments());
    ASSERT_EQ(model.GetSlotsBy(Kind::Bomb).size(), 1u);
    EXPECT_EQ(model.GetSlotsBy(Kind::Bomb)[0]->EquipmentData, (EquipmentData{Kind::Bomb, 1, 1}));
    EXPECT_EQ(IPlayerModel::FilterByBusy(model.EquipmentsSlots()).size(), 1u);
    EXPECT_EQ(model.CarData().Upgrades().levels.at(CarsUpgrades::Type::HP), car->HP_Level);
}

TEST_F(SavedGame, WeeklyMissionsAndTheCinemaRenewThemselves) {
    Start();
    auto& week = Progress::weeklyMission();
    ASSERT_TRUE(week.IsReInit_Week());
    week.StartNewWeek();
    week.AddMission(Progress::WeeklyMission::Kind::KillEnemies, Progress::WeeklyMission::Difficulty::Easy, 1, 0, 8);
    week.Missions[0]->AddCurrent(0.9f);
    EXPECT_FALSE(week.Missions[0]->Compleate);
    week.Missions[0]->AddCurrent(0.3f);
    EXPECT_TRUE(week.Missions[0]->Compleate);
    AdvanceHours(6 * 24 + 23);
    EXPECT_FALSE(week.IsReInit_Week());
    week.WeekEnd_RewardGated = true;
    ASSERT_TRUE(week.IsReInit_Week());
    week.StartNewWeek();
    EXPECT_EQ(week.Missions.size(), 1u) << "a week that ends early keeps its missions";
    AdvanceHours(7 * 24);
    ASSERT_TRUE(week.IsReInit_Week());
    week.StartNewWeek();
    EXPECT_TRUE(week.Missions.empty());
    EXPECT_EQ(week.WeekCurrent, 2);

    auto& cinema = Progress::cinema();
    for (const bool isFreed : {false, true}) {
        Progress::cars().ReturnCar(int(Cars::GATOR))->Buyed = isFreed;
        cinema.CheckUnlockCinematicsByProgress();
        EXPECT_EQ(cinema.GetCinematicByType(CinemaConfig::CinematicNameType::GATOR_RESCUE)->isUnlocked, isFreed);
    }
    cinema.CheckProgress();
    EXPECT_TRUE(cinema.IsPaneTimeEnd());
    cinema.CollectedPanelsCount = 1;
    cinema.LastPanel_Time = GameClock::Now();
    EXPECT_FALSE(cinema.IsPaneTimeEnd());
    AdvanceHours(5 / 60.0);
    EXPECT_TRUE(cinema.IsPaneTimeEnd());
    AdvanceHours(6);
    cinema.CheckProgress();
    EXPECT_EQ(cinema.CollectedPanelsCount, 0);
}
}
