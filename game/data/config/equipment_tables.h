#pragma once

#include "engine/core/text.h"
#include "game/data/config/equipment.h"

#include <stdexcept>

// The five tables of equipment, with the values of each kind. Code that only names an item, or needs its rarity, includes equipment.h
// instead, and so isn't rebuilt when a value is added here.

template<class T> class EquipmentConfig : public AbstractConfig<T>, public IEquipmentsConfig {
public:
    const std::string& GetEquipmentIco() const override { return equipmentIco; }
    const std::string& GetEquipmentIcoArena() const override { return equipmentIcoArena; }

    std::string equipmentIco, equipmentIcoArena;

protected:
    template<class Row> static std::vector<AbstractEquipment*> AsAbstract(std::vector<Row>& rows) {
        std::vector<AbstractEquipment*> list;
        for (Row& row : rows) list.push_back(&row);
        return list;
    }
};

/// An item with the values of each tier.
template<class Row, class Base = AbstractEquipment> struct Tiered : Base {
    std::vector<const AbstractEquipmentUpgrade*> Tiers() const override { return Base::AsAbstract(Upgrades); }
    const Row& GetUpgradeByTier(int tier) const {
        if (tier < 1 || size_t(tier) > Upgrades.size()) throw std::out_of_range(Format("[{}] doesn't have a tier: {}", Base::Name, tier));
        return Upgrades[size_t(tier - 1)];
    }

    std::vector<Row> Upgrades;
    FIELDS_OF(Base, Upgrades)
};

class Bombs_Config : public EquipmentConfig<Bombs_Config> {
public:
    struct Upgrade : AbstractEquipmentUpgrade {
        float damage = 0, radiusCheck = 0, lifeTime = 0, explosionRadius = 0, explosionForce = 0, radiusMagnet = 0, dmgPerFrame = 0,
              movementSpeed = 0, rotationSpeed = 0, radiusCheckTarget = 0;
        int frameToFindTarget = 0;
        float scrapDamage = 0, scrapReloadSecondToDamage = 0, scrapLifeTime = 0;
        int countScrapsClusterBomb = 0, countScrapsFlameBomb = 0, countBulletClusterBomb = 0;
        FIELDS_OF(AbstractEquipmentUpgrade, damage, radiusCheck, lifeTime, explosionRadius, explosionForce, radiusMagnet, dmgPerFrame, movementSpeed,
                  rotationSpeed, radiusCheckTarget, frameToFindTarget, scrapDamage, scrapReloadSecondToDamage, scrapLifeTime, countScrapsClusterBomb,
                  countScrapsFlameBomb, countBulletClusterBomb)
    };
    struct Bomb : Tiered<Upgrade> {
        float GetStatValueByType(int tier, Stat stat) const override;

        Pool::Bomb type{};
        std::string sign; ///< icon shown above a car that carries the bomb
        FIELDS_OF(Tiered, type, sign)
    };

    std::vector<AbstractEquipment*> GetAbstractEquipments() override { return AsAbstract(Bombs); }
    Bomb* GetBomb_ID(int id);

    std::vector<Bomb> Bombs;
    FIELDS(equipmentIco, equipmentIcoArena, Bombs)
};

class DronsConfig : public EquipmentConfig<DronsConfig> {
public:
    struct Upgrade : AbstractEquipmentUpgrade {
        float SpeedAcseleration = 15, MaxSpeed = 80, RotateSpeed = 1, Damage = 0.1f, ShootingRadius = 10, RadiusCheckTarget = 10;
        bool UseSmoothRot = false;
        int bulletsNum = 1, bulletsLine = 1;
        float bombasticBombDamage = 0, ClampRotateXZ = 0.1f, TimeAttack = 5, TimeReload = 5, StatsMultiplier = 1;
        FIELDS_OF(AbstractEquipmentUpgrade, SpeedAcseleration, MaxSpeed, RotateSpeed, Damage, ShootingRadius, RadiusCheckTarget, UseSmoothRot,
                  bulletsNum, bulletsLine, bombasticBombDamage, ClampRotateXZ, TimeAttack, TimeReload, StatsMultiplier)
    };
    struct Dron : Tiered<Upgrade> {
        float GetStatValueByType(int tier, Stat stat) const override;

        std::string Path;
        FIELDS_OF(Tiered, Path)
    };

    std::vector<AbstractEquipment*> GetAbstractEquipments() override { return AsAbstract(Drones); }
    Dron* GetDron_ID(int id);

    std::vector<Dron> Drones;
    FIELDS(equipmentIco, equipmentIcoArena, Drones)
};

class Gadgets_GunsConfig : public EquipmentConfig<Gadgets_GunsConfig> {
public:
    struct Upgrade : AbstractEquipmentUpgrade {
        float ShootingRate_Sec = 1;
        Pool::BulletType BulletType{};
        float Damage = 10, ShootingRadius = 10;
        int bulletsLine = 1, bulletsNum = 1;
        FIELDS_OF(AbstractEquipmentUpgrade, ShootingRate_Sec, BulletType, Damage, ShootingRadius, bulletsLine, bulletsNum)
    };
    struct Gun : Tiered<Upgrade> {
        float GetStatValueByType(int tier, Stat stat) const override;

        std::string Path;
        FIELDS_OF(Tiered, Path)
    };

    std::vector<AbstractEquipment*> GetAbstractEquipments() override { return AsAbstract(Guns); }
    Gun* GetGun_ID(int id);

