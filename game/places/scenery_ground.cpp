#include "engine/core/workers.h"
#include "engine/render/compound_mesh.h"
#include "game/places/scenery.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <optional>
#include <random>

// Meshes of the ground: its painted regions, curbs along the streets, grass and stones, and the light of lanterns.

namespace Scenery {
void Put(uint8_t (&into)[4], const Color& color, float light, const Color& tint) {
    const float parts[] = {color.r * tint.r, color.g * tint.g, color.b * tint.b};
    for (int i = 0; i < 3; ++i) into[i] = uint8_t(std::lround(Clamp01(parts[i] * light) * 255));
    into[3] = 255;
}

namespace {
/// Combines the distances to the edges of two regions of one kind. Where the regions meet, the corner is rounded.
float CombineDistances(float a, float b) {
    constexpr float Round = 2;
    const float both = std::max(0.0f, Round - std::abs(a - b));
    return std::max(a, b) + both * both / (4 * Round);
}

/// One square of the painted ground. Regions of one kind merge; kinds are drawn on top of each other in the order of the layout's
/// file.
class GroundMesh {
public:
    GroundMesh(const LevelLayout& layout, Vec3 from, float size) : _layout(layout), _from(from), _size(size) {
        for (const auto& region : layout.ground) {
            if (region.max.x < from.x || region.min.x > from.x + size || region.max.z < from.z || region.min.z > from.z + size) continue;
            auto layer = std::ranges::find(_layers, region.kind, &Layer::kind);
            if (layer == _layers.end()) layer = _layers.insert(layer, {region.kind, region.color, {}, {}});
            layer->regions.push_back(&region);
        }
        for (Layer& layer : _layers)
            for (const auto& region : layout.ground)
                if (region.isGap && region.kind != layer.kind) layer.gaps.push_back(&region);
        for (int z = 0; z <= TintCount; ++z)
            for (int x = 0; x <= TintCount; ++x) _tints[z][x] = TintAt(layout, from + Vec3{float(x), 0, float(z)} * (size / TintCount));
        _parts[1]->hasWater = true;
        Fill(from, size);
        for (const auto& mesh : _parts) Measure(*mesh);
    }
    std::vector<Mesh> Take() { return {_parts[0], _parts[1]}; }

private:
    static constexpr float Smallest = 0.32f, Largest = 1.3f;
    static constexpr float Shade = 0.45f; // units; width of the dark rim outside each edge, as in the shader

    /// Returns the brightness near a cell's second edge, since the shader draws the dark rim of only one edge per cell.
    static float Darken(float distance) {
        const float near = Clamp01(1 + distance / 0.4f);
        return std::pow(1 - 0.3f * near * near * (3 - 2 * near), 1 / 2.2f);
    }

    struct Layer {
        std::string kind;
        Color color;
        std::vector<const LevelLayout::Region*> regions, gaps;

        float Distance(Vec3 point) const {
            float inside = -99;
            for (const auto* region : regions) inside = CombineDistances(inside, region->Distance(point));
            for (const auto* gap : gaps) inside = std::min(inside, -gap->Distance(point));
            return inside;
        }
    };

