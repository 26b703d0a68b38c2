#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/render/model.h"
#include "engine/scene/scene_reader.h"
#include "engine/store/json.h"
#include "game/contracts/missions.h"
#include "game/contracts/purchases.h"
#include "game/data/config/ai.h"
#include "game/data/config/block_levels.h"
#include "game/data/config/cars.h"
#include "game/data/config/enemies.h"
#include "game/data/config/equipment_tables.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/config/icons.h"
#include "game/data/config/leagues.h"
#include "game/data/config/levels.h"
#include "game/data/config/library.h"
#include "game/data/config/missions.h"
#include "game/data/config/preloader.h"
#include "game/data/config/rocket_parts.h"
#include "game/data/config/tiers.h"
#include "game/data/goods.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/shop.h"
#include "game/foundation/localization.h"
#include "game/services/servers_configs.h"

#include <gtest/gtest.h>

#include <regex>
#include <set>

// The game doesn't check references between configuration rows while it runs, so these tests check all of them.

namespace {
using Kind = EquipmentType;

/// Returns whether the table has a row for the car.
bool Sells(const auto& rows, auto column, int carId) { return std::ranges::find(rows, carId, column) != rows.end(); }

class Content : public testing::Test {
protected:
    void SetUp() override {
        Configs::Reload();
        Log::Clear();
        EXPECT_EQ(Configs::LoadAll(), std::vector<std::string>());
        for (const auto& entry : Log::Entries()) EXPECT_NE(entry.level, Log::Level::Error) << entry.text;
    }
};

TEST_F(Content, EveryCarHasAllItsUpgradesAndOffers) {
    using Type = CarsUpgrades::Type;
    auto& shop = PremiumShopConfig::Instance();
    std::set<int> ids;
    for (const auto& car : CarsData::Instance().Cars) {
        SCOPED_TRACE(car.Name);
        EXPECT_TRUE(ids.insert(car.ID).second);
        EXPECT_EQ(car.ID, int(car.type));
        const auto* ladder = CarsUpgrades::Instance().GetCarUpgrades(car.ID);
        ASSERT_TRUE(ladder);
        const auto expectLength = [&](const std::vector<float>& values, Type type) {
            EXPECT_EQ(int(values.size()), ladder->GetCountUpgradesByType(type) + 1) << EnumName(type);
        };
        expectLength(car.HP, Type::HP);
        expectLength(car.DamageEat, Type::DamageEat);
        expectLength(car.Speed, Type::Speed);
        expectLength(car.Turbo, Type::Turbo);
        expectLength(car.Turn, Type::Turn);
        expectLength(car.StabilizeMultiplier, Type::Stabilize);
        EXPECT_TRUE(std::ranges::is_sorted(car.Turbo, std::greater()));
        EXPECT_EQ(car.GadgetsSlotsNum, ladder->GetCountUpgradesByType(Type::GadgetSlotUnlock));
        EXPECT_EQ(car.DronesSlotsNum, ladder->GetCountUpgradesByType(Type::DronSlotUnlock));
        EXPECT_EQ(car.TurretsSlotsNum, ladder->GetCountUpgradesByType(Type::TurretSlotUnlock));
        EXPECT_EQ(car.RamsSlotsNum, ladder->GetCountUpgradesByType(Type::RamSlotUnlock));
        const bool isInPack = car.IsUnlockedBy(CarsData::CarUnlockType::ExclusiveInSpecOffer); // a second way to get the car
        EXPECT_LE(car.unlocks.size(), isInPack ? 2u : 1u);
        if (isInPack) {
            EXPECT_EQ(Goods::CarOf(car.exlusiveSpecOffer), car.ID);
            const auto offersPack = [&](const auto& event) { return std::ranges::count(event.specOffers, car.exlusiveSpecOffer) > 0; };
            EXPECT_TRUE(std::ranges::any_of(SpecOffersEventsToShowConfig::Instance().starsEvents, offersPack)) << car.Name << "'s pack is offered";
        }
        if (car.IsUnlockedBy(CarsData::CarUnlockType::ByMap)) {
            const auto* level = LevelsConfig::Instance().GetLevelInfo(car.CarLockedOn_PackIndex, car.CarLockedOn_LevelIndex);
            EXPECT_TRUE(level && level->IsBossLevel());
        }
        if (car.IsUnlockedBy(CarsData::CarUnlockType::ByReal)) EXPECT_TRUE(Sells(shop.CarsPremium, &PremiumShopConfig::Car::ID, car.ID));
        EXPECT_TRUE(Sells(shop.CardsCommon, &PremiumShopConfig::CardCommon::CarId, car.ID));
        EXPECT_TRUE(Sells(shop.CardsPremium, &PremiumShopConfig::CardPremium::CarId, car.ID));
        EXPECT_TRUE(shop.GetSpecOfferByReward_CardCarID(car.ID));
    }
    EXPECT_EQ(ids.size(), EnumValues<Cars>().size()) << "every car has a row";
}

TEST_F(Content, EquipmentHasEveryTierAndEveryStat) {
    const int tiers = TiersConfig::Instance().MaxTier();
    std::set<AbstractEquipment::Rarity> atHand;
    for (const auto* row : EquipmentsManager::AllTypesAbstractEquipments()) {
        SCOPED_TRACE(row->Name);
        EXPECT_EQ(row->GetMaxTier(), tiers);
        EXPECT_EQ(EquipmentsManager::GetAbstractEquipmentBy(row->equipmentType, row->ID), row);
        for (const auto stat : row->visualizedStats) {
            EXPECT_TRUE(StatsConfig::Instance().GetStatByType(stat)) << EnumName(stat);
            for (int tier = 1; tier <= tiers; ++tier) EXPECT_TRUE(std::isfinite(row->GetStatValueByType(tier, stat)));
            const float top = row->GetStatValueByType(tiers, stat), best = EquipmentsManager::GetMaxStatFromAllByType(row->equipmentType, stat);
            EXPECT_LE(top, best);
            EXPECT_GT(top, best / 30) << EnumName(stat) << " has a bar that is too short to see";
        }
        if (row->equipmentType != Kind::Gadget) EXPECT_GT(row->GetStatValueByType(tiers, AbstractEquipment::Stat::Effectivity), 0);
        if (row->NeedStarsToUnlock <= 0 && row->UnlockType == GadgetUnlockType::ByStars) atHand.insert(row->rarity);
    }
    for (int i = 0; i < EquipmentsManager::GetCountEquipmetsByType(Kind::Gadget); ++i) Gadgets_Config::Instance().GetEquipmentByVisualizePosition(i);
    for (const auto& box : GiftBoxesConfig::Instance().GiftBoxes)
        for (const auto& rarity : box.equipmentsRarity)
            EXPECT_TRUE(atHand.contains(rarity.rarity)) << EnumName(box.GiftBoxType) << " " << EnumName(rarity.rarity);
}

TEST_F(Content, EveryLevelIsValidAndReachable) {
    auto& config = LevelsConfig::Instance();
    std::set<std::pair<int, int>> reached = {{1, 1}};
    std::set<int> ids;
    size_t campaign = 0;
    for (size_t i = 0; i < config.Packs.size(); ++i) {
        const auto& pack = config.Packs[i];
        EXPECT_EQ(pack.Pack, int(i));
        for (const auto& level : pack.Levels) {
            SCOPED_TRACE(Format("{}_{}", pack.Pack, level.Level));
            EXPECT_TRUE(ids.insert(level.LevelId).second);
            for (const auto& next : level.LevelsToOpen)
                EXPECT_TRUE(config.GetLevelInfo(next.Pack, next.Level) && reached.insert({next.Pack, next.Level}).second);
            if (level.RocketPartID != -1) EXPECT_TRUE(RocketPartsConfig::Instance().GetPart(level.RocketPartID));
            if (level.BlockLevelID != -1) {
                EXPECT_TRUE(BlockLevels::Instance().GetBlockLevelByID(level.BlockLevelID));
                EXPECT_TRUE(PremiumShopConfig::Instance().GetSpecialOfferByUnlockedBlockerId(level.BlockLevelID));
            }
            if (level.IsBossLevel()) EXPECT_TRUE(EnemiesConfig::Instance().GetEnemyByType(level.LevelMission.BossType));
            const bool isArena = level.type == LevelsConfig::LevelClass::Types::Arena;
            if (!isArena && pack.Pack > 0) ++campaign;
            EXPECT_EQ(level.Stages.size(), isArena ? 1u : 3u);
            EXPECT_EQ(level.Waves.empty(), isArena);
            for (const auto& wave : level.Waves)
                for (const auto& enemy : wave.Enemies) EXPECT_TRUE(EnemiesConfig::Instance().GetEnemyByType(enemy.Type));
            for (const auto& stage : level.Stages) {
                EXPECT_EQ(stage.Missions.size(), 1u);
                if (!isArena) EXPECT_GT(stage.Missions[0].TargetCount, 0);
            }
        }
    }
    EXPECT_EQ(reached.size(), campaign);
    LevelsConfig::LevelClass::Stage::Mission::Reward first;
    const auto& star = config.GetLevelInfo(1, 1)->Stages[2].Missions[0];
    EXPECT_TRUE(LevelsConfig::LevelClass::Stage::Mission::TryGet(ResourcesType::Ruby, star.uniqueWinRewards, first));
    EXPECT_EQ(first.quantity, 40);
    EXPECT_TRUE(LevelsConfig::LevelClass::Stage::Mission::TryGet(GiftBoxesConfig::GiftBox::GiftBox_Type::Basic, star.uniqueWinRewards, first));
    EXPECT_FALSE(LevelsConfig::LevelClass::Stage::Mission::TryGet(Keys::Golden, star.uniqueWinRewards, first));
}

/// The game removes saved levels and cars that the tables lack, so it must never run with a damaged table.
TEST_F(Content, DamagedTablesAreReported) {
    const std::string original = Files::Read(Files::Assets() / "levels/levels.json").value(),
                      waves = Files::Read(Files::Assets() / "levels/waves.json").value();
    const struct {
        std::string right, wrong, message;
    } mistakes[] = {{R"("mission":["CivilKilled")", R"("mission":["Nonsense")", "level 1_6, mission: Nonsense is none of "},
                    {R"("begin":["cocoon")", R"("begin":["egg")", "level 1_1, begin: there is no cut scene egg"},
                    {R"("begin":["cocoon",105)", R"("begin":["cocoon",5000)", "level 1_1, begin: 5000 isn't between -1000 and 1000"},
                    {R"("scene":[2,0])", R"("scene":[2])", "level 2_6, scene: "},
                    {R"("boss_2_intro")", R"("boss_2")", "level 2_6, replay: there is no cut scene boss_2"}};
    for (const auto& [right, wrong, message] : mistakes) {
        std::string levels = original;
        levels.replace(levels.find(right), right.size(), wrong);
        EXPECT_FALSE(LevelsConfig::Instance().ReadRows(levels, waves));
        EXPECT_TRUE(Log::Contains(Log::Level::Error, "levels.json, " + message)) << Log::Entries().back().text;
        Configs::Reload();
    }

    Configs::ReportCorrupt("levels");
    EXPECT_EQ(Configs::LoadAll(), std::vector<std::string>{"levels"});
    Configs::Reload();
    PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(Contracts::Purchaser_v2::Type::Extra_Pack)->Resources.clear();
    EXPECT_EQ(Configs::LoadAll(), std::vector<std::string>{PremiumShopConfig::ResourceName()}) << "an offer without content is an error";
    Configs::Reload();
}

TEST_F(Content, EverythingThatLeaguesReferToExists) {
    const auto& leagues = LeaguesConfig::Instance().Datas();
    for (size_t i = 0; i < leagues.size(); ++i) {
        const auto& league = leagues[i];
        SCOPED_TRACE(league.id);
        EXPECT_EQ(league.id, int(i) + 1);
        EXPECT_FALSE(league.users.empty());
        EXPECT_FALSE(league.availablesCars.empty());
        EXPECT_LE(league.damageMultiply.stepDecrease, 0);
        for (const int id : league.availablesAI_Ids) {
            AIConfig::Data data;
            EXPECT_TRUE(AIConfig::Instance().TryGetById(id, data)) << id;
        }
        for (const auto& item : league.availablesEquipments)
            EXPECT_TRUE(EquipmentsManager::GetAbstractEquipmentBy(item.type, item.id)) << EnumName(item.type) << item.id;
        EXPECT_TRUE(league.defaultRewardsForLoot.Current.Is<ResourcesType>());
        for (const auto& reward : league.rewardForWinLeague.Items())
            if (reward.Current.Is<PlayerIcons>()) EXPECT_FALSE(ProxyEnumData::GetSpriteBy(reward.Current, reward.value.id).empty());
    }
    EXPECT_GE(UsersConfig::Instance().Datas().size(), 49u);
    EXPECT_EQ(UsersConfig::Instance().TryGetById(0), nullptr) << "0 is the player";
}

/// The game's own server sends these documents, and they replace the tables.
TEST_F(Content, ServerDocumentsMatchTheTables) {
    const auto read = [](const char* name) { return Files::Read(Files::Assets() / "remote/admin/project/getconfig/15" / name); };
    ServersConfigs::TakeRepeatOffers(read("279/RepeatOffers.json"));
    ServersConfigs::TakeSpecOfferEventUpgradeCar(read("281/specOfferEventUpgradeCar.json"));
    const auto& cached = Progress::cachedData();
    EXPECT_EQ(Json::Write(cached.repeatOffersConfig), Json::Write(RepeatOffersConfig::Instance().data));
    EXPECT_EQ(Json::Write(cached.specOfferEventUpgradeCarConfig), Json::Write(SpecOfferEventUpgradeCarConfig::Instance().data));
    const int films = GameConstants::Instance().NeedWatchVideoForInterstitial;
    GameContantServerConig::TakeInfo(read("286/GameConstants.json"));
    EXPECT_EQ(GameConstants::Instance().NeedWatchVideoForInterstitial, films);

    // When an offer first appears, the saved game copies its durations and badges. Later only the server's `setting.json` changes
    // them.
    const auto offers = [] {
        std::string all;
        for (const auto& offer : PremiumShopConfig::Instance().SpecialOffers)
            all += Json::Write(*Progress::premShop().GetSpecOfferCached(offer.TypeSku)) + "\n";
        return all;
    };
    const std::string wanted = offers();
    for (const auto& met : Progress::premShop().specOfferCacheds) {
        met->isPopular = false;
        met->salePercent = met->savedPercent = 0;
        const auto* offer = PremiumShopConfig::Instance().GetSpecialOffer_TypeSKU(met->type);
        if (offer->isNeedShowBeforeRemove) met->hourToNextCanShow = 0; // as in older saved games
    }
    ServerConfigManager::TakePremiumShopSpecOffers(read("176/setting.json"));
    EXPECT_EQ(offers(), wanted);
}

TEST_F(Content, EverythingInOffersAndWeeklyMissionsExists) {
    auto& shop = PremiumShopConfig::Instance();
    for (const auto& event : SpecOffersEventsToShowConfig::Instance().starsEvents)
        for (const auto sku : event.specOffers) {
            const auto* offer = shop.GetSpecialOffer_TypeSKU(sku);
            ASSERT_TRUE(offer) << EnumName(sku);
            if (const auto* car = CarsData::Instance().GetCarData(offer->carId))
                EXPECT_EQ(event.countStars, car->NeedStarsToUnlock) << car->Name << " has to be announced when the shop unlocks it";
        }
    for (const auto& item : RepeatOffersConfig::Instance().data.items) {
        const auto* offer = shop.GetSpecialOffer_TypeSKU(item.type);
        ASSERT_TRUE(offer) << EnumName(item.type);
        EXPECT_TRUE(offer->isCanDropAgain) << "an offer that can't return would end the series for good";
    }
    EXPECT_GT(shop.GetSpecialOffer_TypeSKU(Contracts::Purchaser_v2::Type::VIP)->hourToHide, 0);
    const auto& week = WeeklyMissionsConfig::Instance();
    for (size_t i = 0; i < week.Missions.size(); ++i) EXPECT_EQ(week.Missions[i].ID, int(i));
    EXPECT_EQ(week.LastRewardsLine.front().Type, Contracts::WeeklyMissions_Manager::Reward::Car) << "the garage points to this car";
    EXPECT_NE(week.LastRewardsLine.back().Type, Contracts::WeeklyMissions_Manager::Reward::Car) << "the same car would be given every week";
    for (const auto type : EnumValues<CinemaConfig::CinematicNameType>())
        if (type != CinemaConfig::CinematicNameType::none) EXPECT_TRUE(CinemaConfig::Instance().GetCinematicByType(type));
}

/// The tables refer to models as images ("model:NAME", "front:NAME") and as templates ("art/NAME").
TEST_F(Content, EveryModelThatTablesNameExists) {
    static const std::regex model("(?:model:|front:|\"art/)([a-z0-9_]+)");
    for (const std::string& file : SceneReader::FilesBelow("config", ".json")) {
        const std::string text = Files::Read(Files::Assets() / "config" / (file + ".json")).value_or("");
        for (std::sregex_iterator found(text.begin(), text.end(), model), end; found != end; ++found)
            EXPECT_TRUE(std::filesystem::exists(Files::Assets() / "shapes" / ((*found)[1].str() + ".txt"))) << file << " names " << (*found)[0];
    }
}

/// Checks every text key of the tables and screens in every language.
TEST_F(Content, EveryTextExistsInEveryLanguage) {
    std::set<std::string> keys;
    const auto add = [&](const std::string& key) {
        if (!key.empty()) keys.insert(key);
    };
    for (const auto& car : CarsData::Instance().Cars) {
        add(car.Name), add(car.Description);
        for (const auto& way : car.unlocks) add(way.unlockCaptionKey);
    }
    for (const auto* row : EquipmentsManager::AllTypesAbstractEquipments()) add(row->Name), add(row->Description);
    for (const auto& stat : StatsConfig::Instance().stats) add(stat.caption);
    for (const auto& box : GiftBoxesConfig::Instance().GiftBoxes) add(box.notificationKey);
    for (const auto& offer : PremiumShopConfig::Instance().SpecialOffers) add(offer.packCaptionNameKey);
    for (const auto& league : LeaguesConfig::Instance().Datas()) add(league.caption);
    for (const auto& pack : LevelsConfig::Instance().Packs) add(pack.Name);
    for (const auto& mission : MissionsConfig::Instance().Missions)
        add(mission->Caption), add(mission->Description), add(mission->DescriptionOnLevel);
    for (const auto& enemy : EnemiesConfig::Instance().enemiesData) add(enemy.name), add(enemy.description);
    for (const auto& mission : WeeklyMissionsConfig::Instance().Missions) add(mission.Description);
    for (const auto& film : CinemaConfig::Instance().cinematics) add(film.caption);
    for (const auto& tip : TipsConfig::Instance().TipsKeys) add(tip);
    for (const auto& screen : PreloaderConfig::Instance().SpecPreloaders) add(screen.localization);
    static const std::regex label("(?:(?:Label|texts) key|StringKey)=\"([^\"]+)\"");
    for (const std::string folder : {"templates", "scenes"})
        for (const std::string& file : SceneReader::FilesBelow(folder)) {
            const std::string text = Files::Read(Files::Assets() / folder / (file + ".xml")).value_or("");
            for (std::sregex_iterator found(text.begin(), text.end(), label), end; found != end; ++found) add((*found)[1]);
        }
    for (const auto& [key, text] : StringTable::Texts()) add(key);
    for (const auto& language : StringTable::Languages()) {
        ASSERT_TRUE(StringTable::Load(language.code));
        for (const auto& key : keys) EXPECT_TRUE(StringTable::Texts().contains(key)) << language.code << " lacks \"" << key << "\"";
    }
    StringTable::Load("en-US");
}
}