    std::vector<Gun> Guns;
    FIELDS(equipmentIco, equipmentIcoArena, Guns)
};

class Gadgets_RamsConfig : public EquipmentConfig<Gadgets_RamsConfig> {
public:
    struct Upgrade : AbstractEquipmentUpgrade {
        float Damage = 0, Time = 0, TimeReload = 0, ForcePush = 0;
        FIELDS_OF(AbstractEquipmentUpgrade, Damage, Time, TimeReload, ForcePush)
    };
    using UpgradeRamBullet = Gadgets_GunsConfig::Upgrade;
    struct Ram : Tiered<Upgrade> {
        std::vector<const AbstractEquipmentUpgrade*> Tiers() const override {
            return typeRam == TypeRam::ShootingRam ? AsAbstract(UpgradesRamBullet) : Tiered::Tiers();
        }
        float GetStatValueByType(int tier, Stat stat) const override;

        std::string PathLeft, PathRight;
        std::vector<UpgradeRamBullet> UpgradesRamBullet; ///< tiers of a ram that shoots
        FIELDS_OF(Tiered, PathLeft, PathRight, UpgradesRamBullet)
    };

    std::vector<AbstractEquipment*> GetAbstractEquipments() override { return AsAbstract(Rams); }
    Ram* GetRam_ID(int id);

    std::vector<Ram> Rams;
    FIELDS(equipmentIco, equipmentIcoArena, Rams)
};

class Gadgets_Config : public EquipmentConfig<Gadgets_Config> {
public:
    struct AbstractGadget : AbstractEquipment {
        std::string Path;
        int visualizePosition = 0;
        FIELDS_OF(AbstractEquipment, Path, visualizePosition)
    };
    template<class Row> using Gadget = Tiered<Row, AbstractGadget>;

    struct Upgrade_Medikit : AbstractEquipmentUpgrade {
        float pointsHpHealing = 10, timeToCheckPlayerHP = 10;
        FIELDS_OF(AbstractEquipmentUpgrade, pointsHpHealing, timeToCheckPlayerHP)
    };
    struct Upgrade_Magnet : AbstractEquipmentUpgrade {
        float Distance = 0, Speed = 1;
        FIELDS_OF(AbstractEquipmentUpgrade, Distance, Speed)
    };
    struct Upgrade_TurboEnforcer : AbstractEquipmentUpgrade {
        float timeToAdd = 2, percentAdd = 20;
        FIELDS_OF(AbstractEquipmentUpgrade, timeToAdd, percentAdd)
    };
    struct Upgrade_Bombreplicator : AbstractEquipmentUpgrade {
        float TimeToNext = 1;
        FIELDS_OF(AbstractEquipmentUpgrade, TimeToNext)
    };
    struct Upgrade_Powershield : AbstractEquipmentUpgrade {
        float ShieldPoints = 1;
        FIELDS_OF(AbstractEquipmentUpgrade, ShieldPoints)
    };
    struct Upgrade_Speedbooster : AbstractEquipmentUpgrade {
        float PercentAdd = 10;
        FIELDS_OF(AbstractEquipmentUpgrade, PercentAdd)
    };
    struct Upgrade_Multyplier : AbstractEquipmentUpgrade {
        float multiplier = 2;
        FIELDS_OF(AbstractEquipmentUpgrade, multiplier)
    };
    struct Upgrade_KnockBack : AbstractEquipmentUpgrade {
        float timeReload = 2, force = 20, damage = 20;
        FIELDS_OF(AbstractEquipmentUpgrade, timeReload, force, damage)
    };

    struct MedikitClass : Gadget<Upgrade_Medikit> {
        float GetStatValueByType(int tier, Stat stat) const override;
    };
    struct MagnetClass : Gadget<Upgrade_Magnet> {
        float GetStatValueByType(int tier, Stat stat) const override;
    };
    struct TurboEnforcerClass : Gadget<Upgrade_TurboEnforcer> {
        float GetStatValueByType(int tier, Stat stat) const override;
    };
    struct BombreplicatorClass : Gadget<Upgrade_Bombreplicator> {
        float GetStatValueByType(int tier, Stat stat) const override;
    };
    struct PowershieldClass : Gadget<Upgrade_Powershield> {
        float GetStatValueByType(int tier, Stat stat) const override;
    };
    struct SpeedboosterClass : Gadget<Upgrade_Speedbooster> {
        float GetStatValueByType(int tier, Stat stat) const override;
    };
    struct MultyplierResourcesGadget : Gadget<Upgrade_Multyplier> {
        float GetStatValueByType(int tier, Stat stat) const override;
    };
    struct KnockBackGadget : Gadget<Upgrade_KnockBack> {
        float GetStatValueByType(int tier, Stat stat) const override;
    };

    std::vector<AbstractEquipment*> GetAbstractEquipments() override;
    AbstractEquipment& GetEquipmentByVisualizePosition(int index) override;

    MedikitClass Medikit;
    MagnetClass Magnet;
    TurboEnforcerClass TurboEnforcer;
    BombreplicatorClass Bombreplicator;
    PowershieldClass Powershield;
    SpeedboosterClass Speedbooster;
    MultyplierResourcesGadget multyplierResources;
    KnockBackGadget knockBack;
    FIELDS(equipmentIco, equipmentIcoArena, Medikit, Magnet, TurboEnforcer, Bombreplicator, Powershield, Speedbooster, multyplierResources, knockBack)
};