    /// Adds small cells along the edges, and large ones elsewhere.
    void Fill(Vec3 from, float size) {
        if (from.x >= _layout.x1 + 12 || from.z >= _layout.z1 + 12 || from.x + size <= _layout.x0 - 12 || from.z + size <= _layout.z0 - 12) return;
        const Vec3 center = from + Vec3{size / 2, 0, size / 2};
        const float drift = _layout.style->isPaved ? 0 : std::abs(Drift(center));
        const bool hasCurve = drift > 0.95f && drift < 1.4f;
        const Layer *top = nullptr, *edge = nullptr; // the topmost layer that covers this cell, and one above it whose edge crosses the cell
        const Layer* shade = nullptr;                // a higher layer whose edge is near, but outside this cell
        for (size_t i = _layers.size(); i-- > 0 && !top;) {
            const float here = _layers[i].Distance(center), away = std::abs(here) - size * 0.75f;
            if (!edge && !shade && away >= 0 && away < Shade && here < 0) shade = &_layers[i];
            else if (!edge && away < (shade ? 0 : Shade)) edge = &_layers[i];
            else if (here > 0) top = &_layers[i];
        }
        if (!edge) edge = std::exchange(shade, nullptr);
        if (size > Largest || (hasCurve && size > Largest * 0.6f) || (edge && size > Smallest * 1.1f)) {
            const float half = size / 2;
            for (const Vec3 step : {Vec3{0, 0, 0}, Vec3{half, 0, 0}, Vec3{0, 0, half}, Vec3{half, 0, half}}) Fill(from + step, half);
            return;
        }
        const Color& below = top ? top->color : _layout.style->floor;
        const Color& above = edge ? edge->color : below;
        const auto isWater = [](const Layer* layer) { return layer && layer->kind == "water"; }; // a tint would dull the water's shine
        const uint8_t water[] = {uint8_t(isWater(edge ? edge : top) ? 255 : 0), uint8_t(isWater(top) ? 255 : 0)};
        MeshData& mesh = *_parts[water[0] || water[1]];
        const auto first = uint32_t(mesh.ground.size());
        constexpr float Seam = 0.005f; // cells overlap, or the sky would show through where small ones border on a large one
        const float low = -Seam, high = size + Seam;
        for (const Vec3 corner : {Vec3{low, 0, low}, Vec3{low, 0, high}, Vec3{high, 0, high}, Vec3{high, 0, low}}) {
            GroundVertex vertex;
            vertex.position = from + corner;
            const float inEdge = edge ? edge->Distance(vertex.position) : 9, inShade = shade ? shade->Distance(vertex.position) : 9;
            const float light = shade ? Darken(inShade) : 1;
            const Color tint = Tint(vertex.position);
            Put(vertex.inside, above, light, water[0] ? Color() : tint);
            Put(vertex.outside, below, light, water[1] ? Color() : tint);
            vertex.edge = edge ? inEdge : isWater(top) ? top->Distance(vertex.position) : 5;
            std::ranges::copy(water, vertex.water);
            SetPatches(vertex, edge && inEdge > 0 ? edge : top, std::min(std::abs(inEdge), std::abs(inShade)));
            mesh.ground.push_back(vertex);
        }
        for (const uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.indices.push_back(first + index);
    }

    /// Makes lighter and darker patches on the ground: mown stripes on lawns, repaired squares in town, otherwise traces of wind and
    /// water. `free` is the distance to the nearest edge.
    void SetPatches(GroundVertex& vertex, const Layer* ground, float free) const {
        const Vec3 p = vertex.position;
        if (_layout.style->isPaved && ground && ground->kind == "grass") {
            vertex.light = 1 - std::abs(std::fmod((p.x - _layout.x0 + 12) / Largest, 4.0f) - 2); // linear within each cell, so interpolation is exact
            vertex.dark = -1;
        } else if (_layout.style->isPaved) {
            vertex.light = InRepairedSquare(p, 9, 3);
            vertex.dark = InRepairedSquare(p + Vec3{4, 0, 2}, 7.5f, 11);
            vertex.patches = 110;
        } else {
            const float drift = Drift(p);
            vertex.light = drift - 1.15f;
            vertex.dark = -drift - 1.2f;
        }
        const float most = 3 * (free - 0.35f);
        vertex.light = std::min(vertex.light, most);
        vertex.dark = std::min(vertex.dark, most);
    }
    static float Drift(Vec3 p) {
        return std::sin(p.x * 0.45f + 1.3f * std::sin(p.z * 0.33f)) + std::sin(p.z * 0.41f + 0.9f * std::sin(p.x * 0.27f)) +
               0.22f * std::sin(p.x * 1.1f + 2 * std::sin(p.z * 0.7f));
    }

    /// Interpolates the tint between a few points of the square, since it changes slowly.
    Color Tint(Vec3 point) const {
        const Vec3 at = (point - _from) * (TintCount / _size);
        const int x = std::clamp(int(at.x), 0, TintCount - 1), z = std::clamp(int(at.z), 0, TintCount - 1);
        const float across = at.x - float(x);
        return Lerp(Lerp(_tints[z][x], _tints[z][x + 1], across), Lerp(_tints[z + 1][x], _tints[z + 1][x + 1], across), at.z - float(z));
    }

    /// Returns how far a point is inside a repaired rectangle of pavement; negative outside. There is at most one in each square of
    /// `raster` units.
    static float InRepairedSquare(Vec3 point, float raster, int seed) {
        const float column = std::floor(point.x / raster), row = std::floor(point.z / raster);
        const auto hash = uint32_t(int(column) * 73856093 ^ int(row) * 19349663 ^ seed * 83492791) * 2654435761u;
        if (hash % 5 > 2) return -1;
        const Vec3 half{0.8f + float(hash >> 8 & 15) * 0.1f, 0, 0.7f + float(hash >> 12 & 15) * 0.1f};
        const Vec3 center{(column + 0.35f + float(hash >> 16 & 15) * 0.02f) * raster, 0, (row + 0.35f + float(hash >> 20 & 15) * 0.02f) * raster};
        return std::min(half.x - std::abs(point.x - center.x), half.z - std::abs(point.z - center.z));
    }

    static constexpr int TintCount = 10;

    const LevelLayout& _layout;
    const Vec3 _from;
    const float _size;
    Color _tints[TintCount + 1][TintCount + 1];
    std::vector<Layer> _layers;
    std::shared_ptr<MeshData> _parts[2] = {std::make_shared<MeshData>(), std::make_shared<MeshData>()}; // the dry part, and the part with water
};

/// Builds a mesh of flat triangles. Unless a `light` normal is given, each is lit by its own.
class Facets {
public:
    void Triangle(Vec3 a, Vec3 b, Vec3 c, const Color& color, float glow = 0, std::optional<Vec3> light = {}) {
        const Vec3 normal = light.value_or(Cross(b - a, c - a).Normalized());
        for (const Vec3 corner : {a, b, c}) {
            MeshVertex vertex;
            vertex.position = corner;
            vertex.normal = normal;
            Put(vertex.color, color);
            vertex.glow = uint8_t(glow * 255);
            _mesh->indices.push_back(uint32_t(_mesh->vertices.size()));
            _mesh->vertices.push_back(vertex);
        }
    }
    void Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, const Color& color, std::optional<Vec3> light = {}) {
        Triangle(a, b, c, color, 0, light);
        Triangle(a, c, d, color, 0, light);
    }
    /// A pointed leaf with three sides.
    void Blade(Vec3 foot, Vec3 tip, float width, const Color& color) {
        const Vec3 side = Vec3{tip.z - foot.z, 0, foot.x - tip.x}.Normalized() * (width / 2), back = Cross(side, Vec3::Up()) * 0.8f;
        Triangle(foot - side, tip, foot + side, color);
        Triangle(foot + side, tip, foot + back, color);
        Triangle(foot + back, tip, foot - side, color);
    }
    /// Adds an eight-sided lump, for a stone or a blossom.
    void Lump(Vec3 center, Vec3 half, float yaw, const Color& color, float glow = 0) {
        const Quat rotation = Quat::Euler(0, yaw, 0);
        Vec3 round[4];
        for (int i = 0; i < 4; ++i) round[i] = center + rotation * (Quat::Euler(0, 90.0f * float(i), 0) * Vec3::Forward() * half);
        for (int i = 0; i < 4; ++i) {
            Triangle(center + Vec3{0, half.y, 0}, round[i], round[(i + 1) % 4], color, glow);
            Triangle(center - Vec3{0, half.y, 0}, round[(i + 1) % 4], round[i], color, glow);
        }
    }
    Mesh Take() {
        Measure(*_mesh);
        return std::move(_mesh);
    }

private:
    std::shared_ptr<MeshData> _mesh = std::make_shared<MeshData>();
};

/// Returns how far a point is inside the streets; negative outside.
float OnStreet(const LevelLayout& layout, Vec3 point) {
    float street = -9;
    for (const auto& region : layout.ground)
        if (region.kind == "road" && region.Reaches(point)) street = CombineDistances(street, region.Distance(point));
    return street;
}
/// True if something other than a road or a path is painted there.
bool IsCovered(const LevelLayout& layout, Vec3 point) {
    return std::ranges::any_of(layout.ground, [&](const auto& region) {
        return region.kind != "road" && region.kind != "path" && region.Reaches(point) && region.Distance(point) > 0.1f;
    });
}

/// Adds the stones along the edges of the streets. Finds these edges by marching squares.
void AddCurbs(const LevelLayout& layout, Vec3 from, float size, Facets& facets) {
    constexpr float Cell = 0.8f, Width = 0.3f, Height = 0.1f;
    const Color stone = Color::Hex(0xE3D8CB);
    const int count = int(std::lround(size / Cell));
    std::vector<float> field(size_t((count + 1) * (count + 1)));
    const auto at = [&](int x, int z) { return from + Vec3{float(x) * Cell, 0, float(z) * Cell}; };
    for (int z = 0; z <= count; ++z)
        for (int x = 0; x <= count; ++x) field[size_t(z * (count + 1) + x)] = OnStreet(layout, at(x, z));
    const auto outward = [&](Vec3 p) {
        constexpr float Step = 0.05f;
        const Vec3 rise{OnStreet(layout, p + Vec3{Step, 0, 0}) - OnStreet(layout, p - Vec3{Step, 0, 0}), 0,
                        OnStreet(layout, p + Vec3{0, 0, Step}) - OnStreet(layout, p - Vec3{0, 0, Step})};
        return rise.Normalized() * -1;
    };
    for (int z = 0; z < count; ++z)
        for (int x = 0; x < count; ++x) {
            static constexpr int Corners[][2] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
            Vec3 ends[4];
            int found = 0;
            for (int i = 0; i < 4; ++i) {
                const auto &a = Corners[i], &b = Corners[(i + 1) % 4];
                const float before = field[size_t((z + a[1]) * (count + 1) + x + a[0])], after = field[size_t((z + b[1]) * (count + 1) + x + b[0])];
                if ((before > 0) == (after > 0)) continue;
                const Vec3 start = at(x + a[0], z + a[1]), end = at(x + b[0], z + b[1]);
                ends[found++] = start + (end - start) * (before / (before - after));
            }
            for (int i = 0; i + 1 < found; i += 2) {
                if (IsCovered(layout, ends[i]) || IsCovered(layout, ends[i + 1])) continue;
                Vec3 a = ends[i], b = ends[i + 1], outA = outward(a), outB = outward(b);
                if (Cross(b - a, outA).y < 0) std::swap(a, b), std::swap(outA, outB); // the street is on the left
                const Vec3 up{0, Height, 0};
                // The sides are lit like the top: about a pixel wide, they would otherwise look like a broken dark line.
                facets.Quad(a, b, b + outB * 0.05f + up, a + outA * 0.05f + up, stone, Vec3::Up());
                facets.Quad(a + outA * 0.05f + up, b + outB * 0.05f + up, b + outB * Width + up, a + outA * Width + up, stone);
                facets.Quad(a + outA * Width + up, b + outB * Width + up, b + outB * (Width + 0.05f), a + outA * (Width + 0.05f), stone, Vec3::Up());
            }
        }
}

/// Adds the joints between the slabs of sidewalks and squares.
void AddJoints(const LevelLayout& layout, Vec3 from, float size, Facets& facets) {
    constexpr float Slab = 3.2f, Step = 0.4f, Half = 0.035f, Height = 0.012f;
    const auto slabs = [&](Vec3 point) { // returns the color of the slabs; empty where there are none
        const LevelLayout::Region* top = nullptr;
        for (const auto& region : layout.ground)
            if (region.Reaches(point) && region.Distance(point) > 0) top = &region;
        if (OnStreet(layout, point) > -0.4f && (!top || top->kind == "path")) return std::optional<Color>();
        const bool isPaved = !top || top->kind == "path" || top->kind == "plaza";
        return isPaved ? std::optional(top ? top->color : layout.style->floor) : std::nullopt;
    };
    for (const bool isAcross : {false, true}) {
        const Vec3 along = isAcross ? Vec3::Right() : Vec3::Forward(), aside = isAcross ? Vec3::Forward() : Vec3::Right();
        const float first = Dot(from, aside);
        for (float line = std::ceil(first / Slab) * Slab; line < first + size; line += Slab) {
            const Vec3 start = aside * line + along * Dot(from, along);
            std::optional<Color> color;
            float begin = 0;
            for (float at = 0; at < size + Step / 2; at += Step) {
                const auto here = at < size - Step / 2 ? slabs(start + along * (at + Step / 2)) : std::nullopt;
                if (here == color) continue;
                if (color) {
                    const Vec3 a = start + along * begin + Vec3::Up() * Height, b = start + along * at + Vec3::Up() * Height;
                    const Vec3 side = aside * (isAcross ? Half : -Half);
                    facets.Quad(a + side, b + side, b - side, a - side, {color->r * 0.86f, color->g * 0.84f, color->b * 0.86f, 1});
                }
                color = here;
                begin = at;
            }
        }
    }
}

/// Adds grass, flowers, pebbles and shards: on lawns in town, elsewhere outside the painted regions.
void Scatter(const LevelLayout& layout, Vec3 from, float size, Facets& facets) {
    using Growth = EnvironmentStyle::Growth;
    const Growth& growth = layout.style->growth;
    std::minstd_rand rng(uint32_t(std::abs(std::lround(from.x * 31 + from.z * 17))) + 7); // a fixed seed: the same grass every time
    const auto between = [&](float low, float high) { return low + (high - low) * float(rng() % 4096) / 4095; };
    constexpr float Cell = 1.5f;
    for (float x = 0; x < size; x += Cell)
        for (float z = 0; z < size; z += Cell) {
            const Vec3 position = from + Vec3{x + between(0.0f, Cell), 0, z + between(0.0f, Cell)};
            const float kind = between(0.0f, 1.0f), yaw = between(0.0f, 360.0f), scale = between(1, 1.6f);
            if (kind > growth.density || position.x < layout.x0 || position.x > layout.x1 || position.z < layout.z0 || position.z > layout.z1)
                continue;
            const LevelLayout::Region* top = nullptr;
            for (const auto& region : layout.ground)
                if (region.Reaches(position) && region.Distance(position) > -0.5f) top = &region;
            if (layout.style->isPaved ? !top || top->kind != "grass" || top->Distance(position) < 0.4f : top != nullptr) continue;
            const float pick = kind / growth.density;
            const auto grown = std::ranges::find_if(growth.kinds, [&](const auto& each) { return pick > each.from; });
            if (grown == growth.kinds.end()) continue;
            const Color color = grown->color;
            switch (grown->is) {
            case Growth::Type::daisy:
            case Growth::Type::blossom:
                facets.Lump(position + Vec3{0, 0.12f, 0}, Vec3{0.12f, 0.07f, 0.12f} * scale, yaw, color);
                if (grown->is == Growth::Type::daisy)
                    facets.Lump(position + Vec3{0, 0.17f, 0}, Vec3{0.05f, 0.05f, 0.05f} * scale, yaw, Color::Hex(0xFFC21F));
                break;
            case Growth::Type::grass:
                for (int i = 0; i < 4; ++i) {
                    const Vec3 lean = Quat::Euler(0, yaw + 90.0f * float(i) + 20, 0) * Vec3::Forward();
                    facets.Blade(position + lean * 0.03f,
                                 position + (lean * (0.13f + 0.05f * float(i % 2)) + Vec3{0, 0.3f + 0.08f * float(i % 2), 0}) * scale, 0.09f, color);
                }
                break;
            case Growth::Type::shard: facets.Lump(position + Vec3{0, 0.1f, 0}, Vec3{0.07f, 0.16f, 0.12f} * scale, yaw, color, 0.55f); break;
            case Growth::Type::stone:
                facets.Lump(position + Vec3{0, 0.04f, 0}, Vec3{0.16f, 0.1f, 0.12f} * scale, yaw, color);
                if (pick < 0.2f) facets.Lump(position + Vec3{0.22f, 0.03f, 0.05f}, Vec3{0.09f, 0.07f, 0.1f} * scale, yaw + 40, color);
                break;
            }
        }
}

/// Calls `work` for each square of the environment, on all threads, and returns the meshes.
std::vector<Mesh> BySquares(const LevelLayout& layout, const std::function<std::vector<Mesh>(Vec3 from, float size)>& work) {
    constexpr float Size = 20.8f; // units; 64 of the ground's smallest cells
    const int columns = int((layout.x1 - layout.x0 + 24) / Size) + 1, rows = int((layout.z1 - layout.z0 + 24) / Size) + 1;
    std::vector<std::vector<Mesh>> squares(size_t(columns * rows));
    Workers::ForEach(columns * rows, [&](int i) {
        squares[size_t(i)] = work(Vec3{layout.x0 - 12 + float(i % columns) * Size, 0, layout.z0 - 12 + float(i / columns) * Size}, Size);
    });
    std::vector<Mesh> meshes;
    for (const auto& square : squares)
        std::ranges::copy_if(square, std::back_inserter(meshes), [](const Mesh& mesh) { return !mesh->indices.empty(); });
    return meshes;
}
}

std::vector<Mesh> MakeGround(const LevelLayout& layout) {
    return BySquares(layout, [&](Vec3 from, float size) { return GroundMesh(layout, from, size).Take(); });
}

std::vector<Mesh> MakeGroundDetails(const LevelLayout& layout) {
    return BySquares(layout, [&](Vec3 from, float size) {
        Facets facets;
        if (layout.style->isPaved) {
            AddCurbs(layout, from, size, facets);
            AddJoints(layout, from, size, facets);
        }
        Scatter(layout, from, size, facets);
        return std::vector{facets.Take()};
    });
}

std::vector<Light> FindLights(const LevelLayout& layout, bool isNight) {
    std::vector<Light> lights;
    const auto add = [&](Vec3 position, float radius, uint32_t color, float opacity) {
        Color light = Color::Hex(color);
        light.a = opacity;
        lights.push_back({position, radius, light});
    };
    for (const LevelLayout::Prop& prop : layout.props) {
        const Vec3 position = prop.spot.position;
        if (prop.kind == "lantern") {
            add(position, 3.6f, 0xFFA94F, 0.7f);
        } else if (prop.kind == "lamp" && isNight) {
            const Vec3 below = position + prop.spot.Rotation() * Vec3{0.74f, 0, 0};
            add(below, 3.8f, 0xFFE0A0, 0.6f);
        } else if (prop.kind == "crystal") add(position, 3 * prop.scale, 0x4FD8FF, 0.6f);
        else if (prop.kind == "giant_crystal") add(position, 6.5f * prop.scale, 0x4FD8FF, 0.6f);
    }
    return lights;
}
}
