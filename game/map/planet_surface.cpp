#include "game/map/planet_surface.h"

#include "engine/core/workers.h"
#include "engine/render/camera.h"
#include "engine/render/compound_mesh.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/model.h"
#include "game/map/map_camera.h"
#include "game/map/map_planet.h"

#include <algorithm>
#include <map>
#include <random>
#include <utility>

COMPONENT(Map_PlanetSurface)

namespace {
/// Smooth noise. It isn't random, so the globe always looks the same.
float Noise(Vec3 p) {
    return std::sin(p.x * 2.3f + std::sin(p.y * 3.1f)) * 0.5f + std::sin(p.y * 2.9f + p.z * 1.7f) * 0.3f + std::sin(p.z * 4.7f - p.x * 3.3f) * 0.2f;
}

void Put(uint8_t (&target)[4], const Color& color) {
    const float parts[] = {color.r, color.g, color.b, 1};
    for (int i = 0; i < 4; ++i) target[i] = uint8_t(std::lround(Clamp01(parts[i]) * 255));
}

/// Returns the rotation of an object that stands upright on the globe. `direction` points to it from the globe's center; `yaw` is in
/// degrees.
Quat Upright(Vec3 direction, float yaw) {
    const Vec3 side = std::abs(direction.y) > 0.99f ? Vec3::Right() : Cross(Vec3::Up(), direction).Normalized();
    return Quat::Look(Cross(direction, side), direction) * Quat::Euler(0, yaw, 0);
}

/// Makes an icosphere of radius 1 by subdividing an icosahedron `steps` times.
void MakeBall(int steps, std::vector<Vec3>& corners, std::vector<uint32_t>& indices) {
    constexpr float T = 1.618034f;
    corners = {{-1, T, 0},  {1, T, 0},  {-1, -T, 0}, {1, -T, 0}, {0, -1, T},  {0, 1, T},
               {0, -1, -T}, {0, 1, -T}, {T, 0, -1},  {T, 0, 1},  {-T, 0, -1}, {-T, 0, 1}};
    indices = {0, 11, 5, 0, 5, 1, 0, 1, 7, 0, 7, 10, 0, 10, 11, 1, 5, 9, 5, 11, 4,  11, 10, 2,  10, 7, 6, 7, 1, 8,
               3, 9,  4, 3, 4, 2, 3, 2, 6, 3, 6, 8,  3, 8,  9,  4, 9, 5, 2, 4,  11, 6,  2,  10, 8,  6, 7, 9, 8, 1};
    for (Vec3& corner : corners) corner = corner.Normalized();
    for (; steps > 0; --steps) {
        std::map<std::pair<uint32_t, uint32_t>, uint32_t> midpoints;
        const auto midpoint = [&](uint32_t a, uint32_t b) {
            const auto [found, isNew] = midpoints.try_emplace({std::min(a, b), std::max(a, b)}, uint32_t(corners.size()));
            if (isNew) corners.push_back((corners[a] + corners[b]).Normalized());
            return found->second;
        };
        std::vector<uint32_t> finer;
        finer.reserve(indices.size() * 4);
        for (size_t i = 0; i < indices.size(); i += 3) {
            const uint32_t a = indices[i], b = indices[i + 1], c = indices[i + 2], ab = midpoint(a, b), bc = midpoint(b, c), ca = midpoint(c, a);
            finer.insert(finer.end(), {a, ab, ca, b, bc, ab, c, ca, bc, ab, bc, ca});
        }
        indices = std::move(finer);
    }
}

/// Splits a mesh by direction from the globe's center, so that parts out of view can be culled.
std::vector<Mesh> Split(const MeshData& whole) {
    std::vector<Vec3> directions;
    std::vector<uint32_t> unused;
    MakeBall(1, directions, unused);
    const bool isGround = !whole.ground.empty();
    const auto positionOf = [&](uint32_t corner) { return isGround ? whole.ground[corner].position : whole.vertices[corner].position; };
    std::vector<std::vector<size_t>> triangles(directions.size());
    for (size_t i = 0; i < whole.indices.size(); i += 3) {
        const Vec3 center = positionOf(whole.indices[i]) + positionOf(whole.indices[i + 1]) + positionOf(whole.indices[i + 2]);
        size_t nearest = 0;
        float best = Dot(directions[0], center);
        for (size_t j = 1; j < directions.size(); ++j)
            if (const float dot = Dot(directions[j], center); dot > best) best = dot, nearest = j;
        triangles[nearest].push_back(i);
    }

    struct Copy {
        const MeshData* mesh = nullptr; // the last mesh that this vertex was copied to
        uint32_t index = 0;
    };
    std::vector<Copy> copies(isGround ? whole.ground.size() : whole.vertices.size());
    std::vector<Mesh> meshes;
    for (const auto& part : triangles) {
        if (part.empty()) continue;
        const auto mesh = std::make_shared<MeshData>();
        const Vec3 first = positionOf(whole.indices[part[0]]);
        mesh->bounds = {first, first};
        uint32_t count = 0;
        for (const size_t triangle : part)
            for (size_t i = triangle; i < triangle + 3; ++i) {
                const uint32_t corner = whole.indices[i];
                auto& [owner, index] = copies[corner];
                if (owner != mesh.get()) {
                    owner = mesh.get();
                    index = count++;
                    mesh->bounds.Add(positionOf(corner));
                    if (isGround) {
                        mesh->ground.push_back(whole.ground[corner]);
                        mesh->hasWater |= whole.ground[corner].edge < 0.5f; // `edge`: distance from the shore in units, positive on land
                    } else {
                        mesh->vertices.push_back(whole.vertices[corner]);
                    }
                }
                mesh->indices.push_back(index);
            }
        meshes.push_back(mesh);
    }
    return meshes;
}
}

