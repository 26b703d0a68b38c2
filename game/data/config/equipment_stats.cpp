#include "game/data/config/equipment_tables.h"

#include <algorithm>

// Computes the stats on equipment panels from the rows of the tables.

namespace {
using Stat = AbstractEquipment::Stat;
constexpr float Minute = AbstractEquipment::INTERVAL, StepsInSecond = AbstractEquipment::FRAMES_IN_1_SEC;
constexpr float BombsInMinute = 15;
}

float Bombs_Config::Bomb::GetStatValueByType(int tier, Stat stat) const {
    const Upgrade& u = GetUpgradeByTier(tier);
    switch (stat) {
    case Stat::Damage: return u.damage * hits;
    case Stat::ExplotionForce: return u.explosionForce;
    case Stat::ExplotionRadius: return u.explosionRadius;
    case Stat::ScrapsCount: return float(u.countBulletClusterBomb + u.countScrapsFlameBomb + u.countScrapsClusterBomb); // only one of them is set
    case Stat::ScrapDamage: return u.scrapDamage * (u.scrapReloadSecondToDamage > 0 ? u.scrapLifeTime / u.scrapReloadSecondToDamage : 1);
    case Stat::Effectivity: {
        const float scraps = GetStatValueByType(tier, Stat::ScrapsCount);
        return (GetStatValueByType(tier, Stat::Damage) * BombsInMinute + (scraps > 0 ? scraps * GetStatValueByType(tier, Stat::ScrapDamage) : 0)) /
               Minute;
    }
    default: UndefineType(stat);
    }
}

float DronsConfig::Dron::GetStatValueByType(int tier, Stat stat) const {
    const Upgrade& u = GetUpgradeByTier(tier);
    switch (stat) {
    case Stat::Damage:
        if (u.bombasticBombDamage > 0) return u.bombasticBombDamage;
        return u.Damage * float(u.bulletsNum * u.bulletsLine) * (hits > 0 ? hits : StepsInSecond * u.TimeAttack);
    case Stat::ReloadSpeed: return Minute / u.TimeReload;
    case Stat::RadiusShooting: return u.ShootingRadius;
    case Stat::Power: return std::ranges::find(visualizedStats, stat) != visualizedStats.end() ? u.StatsMultiplier * 100 : 0;
    case Stat::Effectivity: return GetStatValueByType(tier, Stat::Damage) / u.TimeReload;
    default: UndefineType(stat);
    }
}

float Gadgets_GunsConfig::Gun::GetStatValueByType(int tier, Stat stat) const {
    const Upgrade& u = GetUpgradeByTier(tier);
    const float damage = u.Damage * float(u.bulletsNum * u.bulletsLine) * hits;
    switch (stat) {
    case Stat::Damage: return damage;
    case Stat::ReloadSpeed: return Minute / u.ShootingRate_Sec;
    case Stat::RadiusShooting: return u.ShootingRadius;
    case Stat::Effectivity: return damage / u.ShootingRate_Sec;
    default: UndefineType(stat);
    }
}

float Gadgets_RamsConfig::Ram::GetStatValueByType(int tier, Stat stat) const {
    if (stat == Stat::Effectivity) return GetStatValueByType(tier, Stat::Damage) * GetStatValueByType(tier, Stat::ReloadSpeed) / Minute;
    if (typeRam == TypeRam::ShootingRam) {
        const UpgradeRamBullet& u = UpgradesRamBullet.at(size_t(tier - 1));
        if (stat == Stat::Damage) return u.Damage;
        if (stat == Stat::ReloadSpeed) return Minute / u.ShootingRate_Sec * float(u.bulletsLine * u.bulletsNum);
        if (stat == Stat::ForcePush || stat == Stat::ShokedTime) return 0; // shooting rams neither push nor stun
        UndefineType(stat);
    }
    const Upgrade& u = GetUpgradeByTier(tier);
    switch (stat) {
    case Stat::Damage: return u.Damage * hits * 2 * (u.Time > 0 ? u.Time * StepsInSecond : 1); // rams on both sides hit, once or for `Time` seconds
    case Stat::ReloadSpeed: return Minute / u.TimeReload;
    case Stat::ShokedTime: return u.Time;
    case Stat::ForcePush: return u.ForcePush;
    default: UndefineType(stat);
    }
}

// Gadgets return 0 for stats that they don't have.

float Gadgets_Config::MedikitClass::GetStatValueByType(int tier, Stat stat) const {
    const auto& u = GetUpgradeByTier(tier);
    const float speed = Minute / u.timeToCheckPlayerHP;
    return stat == Stat::ReloadSpeed ? speed : stat == Stat::HP ? speed * u.pointsHpHealing : 0;
}
float Gadgets_Config::MagnetClass::GetStatValueByType(int tier, Stat stat) const {
    const auto &u = GetUpgradeByTier(tier), &last = Upgrades.back();
    return stat == Stat::Power ? u.Distance * u.Speed / (last.Speed * last.Distance) * 100 : stat == Stat::Distance ? u.Distance : 0;
}
float Gadgets_Config::TurboEnforcerClass::GetStatValueByType(int tier, Stat stat) const {
    const auto& u = GetUpgradeByTier(tier);
    return stat == Stat::TurboEnforcer || stat == Stat::Power ? Minute / u.timeToAdd * u.percentAdd : 0;
}
float Gadgets_Config::BombreplicatorClass::GetStatValueByType(int tier, Stat stat) const {
    return stat == Stat::Bombreplicator || stat == Stat::ReloadSpeed ? Minute / GetUpgradeByTier(tier).TimeToNext : 0;
}
float Gadgets_Config::PowershieldClass::GetStatValueByType(int tier, Stat stat) const {
    const float points = GetUpgradeByTier(tier).ShieldPoints;
    return stat == Stat::Shild ? points : stat == Stat::Power ? points / Upgrades.back().ShieldPoints * 100 : 0;
}
float Gadgets_Config::SpeedboosterClass::GetStatValueByType(int tier, Stat stat) const {
    const float percent = GetUpgradeByTier(tier).PercentAdd;
    return stat == Stat::SpeedBooseter ? percent : stat == Stat::Power ? percent / Upgrades.back().PercentAdd * 100 : 0;
}
float Gadgets_Config::MultyplierResourcesGadget::GetStatValueByType(int tier, Stat stat) const {
    const float multiplier = GetUpgradeByTier(tier).multiplier;
    return stat == Stat::Multiplier ? multiplier : stat == Stat::Power || stat == Stat::Effectivity ? multiplier * 20 : 0;
}
float Gadgets_Config::KnockBackGadget::GetStatValueByType(int tier, Stat stat) const {
    const auto& u = GetUpgradeByTier(tier);
    const auto worth = [](const Upgrade_KnockBack& row) { return Minute / row.timeReload * (row.force / 100 + row.damage); };
    switch (stat) {
    case Stat::Damage: return u.damage * hits;
    case Stat::ReloadSpeed: return Minute / u.timeReload;
    case Stat::Power:
    case Stat::ForcePush: return u.force;
    case Stat::Effectivity: return worth(u) / worth(GetUpgradeByTier(5)) * 100;
    default: return 0;
    }
}
