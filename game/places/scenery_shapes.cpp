#include "game/places/scenery_shapes.h"

#include "engine/core/text.h"
#include "game/places/scenery.h"

#include <algorithm>

namespace Scenery {
namespace {
Color Lighter(Color color, float by) {
    return {std::clamp(color.r * by, 0.0f, 1.0f), std::clamp(color.g * by, 0.0f, 1.0f), std::clamp(color.b * by, 0.0f, 1.0f), 1};
}

Shape Make(Shape::Kind kind, Vec3 position, Vec3 size, Color color, Vec3 angles = {}, float bevel = -1, float glow = 0) {
    Shape shape;
    shape.kind = kind;
    shape.position = position;
    shape.size = size;
    shape.color = color;
    shape.rotation = Quat::Euler(angles);
    shape.bevel = bevel;
    shape.gloss = 0;
    shape.glow = glow;
    return shape;
}
using K = Shape::Kind;

Color WallColor(const LevelLayout::House& house) {
    static const Color walls[] = {Color::Hex(0xC98573), Color::Hex(0xD3B074), Color::Hex(0x86A8A4), Color::Hex(0xA9C0CC), Color::Hex(0xA3C09A)};
    return walls[std::clamp(house.color, 0, 4)];
}

void AddCopy(std::vector<Shape>& shapes, const Kind& prop, Vec3 position, const Quat& rotation, float scale) {
    for (Shape shape : prop.shapes) {
        shape.position = rotation * shape.position * scale + position;
        shape.rotation = rotation * shape.rotation;
        shape.size *= scale;
        shape.bevel *= scale;
        shapes.push_back(shape);
    }
}

/// A garden between the houses: a lawn inside a low wall, with a few props.
std::vector<Shape> GardenShapes(const LevelLayout::House& garden, int number) {
    constexpr float Apart = 2.8f, // units between props
        Small = 0.78f;            // scale of the props, so that they don't hide the road behind them
    const float width = garden.size.x, height = garden.size.y, depth = garden.size.z;
    const Color wall = Lighter(WallColor(garden), 1.1f);
    std::vector<Shape> shapes;
    const int stripes = std::max(1, int(width / 1.3f)); // stripes of the mown lawn
    for (int i = 0; i < stripes; ++i)
        shapes.push_back(Make(K::Box, {(float(i) + 0.5f) / float(stripes) * width - width / 2, 0.06f, 0}, {width / float(stripes), 0.12f, depth},
                              Color::Hex(i % 2 ? 0x9CC98C : 0xA8D398), {}, 0));
    for (const float side : {-0.5f, 0.5f}) {
        shapes.push_back(Make(K::Box, {side * width, height / 2, 0}, {0.24f, height, depth + 0.24f}, wall));
        shapes.push_back(Make(K::Box, {0, height / 2, side * depth}, {width, height, 0.24f}, wall));
    }
    const int columns = std::max(1, int(width / Apart)), rows = std::max(1, int(depth / Apart));
    for (int i = 0; i < columns * rows; ++i) {
        static const char* const props[] = {"tree", "flowerbed", "tree", "parasol", "bush"};
        const Kind* prop = FindKind(props[(i + number) % 5]);
        if (!prop) continue;
        const Vec3 position{(float(i % columns) + 0.5f) / float(columns) * width - width / 2, 0.1f,
                            (float(i / columns) + 0.5f) / float(rows) * depth - depth / 2};
        AddCopy(shapes, *prop, position, {}, Small);
    }
    return shapes;
}
}

std::vector<Shape> HouseShapes(const LevelLayout::House& house, const std::vector<std::string>& roofs, int number) {
    const Color wall = WallColor(house);
    const float width = house.size.x, height = house.size.y, depth = house.size.z;
    if (height < 1) return GardenShapes(house, number);
    std::vector<Shape> shapes = {Make(K::Box, {0, height / 2, 0}, {width, height, depth}, wall),
                                 Make(K::Box, {0, height + 0.1f, 0}, {width + 0.24f, 0.34f, depth + 0.24f}, Lighter(wall, 1.18f)),
                                 Make(K::Box, {0, height + 0.16f, 0}, {width - 0.3f, 0.28f, depth - 0.3f}, Lighter(wall, 0.72f))};
    const Kind* roof = roofs.empty() ? nullptr : FindKind("roof_" + roofs[size_t(number) % roofs.size()]);
    if (roof) { // places the prop along the longer side, as large as possible
        const float scale = std::min({1.2f, std::min(width, depth) * 0.42f / roof->radius, std::max(width, depth) * 0.36f / roof->radius});
        const Quat rotation = Quat::Euler(0, width < depth ? 90 : 0, 0);
        AddCopy(shapes, *roof, {0, height + 0.3f, 0}, rotation, scale);
    }
    return shapes;
}

namespace {
/// Adds a flat rectangle. `right` and `up` are its half extents.
void AddPaper(MeshData& mesh, Vec3 center, Vec3 right, Vec3 up, const Color& color, uint8_t glow = 0) {
    const auto first = uint32_t(mesh.vertices.size());
    for (const Vec3 corner : {right * -1 - up, right - up, right + up, up - right}) {
        MeshVertex& vertex = mesh.vertices.emplace_back();
        vertex.position = center + corner;
        vertex.normal = Cross(right, up).Normalized();
        Put(vertex.color, color);
        vertex.glow = glow;
    }
    for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.indices.push_back(first + corner);
}

/// Adds seams across the roof. Without them, a large roof would look like bare floor.
void AddSeams(const LevelLayout::House& house, MeshData& mesh) {
    constexpr float Apart = 1.5f, Half = 0.03f, Edge = 0.17f;
    const bool isDeep = house.size.z > house.size.x;
    const float length = std::max(house.size.x, house.size.z) - 2 * Edge, across = std::min(house.size.x, house.size.z) / 2 - Edge;
    const int parts = std::max(1, int(length / Apart));
    for (int i = 1; i < parts; ++i) {
        const float at = length * (float(i) / float(parts) - 0.5f);
        AddPaper(mesh, Vec3{isDeep ? 0 : at, house.size.y + 0.308f, isDeep ? at : 0}, Vec3::Forward() * (isDeep ? Half : across),
                 Vec3::Right() * (isDeep ? across : Half), Lighter(WallColor(house), 0.6f));
    }
}

/// Adds a striped awning above a shop's windows.
void AddAwning(MeshData& mesh, const Quat& face, float width, float out, const Color& color) {
    constexpr float Top = 1.62f, Drop = 0.3f, Deep = 0.55f, Hem = 0.07f;
    const int stripes = int(width / 0.45f) | 1; // odd, so that both ends have the same color
    const float half = width / float(stripes) / 2;
    for (int i = 0; i < stripes; ++i)
        AddPaper(mesh, face * Vec3{float(2 * i + 1 - stripes) * half, Top - Drop / 2, out + Deep / 2}, face * Vec3{half, 0, 0},
                 face * Vec3{0, Drop / 2, -Deep / 2}, i % 2 ? Color::Hex(0xF6E3B4) : color);
    AddPaper(mesh, face * Vec3{0, Top - Drop - Hem, out + Deep}, face * Vec3{width / 2, 0, 0}, {0, Hem, 0}, Lighter(color, 0.75f));
}
}

void AddWindowsAndSeams(const LevelLayout::House& house, int number, MeshData& mesh) {
    if (house.size.y < 1) return; // gardens have neither windows nor a roof
    AddSeams(house, mesh);
    constexpr float Apart = 1.25f, Thickness = 0.03f;
    static const Color paints[] = {Color::Hex(0x4FB3B3), Color::Hex(0xEF7F6A), Color::Hex(0xF2C14E), Color::Hex(0xEF7F6A), Color::Hex(0xF2C14E)};
    const Color paint = paints[std::clamp(house.color, 0, 4)]; // contrasts with the wall
    const Quat rotation = Quat::Euler(0, house.yaw, 0);
    for (int side = 0; side < 4; ++side) {
        const Quat face = Quat::Euler(0, 90.0f * float(side), 0);
        const Vec3 outward = face * Vec3::Forward();
        if (Dot(rotation * outward, Vec3{-0.82f, 0, -0.57f}) < 0.25f) continue;
        const float along = side % 2 ? house.size.z : house.size.x, out = (side % 2 ? house.size.x : house.size.z) / 2 + Thickness;
        const int count = int((along - 0.8f) / Apart), door = count > 1 ? number % count : -1;
        const bool isShop = side == 2 && count > 1 && number % 4 > 0; // side 2 faces the street
        if (isShop) AddAwning(mesh, face, float(count) * Apart + 0.1f, out, paint);
        for (float y = 0.9f; y < house.size.y - 0.3f; y += 1.3f)
            for (int i = 0; i < count; ++i) {
                const bool isDoor = y < 1 && i == door, isPane = y < 1 && isShop && !isDoor;
                const bool isLit = isPane || (!isDoor && (i * 7 + int(y * 3) + number) % 3 == 0);
                const Color color = isLit ? Color::Hex(0xFFE6A8) : isDoor ? Lighter(paint, 0.7f) : Lighter(WallColor(house), 0.55f);
                const float width = isPane ? 1.12f : 0.7f, low = isDoor ? 0 : isPane ? 0.3f : y - 0.35f, half = (y + 0.35f - low) / 2;
                const Vec3 center{(float(i) - float(count - 1) / 2) * Apart, low + half, out};
                AddPaper(mesh, face * center, face * Vec3{width / 2, 0, 0}, Vec3{0, half, 0}, color, isLit ? 230 : 0);
            }
    }
}

std::vector<Shape> RockShapes(const LevelLayout::House& rock, const EnvironmentStyle::Rocks& style, int number) {
    const float width = rock.size.x * 1.1f, own = 0.024f * float(number % 9); // `own` varies the height, to avoid z-fighting where two tops meet
    const int count = style.isLayered ? std::max(1, int(std::lround(rock.size.y / 0.9f))) : width > 2.8f ? 2 : 1;
    const float high = style.isLayered ? 0.9f : rock.size.y / float(count),
                step = std::min(style.isLayered ? 1.1f : 0.9f, 0.6f * width / float(count));
    const auto yaw = float(number * 97 % 360);
    const Vec3 aside = Quat::Euler(0, float(number * 71 % 360), 0) * Vec3{0, 0, step * 0.3f};
    const Vec3 tip = style.isLayered ? Vec3() : Vec3{float(number * 13 % 9 - 4), 0, float(number * 17 % 9 - 4)};
    std::vector<Shape> shapes;
    const auto add = [&](int i, float height, float tall, float wide, const Color& color) {
        shapes.push_back(Make(K::Rock, aside * float(i) + Vec3{0, height + own, 0}, {wide, tall, wide * 0.88f}, color,
                              tip + Vec3{0, yaw + 11 * float(i), 0}, 0.1f));
    };
    for (int i = 0; i < count; ++i)
        add(i, high * (float(i) + 0.5f), high + 0.04f, width - step * float(i),
            style.sides.empty() ? style.top : style.sides[size_t(i + number) % style.sides.size()]);
    add(count - 1, high * float(count), 0.26f, 0.84f * (width - step * float(count - 1)), style.top);
    return shapes;
}

namespace {
/// The hedge of thorns that closes a secret lane, with light between the thorns.
std::vector<Shape> ThornShapes(Vec3 size) {
    std::vector<Shape> shapes = {
        Make(K::Box, {0, 0.2f - size.y / 2, 0}, {size.x, 0.4f, size.z}, Color::Hex(0x33204C), {}, 0.1f),
        Make(K::Box, {0, 0.5f - size.y / 2, 0}, {size.x * 0.94f, 0.3f, size.z * 0.4f}, Color::Hex(0xC9FF2B), {}, 0.1f, 0.8f)};
    const int count = std::max(2, int(size.x / 0.8f));
    for (int i = 0; i < count; ++i) {
        const float x = ((float(i) + 0.5f) / float(count) - 0.5f) * size.x, tall = size.y * (i % 2 ? 1.25f : 0.9f);
        shapes.push_back(Make(K::Cone, {x, (tall - size.y) / 2, 0}, {0.6f, tall, 0.6f}, Color::Hex(i % 2 ? 0x9550FF : 0x5A2F96),
                              {i % 2 ? 24.0f : -24.0f, 0, float(i * 37 % 21 - 10)}, 0.03f));
    }
    return shapes;
}

/// The opened hedge: a few thorns at the sides and light on the ground.
std::vector<Shape> OpenThornShapes(Vec3 size) {
    std::vector<Shape> shapes = {Make(K::Box, {0, 0.03f - size.y / 2, 0}, {size.x, 0.04f, 0.3f}, Color::Hex(0xC9FF2B), {}, 0.01f, 0.8f)};
    for (const float side : {-1.0f, 1.0f})
        for (const float angle : {-24.0f, 24.0f})
            shapes.push_back(
                Make(K::Cone, {side * (size.x / 2 - 0.3f), 0, 0}, {0.6f, size.y, 0.6f}, Color::Hex(0x5A2F96), {angle, 0, side * 16}, 0.03f));
    return shapes;
}

/// A roof of beams, between which cars below remain visible.
std::vector<Shape> RoofShapes(Vec3 size, Color color) {
    std::vector<Shape> shapes;
    for (const float side : {-0.5f, 0.5f}) shapes.push_back(Make(K::Box, {0, 0, side * (size.z - 0.3f)}, {size.x, size.y, 0.3f}, color, {}, 0.05f));
    for (const float at : {-0.48f, -0.275f, 0.25f, 0.48f})
        shapes.push_back(Make(K::Box, {at * size.x, 0.04f, 0}, {0.45f, size.y, size.z}, Lighter(color, 1.2f), {}, 0.05f));
    return shapes;
}

/// A pile of logs: two on top of three.
std::vector<Shape> LogShapes(Vec3 size, Color color) {
    const float thick = size.x / 3;
    std::vector<Shape> shapes;
    for (const Vec3 offset : {Vec3{-1, 0, 0.1f}, Vec3{0, 0, -0.15f}, Vec3{1, 0, 0.05f}, Vec3{-0.5f, 0.86f, -0.1f}, Vec3{0.5f, 0.86f, 0.15f}}) {
        const Vec3 center{offset.x * thick, (offset.y + 0.5f) * thick - size.y / 2, offset.z};
        shapes.push_back(Make(K::Cylinder, center, {thick, size.z - 0.3f, thick}, color, {90, 0, 0}, 0.06f));
        shapes.push_back(Make(K::Cylinder, center, {thick * 0.8f, size.z - 0.26f, thick * 0.8f}, Color::Hex(0xD9B07C), {90, 0, 0}, 0));
    }
    return shapes;
}

/// Returns one of the colors of the box's kind. Neighboring boxes usually differ.
Color ColorOf(const LevelLayout::Box& box) {
    const JsonDocument paint = LevelLayout::Tables().at("boxes").value(box.kind, JsonDocument("#8890AB"));
    const auto hash = size_t(std::abs(box.position.x * 3 + box.position.y * 5 + box.position.z * 7));
    Color color;
    ParseValue(color, (paint.is_array() ? paint.at(hash % paint.size()) : paint).get<std::string>());
    return color;
}
}

std::vector<Shape> BoxShapes(const LevelLayout::Box& box) {
    if (box.kind == "lock") return ThornShapes(box.size);
    if (box.kind == "open_lock") return OpenThornShapes(box.size);
    const Color color = ColorOf(box);
    const Vec3 size = box.size;
    if (box.kind == "canopy") return RoofShapes(size, color);
    if (box.kind == "shop") {
        auto shapes = HouseShapes({{}, size, 0, 1}, {"fans"}, 0);
        for (Shape& shape : shapes) shape.position.y -= size.y / 2;
        return shapes;
    }
    if (box.kind == "logs") return LogShapes(size, color);
    std::vector<Shape> shapes = {Make(K::Box, {}, size, color, {}, 0.05f)};
    const float top = size.y / 2 + 0.02f;
    if (box.CarriesCars()) { // a top of planks between two beams, for cars to drive on
        const int planks = std::max(2, int(size.z / 0.8f));
        for (int i = 1; i < planks; ++i)
            shapes.push_back(Make(K::Box, {0, size.y / 2, size.z * (float(i) / float(planks) - 0.5f)}, {size.x - 0.5f, 0.012f, 0.06f},
                                  Lighter(color, 0.72f), {}, 0));
        for (const float side : {-0.5f, 0.5f})
            shapes.push_back(Make(K::Box, {side * (size.x - 0.26f), size.y / 2, 0}, {0.26f, 0.1f, size.z}, Lighter(color, 0.8f), {}, 0.03f));
    }
    if (box.kind == "ramp") {
        for (const float z : {-0.18f, 0.12f})
            for (const float side : {-1.0f, 1.0f})
                shapes.push_back(Make(K::Box, {side * size.x * 0.16f, top, size.z * z}, {size.x * 0.4f, 0.04f, 0.34f}, Color::Hex(0xFFC21F),
                                      {0, side * 34, 0}, 0.01f));
    } else if (box.kind == "container" || box.kind == "wagon") {
        const int ribs = std::max(2, int(size.z / 1.1f));
        for (int i = 0; i < ribs; ++i)
            shapes.push_back(Make(K::Box, {0, 0, (float(i) + 0.5f) * size.z / float(ribs) - size.z / 2}, {size.x + 0.1f, size.y + 0.08f, 0.14f},
                                  Lighter(color, 1.18f), {}, 0.02f));
    } else if (box.kind == "shed") { // a gabled roof
        const float rise = 0.15f * size.x, half = size.x / 2 + 0.25f;
        for (const float side : {-1.0f, 1.0f})
            shapes.push_back(Make(K::Wedge, {side * half / 2, size.y / 2 + rise / 2, 0}, {size.z + 0.5f, rise, half},
                                  Color::Hex(side > 0 ? 0xB9583F : 0xC96A4C), {0, side * 90, 0}, 0.02f));
        shapes.push_back(Make(K::Box, {0, size.y / 2 + rise, 0}, {0.3f, 0.14f, size.z + 0.6f}, Color::Hex(0xE0906A), {}, 0.04f));
    } else if (!box.CarriesCars()) {
        shapes.push_back(Make(K::Box, {0, top, 0}, {size.x * 0.86f, 0.1f, size.z * 0.86f}, Lighter(color, 1.2f), {}, 0.03f));
    }
    return shapes;
}

namespace {
/// Returns a unit vector to the right of a line at one of its points, averaged where two segments meet.
Vec3 Aside(const std::vector<Vec3>& line, size_t i) {
    const bool isClosed = Distance(line.front(), line.back()) < 0.01f;
    const size_t last = line.size() - 1, before = i > 0 ? i - 1 : isClosed ? last - 1 : i, after = i < last ? i + 1 : isClosed ? 1 : i;
    const Vec3 direction = (line[after] - line[before]).Normalized();
    return {direction.z, 0, -direction.x};
}
}

std::vector<Shape> LineShapes(const LevelLayout& layout) {
    std::vector<Shape> shapes;
    for (const auto& region : layout.ground) {
        const bool isTrack = region.kind == "track";
        const bool isRoad = region.kind == "road" && region.half > 3 && region.half < 6 && region.points.size() > 4;
        if (region.isArea || (!isTrack && !isRoad)) continue;
        float since = 0;
        for (size_t i = 1; i < region.points.size(); ++i) {
            const Vec3 a = region.points[i - 1], b = region.points[i], edge = b - a;
            const float length = edge.Length();
            if (length < 0.01f) continue;
            const float yaw = std::atan2(edge.x, edge.z) * RadToDeg;
            if (isTrack)
                for (const float x : {-0.75f, 0.75f}) {
                    const Vec3 from = a + Aside(region.points, i - 1) * x, to = b + Aside(region.points, i) * x, rail = to - from;
                    shapes.push_back(Make(K::Box, (from + to) * 0.5f + Vec3{0, 0.04f, 0}, {0.12f, 0.08f, rail.Length() + 0.02f}, Color::Hex(0xB9C4D6),
                                          {0, std::atan2(rail.x, rail.z) * RadToDeg, 0}, 0.01f));
                }
            for (float at = (isTrack ? 0.9f : 3) - since; at < length; at += isTrack ? 0.9f : 3) {
                const Vec3 position = a + edge * (at / length);
                const auto covers = [&](const auto& other) { return &other > &region && other.Reaches(position) && other.Distance(position) > 0; };
                if (isRoad && std::ranges::any_of(layout.ground, covers)) continue;
                shapes.push_back(isTrack ? Make(K::Box, position + Vec3{0, 0.002f, 0}, {2.2f, 0.05f, 0.3f}, Color::Hex(0x7D5638), {0, yaw, 0}, 0.01f)
                                         : Make(K::Box, position + Vec3{0, 0.002f, 0}, {0.2f, 0.02f, 1.3f}, layout.style->line, {0, yaw, 0}, 0));
            }
            since = std::fmod(since + length, isTrack ? 0.9f : 3.0f);
        }
    }
    return shapes;
}
}
