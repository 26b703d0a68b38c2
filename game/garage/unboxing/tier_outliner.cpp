#include "game/garage/unboxing/tier_outliner.h"

#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/scene/scenes.h"
#include "game/data/config/tiers.h"

COMPONENT(MeshsesTierOutliner)

void MeshsesTierOutliner::Do(int tier) {
    const TiersConfig& tiers = TiersConfig::Instance();
    const Color color = tiers.GetTierByLevel(tier).colorOutline;
    for (Model* model : Object().GetAllInChildren<Model>()) {
        MeshMaterial material = model->Material();
        material.ink = color;
        model->SetMaterial(material);
    }
    SceneObject* glow = Templates::Make(tiers.objGlowInChest, &GetTransform());
    if (!glow) return;
    for (ParticleEffect* effect : glow->GetAllInChildren<ParticleEffect>())
        for (ParticleBurst& burst : effect->bursts) burst.color = {color.r, color.g, color.b, burst.color.a};
    glow->SetActive(true);
}