void Map_PlanetSurface::OnFirstFrame() {
    FindSpots();
    std::vector<Mesh> roads = Split(*MakeRoads()), ground, scenery; // roads first: the scenery keeps clear of them
    Workers::ForEach(2, [&](int job) { job == 0 ? ground = Split(*MakeGround()) : scenery = Split(*MakeScenery()); });
    for (Mesh& part : ground) Show("Ground", std::move(part), false);
    for (Mesh& part : roads) Show("Roads", std::move(part), false);
    for (Mesh& part : scenery) Show("Things", std::move(part), true);
    // The atmosphere. Its spheres are turned inside out, so they are only visible around the globe.
    Transform& rig = GetInParents<Map_Planet>()->MapCameraRotator->GetTransform();
    const Vec3 eye = rig.Object().GetInChildren<Camera>()->GetTransform().LocalPosition();
    Show("Air", MakeShell(eye, 1.035f, Color::Hex(0x5FA8FF), 200), false, &rig);
    Show("Sky", MakeShell(eye, 1.1f, Color::Hex(0x3F5CC0), 110), false, &rig);
    Show("Stars", MakeStars(), false);
}

/// Makes a layer of the atmosphere: only the band of the sphere that can be seen around the globe from `eye`, since pixels hidden behind
/// the globe cost time, too.
Mesh Map_PlanetSurface::MakeShell(Vec3 eye, float size, Color color, uint8_t glow) const {
    constexpr int Around = 96, Across = 10;
    constexpr float First = 40, Last = 95; // degrees between the directions to the eye and to the band's edges; the camera may move aside a little
    auto mesh = std::make_shared<MeshData>();
    const Quat turn = Quat::Look(eye);
    for (int i = 0; i <= Across; ++i)
        for (int k = 0; k < Around; ++k) {
            const Vec3 direction =
                turn * (Quat::Euler(0, 0, 360.0f * float(k) / Around) * Quat::Euler(0, Lerp(First, Last, float(i) / Across), 0)) * Vec3::Forward();
            MeshVertex vertex{direction * (radius * size), -direction};
            Put(vertex.color, color);
            vertex.glow = glow;
            mesh->vertices.push_back(vertex);
            if (i == Across) continue;
            const auto a = uint32_t(i * Around + k), b = uint32_t(i * Around + (k + 1) % Around), c = a + Around, d = b + Around;
            mesh->indices.insert(mesh->indices.end(), {a, b, c, b, d, c});
        }
    const float reach = radius * size;
    mesh->bounds = {{-reach, -reach, -reach}, {reach, reach, reach}};
    return mesh;
}

