#include "game/foundation/scene_helpers.h"

#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "engine/render/atmosphere.h"
#include "engine/render/marks.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "game/contracts/layers.h"
#include "game/data/config/small.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/progress.h"

COMPONENT(RandomizerAlphaRange)
COMPONENT(OffsetTexture)
COMPONENT(NightVisionImageEffect)
COMPONENT(lumar_getScreenPose)
COMPONENT(MeshsesTierOutliner)
COMPONENT(DirectionLightController)
COMPONENT(OnlyInTheDark)
COMPONENT(Headlight)

void RandomizerAlphaRange::OnFrame() {
    const float step = speedChange * Time::Delta();
    _current = std::clamp(_target, _current - step, _current + step);
    if (_current == _target) _target = Random::Range(minAlpha, maxAlpha);
    auto* shown = Get<IAnimatable>();
    AnimatedValue color;
    if (!shown || !shown->Animate(AnimatedProperty::Color, color)) return;
    AnimatedValue changed(color.Get().WithAlpha(_current));
    shown->Animate(AnimatedProperty::Color, changed);
}

void NightVisionImageEffect::OnDisabled() {
    if (camera) camera->effect.reset();
}
void lumar_getScreenPose::OnLateFrame() {
    Camera* shown = Camera::Main();
    if (!shown || !shown->effect) return;
    const Vec3 place = shown->WorldToScreen(GetTransform().Position());
    shown->effect->center = {place.x / float(Renderer::Width()), place.y / float(Renderer::Height())};
}

void OffsetTexture::OnFrame() {
    if (!_isActive || _percent == 0) return;
    _offsetX += speed * _percent;
    _offsetX -= std::floor(_offsetX);
    GetTransform().SetLocalPosition(_start + GetTransform().LocalRotation() * Vec3{0, 0, _offsetX * link});
}

void MeshsesTierOutliner::Do(int tier) {
    const TiersConfig& tiers = TiersConfig::Instance();
    const Color color = tiers.GetTierByLevel(tier).colorOutline;
    for (Model* model : Object().GetAllInChildren<Model>()) {
        MeshLook look = model->Look();
        look.ink = color;
        model->SetLook(look);
    }
    SceneObject* glow = Templates::Make(tiers.objGlowInChest, &GetTransform());
    if (!glow) return;
    for (ParticleEffect* effect : glow->GetAllInChildren<ParticleEffect>())
        for (ParticleBurst& burst : effect->bursts) burst.color = {color.r, color.g, color.b, burst.color.a};
    glow->SetActive(true);
}

void OnlyInTheDark::OnFirstFrame() { Object().SetActive(Atmosphere::Current().movers.has_value()); }

void Headlight::OnFirstFrame() {
    _beam = Get<LineRenderer>();
    if (!_beam || _beam->points.empty()) return;
    _end = _beam->points.back();
    _width = _beam->widthAtEnd;
}
void Headlight::OnLateFrame() {
    if (!_beam || _beam->points.empty()) return;
    const Vec3 start = _beam->points.front(), from = GetTransform().TransformPoint(start), way = GetTransform().TransformPoint(_end) - from;
    const float length = way.Length();
    RayHit hit;
    const bool meetsWall = Physics::Raycast(from, way.Normalized(), length, hit, Physics::Mask(Layers::Object), false);
    const float share = meetsWall ? hit.distance / length : 1;
    _beam->points.back() = Lerp(start, _end, share);
    _beam->widthAtEnd = Lerp(_beam->width, _width, share);
    _beam->lightAtEnd = 1 - share;
}

void DirectionLightController::EnableShadow() { Renderer::SetShadows(true); }
void DirectionLightController::DisableShadow() { Renderer::SetShadows(false); }
void DirectionLightController::ReInit() { Progress::settings().ShadowOn ? EnableShadow() : DisableShadow(); }
