#include "engine/core/log.h"
#include "game/contracts/game_states.h"
#include "game/contracts/missions.h"
#include "game/contracts/pool_keys.h"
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
#include "game/data/config/musics.h"
#include "game/data/config/preloader.h"
#include "game/data/config/rocket_parts.h"
#include "game/data/config/shop.h"
#include "game/data/config/tiers.h"
#include "game/data/config/train_wagons.h"
#include "game/data/config/tutorial.h"
#include "game/data/goods.h"

template<class T> [[gnu::noinline]] T* AbstractConfig<T>::Find() {
    struct Held {
        Held() {
            Configs::AddReloader([] { Hold().loaded.reset(); });
        }
        static Held& Hold() {
            static Held held;
            return held;
        }
        std::unique_ptr<T> loaded;
    };
    Held& held = Held::Hold();
    if (!held.loaded) {
        auto made = std::make_unique<T>();
        if (Configs::Read(T::ResourceName(), made.get(), TypeOf<T>())) {
            if constexpr (requires { made->Finish(); }) made->Finish(); // adds data from other files
            held.loaded = std::move(made);
        }
    }
    return held.loaded.get();
}

namespace Configs {
namespace {
/// Adds the table's name to `missing` if the table can't be loaded or its list `rows` is empty.
template<class T, class Member = std::nullptr_t> void Need(std::vector<std::string>& missing, Member rows = {}) {
    const T* table = T::Find();
    bool isThere = table != nullptr;
    if constexpr (!std::is_same_v<Member, std::nullptr_t>) isThere = isThere && !(table->*rows).empty();
    if (!isThere) missing.push_back(T::ResourceName());
}
}

std::vector<std::string> LoadAll() {
    std::vector<std::string> missing;
    Need<GameConstants>(missing, &GameConstants::MultiplieRewardsFromGiftBoxes);
    Need<LevelsConfig>(missing, &LevelsConfig::Packs);
    Need<MissionsConfig>(missing, &MissionsConfig::PreloaderIcos);
    Need<EnemiesConfig>(missing, &EnemiesConfig::enemiesData);
    Need<BlockLevels>(missing);
    Need<RocketPartsConfig>(missing, &RocketPartsConfig::Parts);
    Need<TrainWagonsConfig>(missing);
    Need<AIConfig>(missing, &AIConfig::_datas);
    Need<CarsData>(missing, &CarsData::Cars);
    Need<CarsUpgrades>(missing, &CarsUpgrades::Cars);
    Need<Bombs_Config>(missing, &Bombs_Config::Bombs);
    Need<DronsConfig>(missing, &DronsConfig::Drones);
    Need<Gadgets_Config>(missing);
    Need<Gadgets_GunsConfig>(missing, &Gadgets_GunsConfig::Guns);
    Need<Gadgets_RamsConfig>(missing, &Gadgets_RamsConfig::Rams);
    Need<StatsConfig>(missing, &StatsConfig::stats);
    Need<TiersConfig>(missing, &TiersConfig::tiers);
    Need<GiftBoxesConfig>(missing, &GiftBoxesConfig::GiftBoxes);
    Need<SlotsForUnlockingBoxesConfig>(missing, &SlotsForUnlockingBoxesConfig::slots);
    Need<KeysConfig>(missing, &KeysConfig::keys);
    Need<WeightedProbabilityConfig>(missing, &WeightedProbabilityConfig::datas);
    Need<EventsDeficitSurplusConfig>(missing);
    Need<PremiumShopConfig>(missing, &PremiumShopConfig::SpecialOffers);
    Need<RepeatOffersConfig>(missing);
    Need<SpecOfferEventUpgradeCarConfig>(missing);
    Need<SpecOffersEventsToShowConfig>(missing);
    Need<LeaguesConfig>(missing, &LeaguesConfig::_datas);
    Need<UsersConfig>(missing, &UsersConfig::_datas);
    Need<UsersIconsConfig>(missing, &UsersIconsConfig::_avaDatas);
    Need<ConfigLibrary>(missing);
    Need<WeeklyMissionsConfig>(missing, &WeeklyMissionsConfig::Missions);
    Need<CinemaConfig>(missing, &CinemaConfig::Panels);
    Need<DailyBonusConfig>(missing, &DailyBonusConfig::DailyBonusesList);
    Need<TutorialConfig>(missing, &TutorialConfig::_patterns);
    Need<PreloaderConfig>(missing);
    Need<TipsConfig>(missing, &TipsConfig::TipsKeys);
    Need<IconsResources>(missing, &IconsResources::Icons);
    Need<ResourcesConfig>(missing, &ResourcesConfig::resources);
    Need<MusicsConfig>(missing, &MusicsConfig::_datas);
    if (missing.empty())
        for (const auto type : Goods::ForSale())
            if (Goods::RewardsWithOwned(type).empty()) {
                Log::Error("{}.json: {} holds nothing", PremiumShopConfig::ResourceName(), EnumName(type));
                ReportCorrupt(PremiumShopConfig::ResourceName());
            }
    missing.insert(missing.end(), CorruptFiles().begin(), CorruptFiles().end());
    return missing;
}
}