void Map_PlanetSurface::Show(const char* name, Mesh mesh, bool hasInk, Transform* parent) {
    auto& renderer = SceneObject::Create(name, parent ? parent : &GetTransform()).Add<MeshRenderer>();
    renderer.hasInk = hasInk;
    renderer.castsShadow = hasInk;
    renderer.SetMesh(std::move(mesh));
}

void Map_PlanetSurface::FindSpots() {
    const auto& planet = *GetInParents<Map_Planet>();
    for (const auto& item : planet.Levels()) {
        const auto land = std::ranges::find(_lands, item->Pack, &MapLand::pack);
        if (land == _lands.end()) continue;
        _spots.push_back({Towards(item->Top()), int(land - _lands.begin()), 1.1f});
        _spots.push_back({Towards(item->CarConnector().Position()), -1, 1.2f}); // room for the player's car
    }
    for (const auto* house : planet.Object().GetAllInChildren<Map_PlaceMarker>())
        _spots.push_back({GetTransform().Rotation().Inverse() * (house->GetTransform().Rotation() * Vec3{0, 0, -1}), -1, 1.7f});
}

Vec3 Map_PlanetSurface::Towards(Vec3 point) const { return (GetTransform().Rotation().Inverse() * (point - GetTransform().Position())).Normalized(); }

std::pair<float, int> Map_PlanetSurface::LandAt(Vec3 direction) const {
    std::pair<float, int> best = {-100, 0};
    float other = -100; // distance to the shore of the second closest land
    for (const Spot& spot : _spots) {
        if (spot.land < 0) continue;
        const float inside = 2.5f - std::acos(std::clamp(Dot(spot.direction, direction), -1.0f, 1.0f)) * radius;
        if (spot.land == best.second) {
            best.first = std::max(best.first, inside);
        } else if (inside > best.first) {
            other = std::exchange(best, {inside, spot.land}).first;
        } else {
            other = std::max(other, inside);
        }
    }
    constexpr float Strait = 0.4f; // half the width of the water between two lands
    best.first = std::min(best.first + 0.45f * Noise(direction * 3), (best.first - other) / 2 - Strait);
    return best;
}

Mesh Map_PlanetSurface::MakeGround() const {
    std::vector<Vec3> corners;
    auto mesh = std::make_shared<MeshData>();
    MakeBall(5, corners, mesh->indices);
    mesh->ground.resize(corners.size());
    for (size_t i = 0; i < corners.size(); ++i) {
        const auto [inside, land] = LandAt(corners[i]);
        GroundVertex& vertex = mesh->ground[i];
        vertex.position = corners[i] * radius;
        vertex.normal = corners[i];
        vertex.edge = inside;
        vertex.light = inside > 0 ? Noise(corners[i] * 5) - 0.5f : Noise(corners[i] * 2.5f) - 0.62f;
        vertex.dark = Noise(corners[i] * 6 + Vec3{4, 1, 2}) - 0.62f;
        Put(vertex.inside, _lands.empty() ? _sea : _lands[size_t(land)].color);
        Put(vertex.outside, _sea);
        vertex.water[1] = 255;
    }
    return mesh;
}

Mesh Map_PlanetSurface::MakeRoads() {
    auto mesh = std::make_shared<MeshData>();
    const auto& planet = *GetInParents<Map_Planet>();
    for (const auto& from : planet.Levels()) {
        const auto* config = LevelsConfig::Instance().GetLevelInfo(from->Pack, from->Level);
        if (!config) continue;
        for (const auto& next : config->LevelsToOpen) {
            const auto* to = planet.GetLevel_ItemByPackAndLevel(next.Pack, next.Level);
            if (!to) continue;
            const Vec3 a = Towards(from->Top()), b = Towards(to->Top());
            const float length = std::acos(std::clamp(Dot(a, b), -1.0f, 1.0f)) * radius;
            for (float at = 0.85f; at < length - 0.8f; at += 0.42f) {
                const Vec3 direction = (a * (1 - at / length) + b * (at / length)).Normalized(), ahead = (b - a).Normalized();
                Shape tile{.kind = Shape::Kind::Box,
                           .position = direction * (radius + 0.02f),
                           .rotation = Quat::Look(ahead - direction * Dot(ahead, direction), direction),
                           .size = {0.24f, 0.08f, 0.28f},
                           .bevel = 0.03f,
                           .color = _road};
                BuildShape(tile, {0.5f, 1}, *mesh);
                _spots.push_back({direction, -1, 0.5f});
            }
        }
    }
    return mesh;
}

