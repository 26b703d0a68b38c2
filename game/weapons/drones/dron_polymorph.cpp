#include "game/weapons/drones/dron_polymorph.h"

#include "engine/render/model.h"
#include "engine/sound/sound.h"
#include "game/contracts/fight.h"

COMPONENT(Dron_Polymorph)

void Dron_Polymorph::Init(const DronsConfig::Upgrade& upgrade, const IReadOnlyTransform& defaultDronePoint) {
    Dron::Init(upgrade, defaultDronePoint);
    _polimorphUPG = upgrade;
}

Routine Dron_Polymorph::TransformDrone_Cor(EquipmentData original) {
    while (!Fight::IsGamePlay()) co_await NextFrame();
    co_await Seconds(0.35f);
    Sound::PlayOnce("event:/Weapons/Drones/transform", Position());
    Animator->SetBool("is_SCATTER", true);
    co_await Seconds(0.4f);
    Animator->SetBool("is_TRANSFORM", true);
    if (Dron* copy = MakeCopy(original)) onTransformed(*copy);
    co_await Seconds(0.4f);
    Object().Destroy();
}

Dron* Dron_Polymorph::MakeCopy(const EquipmentData& original) {
    const auto* row = DronsConfig::Instance().GetDron_ID(original.id);
    if (!row || !_defaultDronePoint) return nullptr;
    auto upgrade = row->GetUpgradeByTier(original.tier);
    upgrade.TimeReload /= _polimorphUPG.StatsMultiplier;
    upgrade.Damage *= _polimorphUPG.StatsMultiplier;
    upgrade.RadiusCheckTarget *= _polimorphUPG.StatsMultiplier;
    Dron* copy = DronsFactory::Create(Team(), weapon, *_defaultDronePoint, original.id, upgrade);
    if (!copy) return nullptr;
    for (Model* model : copy->Object().GetAllInChildren<Model>()) {
        MeshMaterial material = model->Material();
        material.tint = ColorDublicateDrone;
        model->SetMaterial(material);
    }
    if (GFX_ClonedDrone) {
        GFX_ClonedDrone->GetTransform().SetParent(&copy->GetTransform(), false);
        GFX_ClonedDrone->SetActive(true);
    }
    return copy;
}
