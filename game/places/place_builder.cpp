#include "game/places/place_builder.h"

#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/render/atmosphere.h"
#include "engine/render/marks.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/scenes.h"
#include "game/contracts/layers.h"
#include "game/data/config/game_constants.h"
#include "game/places/direction_light_controller.h"
#include "game/places/scenery.h"

using Places::Child, Places::Use;

SceneObject& Places::Child(SceneObject& parent, std::string name, Vec3 position, const Quat& rotation) {
    SceneObject& object = SceneObject::Create(std::move(name), &parent.GetTransform());
    object.GetTransform().SetLocalPosition(position);
    object.GetTransform().SetLocalRotation(rotation);
    return object;
}
SceneObject& Places::Use(SceneObject& parent, const char* path, const LevelLayout::Spot& spot) {
    const SceneObject* original = Templates::Find(path);
    if (!original) throw std::runtime_error(std::string("there is no ") + path);
    return Templates::Copy(*original, {spot.position, spot.Rotation()}, &parent.GetTransform());
}

namespace {
constexpr float Depth = 4; // thickness of the ground's collider

/// Adds a solid box. A box on the ground also extends below the surface, so that cars pressed against it don't slip underneath.
void Solid(SceneObject& object, Vec3 size, int layer, float friction, const char* tag = "") {
    object.SetLayer(layer);
    object.SetTag(tag);
    auto& collider = object.Add<BoxCollider>();
    const bool standsOnGround = std::abs(object.GetTransform().LocalPosition().y - size.y / 2) < 0.01f;
    const float root = standsOnGround ? Depth - 1 : 0;
    collider.SetCenter({0, -root / 2, 0});
    collider.SetSize(size + Vec3{0, root, 0});
    collider.SetFriction(friction);
}
/// Finds the ground for a stain below a point: on floors, decks and ramps, but not on water or across an edge. Shrinks `radius` to
/// fit.
std::optional<Pose> FindDryGround(const LevelLayout& layout, Vec3 point, float& radius) {
    constexpr float Highest = 1.2f; // units above the ground; from higher up nothing leaves a stain
    RayHit hit;
    const auto isDry = [&](Vec3 above) {
        return Physics::Raycast(above, {0, -1, 0}, Highest, hit, Physics::Mask(Layers::Ground), false) &&
               (hit.point.y > 0.05f || !layout.IsWater(hit.point));
    };
    if (!isDry(point)) return std::nullopt;
    const Pose ground{hit.point, Quat::FromTo(Vec3::Up(), hit.normal)};
    const auto isWhole = [&] {
        for (float yaw = 0; yaw < 360; yaw += 45) {
            const Vec3 edge = ground.position + ground.rotation * (Quat::Euler(0, yaw, 0) * Vec3{0, 0, radius});
            if (!isDry(edge + Vec3{0, 0.2f, 0}) || Distance(hit.point, edge) > 0.1f) return false;
        }
        return true;
    };
    for (const float least = radius * 0.4f; !isWhole(); radius *= 0.7f)
        if (radius < least) return std::nullopt;
    return ground;
}
MeshRenderer& Show(SceneObject& object, const Mesh& mesh) {
    auto& renderer = object.Add<MeshRenderer>();
    renderer.SetMesh(mesh);
    return renderer;
}

void BuildGround(SceneObject& root, const LevelLayout& layout, bool isNight) {
    const Vec3 size{layout.x1 - layout.x0 + 24, Depth, layout.z1 - layout.z0 + 24};
    Solid(Child(root, "Ground", {(layout.x0 + layout.x1) / 2, -Depth / 2, (layout.z0 + layout.z1) / 2}), size, Layers::Ground, 1,
          GameConstants::TagGround);
    SceneObject& ground = Child(root, "Floor");
    ground.Add<Stains>().findGround = [layout](Vec3 point, float& radius) { return FindDryGround(layout, point, radius); };
    for (const Mesh& mesh : Scenery::MakeGround(layout)) Show(Child(ground, "Part"), mesh);
    for (const Mesh& mesh : Scenery::MakeGroundDetails(layout)) Show(Child(ground, "Part"), mesh);
    for (const auto& light : Scenery::FindLights(layout, isNight)) {
        auto& mark = Child(ground, "Light", light.position).Add<GroundMark>();
        mark.shape = MarkShape::SoftDisc; // a sharp edge would look like a marking
        mark.radius = light.radius;
        mark.color = light.color;
    }
}

/// Adds the meshes of all fixed scenery, and the simpler ones that cast its shadows.
SceneObject& BuildScenery(SceneObject& root, const LevelLayout& layout) {
    SceneObject& standing = Child(root, "Scenery");
    const Scenery::StaticProps parts = Scenery::MakeStaticProps(layout);
    for (const Mesh& mesh : parts.seen) Show(Child(standing, "Part"), mesh).castsShadow = false;
    standing.Add<Sightline>().occluders = parts.occluders;
    for (const Mesh& mesh : parts.shadows) Show(Child(standing, "Shadow"), mesh).isSeen = false;
    return standing;
}

/// Adds a smooth collider along every wall. Drivable ground is on the right.
void BuildWalls(SceneObject& walls, const LevelLayout& layout) {
    for (const auto& wall : layout.walls) {
        const Vec3 edge = wall.to - wall.from;
        const float length = edge.Length();
        if (length < 0.01f) continue;
        const Quat rotation = Quat::Look(edge * (1 / length));
        Solid(Child(walls, "Wall", (wall.from + wall.to) * 0.5f + rotation * Vec3{-0.5f, 3, 0}, rotation), {1, 6, length + 0.3f}, Layers::Object,
              0.2f);
    }
}

void BuildBox(SceneObject& walls, const LevelLayout::Box& box) {
    if (box.kind == "canopy" || box.kind == "open_lock") return;
    SceneObject& solid = Child(walls, box.kind, box.position, box.Rotation());
    if (box.kind == "lock") { // the hedge of a secret lane: as high as the walls, or cars would be thrown over
        solid.GetTransform().Translate({0, 3 - box.position.y, 0});
        Solid(solid, {box.size.x, 6, box.size.z}, Layers::Object, 0.2f);
    } else if (box.CarriesCars()) Solid(solid, box.size, Layers::Ground, 1, GameConstants::TagGround);
    else // tagged as ground, so that a car that lands on top can drive off
        Solid(solid, box.size, Layers::Object, 0.2f, GameConstants::TagGround);
}

/// Adds a separate object that cars can break or push around.
void BuildLooseProp(SceneObject& walls, const LevelLayout::Prop& prop, const Scenery::Kind& kind) {
    SceneObject& object = Use(walls, kind.templateName.c_str(), prop.spot);
    object.SetName(prop.kind);
    object.GetTransform().SetLocalScale(Vec3::One() * prop.scale);
    object.Get<MeshRenderer>()->SetMesh(kind.mesh);
    object.Get<SphereCollider>()->SetRadius(kind.radius + 0.25f);
    if (auto* solid = object.GetInChildren<BoxCollider>()) { // collides with the ground when the prop flies off
        solid->SetSize({kind.radius * 2, kind.height, kind.radius * 2});
        solid->SetCenter({0, kind.height / 2, 0});
    }
}

/// Adds only the colliders: the prop is visible as part of the scenery.
void BuildFixedProp(SceneObject& walls, const LevelLayout::Prop& prop, const Scenery::Kind& kind) {
    const float scale = prop.scale, height = std::max(1.0f, kind.height * scale);
    SceneObject& object = Child(walls, prop.kind, prop.spot.position, prop.spot.Rotation());
    if (kind.meets != Scenery::Meets::solid) {
        for (const float side : {-2.2f, 2.2f})
            Solid(Child(object, "Post", {side * scale, height / 2, 0}), {0.3f * scale, height, 0.3f * scale}, Layers::Object, 0.2f);
        return;
    }
    // Round, so that cars slide off. Half of it is below the ground.
    auto& collider = object.Add<CapsuleCollider>();
    const float radius = kind.radius * 0.9f * scale;
    collider.SetSize(radius, 2 * (3 + radius));
    collider.SetFriction(0.1f);
    object.SetLayer(Layers::Object);
}
}

void Places::Build(SceneObject& root, const LevelLayout& layout, const std::string& hour) {
    SceneObject& sun = Child(root, "Directional Light");
    sun.Add<Atmosphere>().SetPlace(layout.place, hour);
    sun.Add<DirectionLightController>();
    BuildGround(root, layout, hour == "night");
    SceneObject& standing = BuildScenery(root, layout);
    SceneObject& walls = Child(root, "Walls");
    BuildWalls(walls, layout);
    for (const auto& box : layout.boxes) BuildBox(walls, box);
    for (const auto& prop : layout.props) {
        const auto* kind = Scenery::FindKind(prop.kind);
        if (!kind) continue;
        if (!kind->moves.empty())
            Use(standing, ("landmarks/" + kind->moves).c_str(), prop.spot).GetTransform().SetLocalScale(Vec3::One() * prop.scale);
        if (kind->meets == Scenery::Meets::breaks || kind->meets == Scenery::Meets::loose) BuildLooseProp(walls, prop, *kind);
        else if (kind->meets != Scenery::Meets::flat) BuildFixedProp(walls, prop, *kind);
    }
}
