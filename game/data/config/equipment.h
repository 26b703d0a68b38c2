#pragma once

#include "engine/core/math.h"
#include "game/contracts/items.h"
#include "game/data/config/config.h"

#include <array>

class SceneObject;

ENUM(GadgetUnlockType, ByStars, ByReal)

/// Captions, icons and colors of equipment stats.
class StatsConfig : public AbstractConfig<StatsConfig> {
public:
    struct Stat {
        CLASS_ENUM(Type, Damage, HP, ExplotionForce, ExplotionRadius, ScrapsCount, ReloadSpeed, RadiusShooting, Distance, Power, ShokedTime,
                   ForcePush, ScrapDamage, TurboEnforcer, SpeedBooseter, Bombreplicator, Shild, Multiplier, Effectivity = 100)

        std::string caption, ico;
        Type type{};
        Color color1, color2, color3;
        FIELDS(caption, type, ico, color1, color2, color3)
    };

    const Stat* GetStatByType(Stat::Type type) const;

    std::vector<Stat> stats;
    FIELDS(stats)
};

/// Price of merging three identical items into one of the next tier.
struct PricesForMerge {
    static const std::array<ResourcesType, 5> ResourcesTypes; ///< in display order
    int GetResourceByType(ResourcesType type) const;

    int alloy = 0, chems = 0, rubies = 0, energycells = 0, electronics = 0;
    FIELDS(alloy, chems, rubies, energycells, electronics)
};

/// The values of an item at one tier.
struct AbstractEquipmentUpgrade {
    virtual ~AbstractEquipmentUpgrade() = default;
    PricesForMerge priceForMerge; ///< price to reach this tier
    FIELDS(priceForMerge)
};

/// An item of equipment: its name, when it unlocks, and its values by tier. Tiers are numbered from 1.
class AbstractEquipment {
public:
    using Stat = StatsConfig::Stat::Type;
    using Rarity = Contracts::AbstractEquipment::Rarity;
    CLASS_ENUM(TypeRam, Ram, ShootingRam)

    static constexpr float INTERVAL = 60; // seconds; rates such as `ReloadSpeed` refer to this period
    static constexpr float FRAMES_IN_1_SEC = 50;

    virtual ~AbstractEquipment() = default;
    virtual std::vector<const AbstractEquipmentUpgrade*> Tiers() const = 0;
    /// The stat as shown on item panels. For a stat that the item doesn't have, gadgets return 0 and all others throw.
    virtual float GetStatValueByType(int tier, Stat type) const = 0;

    const AbstractEquipmentUpgrade& GetAbstractUpgradeByTier(int tier) const { return *Tiers().at(size_t(tier - 1)); }
    int GetMaxTier() const { return int(Tiers().size()); }
    /// Legendary items always look like the highest tier.
    int VisualizeTier(int tier) const { return rarity == Rarity::Legendary ? GetMaxTier() : tier; }

    TypeRam typeRam{};
    std::string Ico;
    int ID = 0;
    std::string Name, Description; // text keys
    Rarity rarity = Rarity::Common;
    GadgetUnlockType UnlockType{};
    int NeedStarsToUnlock = 0;
    EquipmentType equipmentType{};
    std::string pathOnlyArt;
    std::vector<Stat> visualizedStats;
    /// How many times one attack damages a target, for the stats on item panels. 2: two barrels, or a shot and its blast. Below 1: a
    /// blast that fades with distance, or a pair of rams of which only one hits. 0, for some drones: one hit in every physics step for
    /// `TimeAttack` seconds.
    float hits = 1;

    FIELDS(typeRam, Ico, ID, Name, Description, rarity, UnlockType, NeedStarsToUnlock, equipmentType, pathOnlyArt, visualizedStats, hits)

protected:
    template<class Row> static std::vector<const AbstractEquipmentUpgrade*> AsAbstract(const std::vector<Row>& rows) {
        std::vector<const AbstractEquipmentUpgrade*> list;
        for (const Row& row : rows) list.push_back(&row);
        return list;
    }
    [[noreturn]] static void UndefineType(Stat type);
};

/// Common interface of the five equipment tables.
class IEquipmentsConfig {
public:
    virtual ~IEquipmentsConfig() = default;
    virtual const std::string& GetEquipmentIco() const = 0;
    virtual const std::string& GetEquipmentIcoArena() const = 0;
    virtual std::vector<AbstractEquipment*> GetAbstractEquipments() = 0;
    virtual AbstractEquipment* GetEquipmentById(int id);
    virtual AbstractEquipment& GetEquipmentByVisualizePosition(int index);
};

namespace EquipmentsManager {
using Rows = std::vector<AbstractEquipment*>;

IEquipmentsConfig& GetEquipmentsConfigByType(EquipmentType type);
inline Rows GetAbstractEquipmentsByType(EquipmentType type) { return GetEquipmentsConfigByType(type).GetAbstractEquipments(); }
inline int GetCountEquipmetsByType(EquipmentType type) { return int(GetAbstractEquipmentsByType(type).size()); }
/// Returns null for an unknown item.
AbstractEquipment* GetAbstractEquipmentBy(EquipmentType type, int id);
inline const std::string& GetEquipmentIco(EquipmentType type) { return GetEquipmentsConfigByType(type).GetEquipmentIco(); }
inline const std::string& GetEquipmentIcoArena(EquipmentType type) { return GetEquipmentsConfigByType(type).GetEquipmentIcoArena(); }
const AbstractEquipmentUpgrade& GetUpgradeBy(EquipmentType type, int id, int tier);
/// In this order: bombs, drones, gadgets, rams, turrets.
Rows AllTypesAbstractEquipments();

Rows FilterByNeedStarsToUnlock(Rows rows, int maxStars);
Rows FilterByRarity(Rows rows, AbstractEquipment::Rarity rarity);
Rows FilterByType(Rows rows, EquipmentType type);
Rows FilterByExludeType(Rows rows, EquipmentType type);
inline float GetLastUpgradeStatValue(const AbstractEquipment& row, AbstractEquipment::Stat stat) {
    return row.GetStatValueByType(row.GetMaxTier(), stat);
}
/// Returns the maximum of all items that show this stat. The others may use it for a number in a different unit: the shock wave's `Power`
/// is its force, the magnet's a percentage.
float GetMaxStatFromAllByType(EquipmentType type, AbstractEquipment::Stat stat);
}