Mesh Map_PlanetSurface::MakeScenery() const {
    auto mesh = std::make_shared<MeshData>();
    std::mt19937 rng(7);
    const auto draw = [&](float from, float to) { return from + (to - from) * float(rng() % 10000) / 10000; };
    for (int l = 0; l < int(_lands.size()); ++l) {
        const MapLand& land = _lands[size_t(l)];
        std::vector<MeshData> kinds; // one mesh per kind of object, without details that are too small to see, such as edges of windows
        for (const std::string& file : land.things)
            BuildCompound(Models::ReadShapes(file), {.sides = 0.7f, .longest = 1, .finest = 0.025f, .slanted = 0.05f}, true, kinds.emplace_back());
        std::vector<const Spot*> homes;
        for (const Spot& spot : _spots)
            if (spot.land == l) homes.push_back(&spot);
        if (homes.empty() || kinds.empty()) continue;
        std::vector<Vec3> taken;
        for (int tries = 0; tries < land.count * 12 && int(taken.size()) < land.count; ++tries) {
            const Vec3 home = homes[rng() % homes.size()]->direction;
            const Vec3 direction = (home + Vec3{draw(-0.3f, 0.3f), draw(-0.3f, 0.3f), draw(-0.3f, 0.3f)}).Normalized();
            const auto [inside, here] = LandAt(direction);
            const auto isNear = [&](Vec3 other, float distance) { return Distance(direction, other) * radius < distance; };
            if (inside < 0.4f || here != l ||
                std::ranges::any_of(_spots,
                                    [&](const Spot& spot) {
                                        if (isNear(spot.direction, spot.size)) return true;
                                        // The camera looks from the pole: a tall object between it and a level would hide the level.
                                        return spot.land >= 0 && direction.y < spot.direction.y && isNear(spot.direction, 1.9f);
                                    }) ||
                std::ranges::any_of(taken, [&](Vec3 other) { return isNear(other, 0.7f); }))
                continue;
            taken.push_back(direction);
            const Quat stand = Upright(direction, draw(0, 360));
            const float size = draw(0.8f, 1.2f);
            Append(*mesh, kinds[rng() % kinds.size()], direction * radius, stand, size);
        }
    }
    return mesh;
}

Mesh Map_PlanetSurface::MakeStars() const {
    constexpr float Away = 70;
    const Color colors[] = {Color::Hex(0xFFFFFF), Color::Hex(0xFFF0D2), Color::Hex(0xBFD4FF), Color::Hex(0x8FB4FF)};
    std::mt19937 rng(11);
    const auto draw = [&] { return float(rng() % 2001) / 1000 - 1; };
    auto mesh = std::make_shared<MeshData>();
    while (int(mesh->vertices.size()) < _stars * 4) {
        const Vec3 point{draw(), draw(), draw()};
        if (point.Length() > 1 || point.Length() < 0.1f) continue; // distributes the stars evenly
        const Vec3 direction = point.Normalized();
        const float bright = draw(), size = 0.11f + 0.14f * bright * bright * bright * bright;
        const Quat rotation = Upright(direction, draw() * 45);
        const auto first = uint32_t(mesh->vertices.size());
        for (const Vec3 corner : {Vec3{-1, 0, -1}, Vec3{-1, 0, 1}, Vec3{1, 0, 1}, Vec3{1, 0, -1}}) {
            MeshVertex vertex{direction * Away + rotation * (corner * size), -direction};
            Put(vertex.color, colors[first / 4 % std::size(colors)]);
            vertex.glow = 255;
            mesh->vertices.push_back(vertex);
        }
        // The triangles face inward, since the stars surround the camera.
        mesh->indices.insert(mesh->indices.end(), {first, first + 2, first + 1, first, first + 3, first + 2});
    }
    mesh->bounds = {{-Away, -Away, -Away}, {Away, Away, Away}};
    return mesh;
}
