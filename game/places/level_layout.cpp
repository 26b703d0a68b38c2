#include "game/places/level_layout.h"

#include "engine/core/files.h"
#include "engine/store/json.h"
#include "game/foundation/smooth_way_points.h"
#include "game/services/addressables_wrapper.h"

#include <algorithm>
#include <map>

namespace {
/// Returns the squared distance to a line segment, seen from above.
float ToSegment(Vec3 point, Vec3 a, Vec3 b) {
    const float x = b.x - a.x, z = b.z - a.z, length = x * x + z * z;
    const float t = length > 0 ? Clamp01(((point.x - a.x) * x + (point.z - a.z) * z) / length) : 0;
    const float dx = point.x - a.x - x * t, dz = point.z - a.z - z * t;
    return dx * dx + dz * dz;
}
/// Returns the squared distance to a box, seen from above.
float ToBox(Vec3 point, const Bounds& box) {
    const float x = std::max({0.0f, box.min.x - point.x, point.x - box.max.x}), z = std::max({0.0f, box.min.z - point.z, point.z - box.max.z});
    return x * x + z * z;
}
bool IsInside(Vec3 point, const std::vector<Vec3>& area) {
    bool inside = false;
    for (size_t i = 0, j = area.size() - 1; i < area.size(); j = i++)
        if ((area[i].z > point.z) != (area[j].z > point.z) &&
            point.x < (area[j].x - area[i].x) * (point.z - area[i].z) / (area[j].z - area[i].z) + area[i].x)
            inside = !inside;
    return inside;
}
}

namespace {
constexpr double Farthest = 1000; // units or degrees; no number in a file may be larger
constexpr float Widest = 400;

/// Throws if any number is out of range. Some layouts are downloaded, and their numbers become positions, array sizes and counts.
/// Lists are read with `at`, which checks their length.
void CheckNumbers(const JsonDocument& value) {
    if (value.is_number() && !(std::abs(value.get<double>()) <= Farthest)) throw std::out_of_range(value.dump() + " is too far away");
    if (value.is_structured())
        for (const auto& each : value) CheckNumbers(each);
}
}

float LevelLayout::Region::Distance(Vec3 point) const {
    float nearest = 1e9f; // squared distance to the nearest segment
    for (size_t first = 0; first + 1 < points.size(); first += Stretch) {
        if (ToBox(point, stretches[first / Stretch]) >= nearest) continue;
        const size_t last = std::min(points.size() - 1, first + Stretch);
        for (size_t i = first; i < last; ++i) nearest = std::min(nearest, ToSegment(point, points[i], points[i + 1]));
    }
    nearest = std::sqrt(nearest);
    const float distance = isArea ? (IsInside(point, points) ? nearest : -nearest) : half - nearest;
    if (rough <= 0) return distance;
    // Long waves with short ones on top, so that the edge looks irregular.
    const float x = point.x, z = point.z, wide = std::sin(x * 0.52f + std::sin(z * 0.31f) * 1.4f) + std::sin(z * 0.47f - std::sin(x * 0.27f) * 1.6f),
                fine = std::sin(x * 1.7f + z * 0.6f) + std::sin(z * 1.9f - x * 0.8f);
    return distance + rough * (0.4f * wide + 0.1f * fine);
}

const JsonDocument& LevelLayout::Tables() {
    static const JsonDocument tables = Json::Parse(Files::Read(Files::Assets() / "levels" / "levels.json").value_or("{}"));
    return tables;
}

namespace {
std::string ReadPlace(const std::string& name) {
    const auto file = AddressablesWrapper::FindLayout(name);
    auto text = file ? Files::Read(*file) : std::nullopt;
    if (!text) throw std::runtime_error("the place " + name + " isn't there");
    return std::move(*text);
}
}

LevelLayout::LevelLayout(const JsonDocument& row) : LevelLayout(row, ReadPlace(row.at("layout"))) {}

LevelLayout::LevelLayout(const JsonDocument& row, const std::string& text) : _layout(Json::Parse(text)) {
    CheckNumbers(_layout);
    _flip = row.value("flip", 0) != 0;
    place = _layout.at("place");
    style = &EnvironmentStyle::Of(place, row.value("light", ""));
    const auto& size = _layout.at("size");
    const Vec3 low = At(size.at(0), 0, size.at(1)), high = At(size.at(2), 0, size.at(3)), span = high - low;
    if (!(std::min(span.x, span.z) > 0 && std::max(span.x, span.z) <= Widest)) throw std::out_of_range("the floor measures " + size.dump());
    x0 = low.x, z0 = low.z, x1 = high.x, z1 = high.z;

    for (const auto& region : _layout.at("ground")) ground.push_back(ReadRegion(region, region.at("kind")));
    for (const auto& pit : _layout.value("pits", JsonDocument::array())) {
        ground.push_back(ReadRegion(pit, pit.value("kind", "water")));
        ground.back().isGap = true;
    }

    // Draws paths first, so that streets and their sidewalks cover them.
    if (style->isPaved) std::ranges::stable_partition(ground, [](const Region& region) { return region.kind == "path"; });

    ReadWalls();
    ReadBoxesAndProps(_layout);
    for (const auto& set : row.value("dress", JsonDocument::array()))
        if (const auto found = _layout.at("sets").find(set.get<std::string>()); found != _layout.at("sets").end()) ReadBoxesAndProps(*found);
    for (const auto& lock : _layout.at("markers").value("secret", JsonDocument::object()).value("locks", JsonDocument::array()))
        ReadBoxesAndProps({{"boxes", JsonDocument::array({lock})}});
    for (const auto& house : _layout.value("houses", JsonDocument::array()))
        houses.push_back({At(house.at(0), 0, house.at(1)), {house.at(2), house.at(5), house.at(3)}, Turn(house.at(4)), house.at(6)});
    for (const auto& rock : _layout.value("rocks", JsonDocument::array()))
        rocks.push_back({At(rock.at(0), 0, rock.at(1)), {rock.at(2), rock.at(3), rock.at(2)}, Turn(rock.at(4)), 0});

    // Reads everything that a level is built from, so that a corrupt file throws before anything is built.
    Pits();
    Rails();
    Route("main");
    Start();
    if (row.value("secret", false)) Secret();
    for (const auto& [name, spots] : _layout.at("markers").items()) {
        if (name == "start" || name == "secret") continue;
        if (name == "routes") std::ranges::for_each(spots, [&](const auto& route) { ReadSpots(route); });
        else ReadSpots(spots);
    }
}

std::vector<Vec3> LevelLayout::ReadLine(const JsonDocument& line) const {
    std::vector<Vec3> points;
    for (const auto& point : line) points.push_back(At(point.at(0), 0, point.at(1)));
    if (points.empty()) throw std::out_of_range("a line has no points");
    return points;
}

LevelLayout::Region LevelLayout::ReadRegion(const JsonDocument& from, const std::string& kind) const {
    Region region;
    region.kind = kind;
    const Color& floor = style->floor;
    const auto paint = style->paints.find(kind);
    if (kind == "track") region.color = {floor.r * 0.85f, floor.g * 0.85f, floor.b * 0.85f, 1};
    else region.color = paint == style->paints.end() ? Color::Hex(0x8890AB) : paint->second;
    region.rough = from.value("rough", 0.0f);
    bool isClosed = false;
    if (from.contains("disc")) {
        region.points = {At(from["disc"].at(0), 0, from["disc"].at(1))};
        region.half = from["disc"].at(2);
    } else if (from.contains("poly")) {
        region.points = ReadLine(from["poly"]);
        region.isArea = isClosed = true;
    } else {
        isClosed = from.value("closed", false);
        region.points = SmoothWayPoints::GenerateCatmullRomByPoints(ReadLine(from.at("line")), 1, isClosed);
        if (region.points.size() < 2) region.points = ReadLine(from.at("line"));
        region.half = from.value("width", 3.0f) / 2;
    }
    if (isClosed || region.points.size() == 1) region.points.push_back(region.points.front());
    for (size_t i = 0; i + 1 < region.points.size(); ++i) {
        if (i % Region::Stretch == 0) region.stretches.push_back({region.points[i], region.points[i]});
        region.stretches.back().Add(region.points[i + 1]);
    }
    region.min = region.max = region.points.front();
    for (const Vec3& point : region.points) {
        region.min = {std::min(region.min.x, point.x), 0, std::min(region.min.z, point.z)};
        region.max = {std::max(region.max.x, point.x), 0, std::max(region.max.z, point.z)};
    }
    const float reach = (region.isArea ? 0 : region.half) + region.rough + 2;
    region.min -= Vec3{reach, 0, reach};
    region.max += Vec3{reach, 0, reach};
    return region;
}

void LevelLayout::ReadWalls() {
    bool isFirst = true;
    for (const auto& wall : _layout.at("walls")) {
        std::vector<Vec3> line = ReadLine(wall.at("line"));
        float area = 0;
        for (size_t i = 0; i < line.size(); ++i) {
            const Vec3 a = line[i], b = line[(i + 1) % line.size()];
            area += a.x * b.z - b.x * a.z;
        }
        // Seen from above, a clockwise line has its inside on the right.
        if ((area < 0) != isFirst) std::ranges::reverse(line);
        for (size_t i = 0; i < line.size(); ++i) walls.push_back({line[i], line[(i + 1) % line.size()]});
        isFirst = false;
    }
}

void LevelLayout::ReadBoxesAndProps(const JsonDocument& row) {
    for (const auto& box : row.value("boxes", JsonDocument::array()))
        boxes.push_back({At(box.at(0), box.at(1), box.at(2)), {box.at(3), box.at(4), box.at(5)}, Turn(box.at(6)), box.at(7), box.at(8)});
    const JsonDocument all = row.value("props", JsonDocument::object());
    for (const auto& [kind, spots] : all.items())
        for (const auto& prop : spots) props.push_back({kind, ReadSpot(prop), prop.at(4)});
}
LevelLayout::Spot LevelLayout::ReadSpot(const JsonDocument& row) const {
    return {At(row.at(0), row.at(1), row.at(2)), row.size() > 3 ? Turn(row.at(3)) : 0};
}
std::vector<LevelLayout::Spot> LevelLayout::ReadSpots(const JsonDocument& rows) const {
    std::vector<Spot> spots;
    for (const auto& row : rows) spots.push_back(ReadSpot(row));
    return spots;
}
float LevelLayout::BehindWalls(Vec3 point) const {
    bool isFree = false; // inside the first wall and outside all others
    float nearest = 1e9f;
    for (const Wall& wall : walls) {
        const Vec3 a = wall.from, b = wall.to;
        if ((a.z > point.z) != (b.z > point.z) && point.x < (b.x - a.x) * (point.z - a.z) / (b.z - a.z) + a.x) isFree = !isFree;
        nearest = std::min(nearest, ToSegment(point, a, b));
    }
    return isFree || walls.empty() ? 0 : std::sqrt(nearest);
}
bool LevelLayout::IsWater(Vec3 point) const {
    const auto holds = [point](const Region& region) { return region.Reaches(point) && region.Distance(point) > 0; };
    if (std::ranges::any_of(ground, [&](const Region& region) { return region.isGap && holds(region); })) return true;
    std::vector<std::string_view> kinds; // in drawing order, bottom first
    size_t top = 0;
    for (const Region& region : ground) {
        const auto kind = size_t(std::ranges::find(kinds, region.kind) - kinds.begin());
        if (kind == kinds.size()) kinds.push_back(region.kind);
        if (holds(region)) top = std::max(top, kind + 1);
    }
    return top > 0 && kinds[top - 1] == "water";
}
std::vector<LevelLayout::Pit> LevelLayout::Pits() const {
    std::vector<Pit> pits;
    for (const auto& row : _layout.value("pits", JsonDocument::array())) {
        pits.push_back({{}, ReadSpot(row.at("revive"))});
        for (const auto& point : row.at("poly")) pits.back().outline.push_back(At(point.at(0), 0, point.at(1)));
    }
    return pits;
}
LevelLayout::SecretLane LevelLayout::Secret() const {
    const auto& secret = _layout.at("markers").at("secret");
    return {ReadSpot(secret.at("enter")), ReadSpots(secret.at("exits")), ReadSpots(secret.at("prizes")), secret.at("width")};
}
void LevelLayout::OpenSecret() {
    for (Box& box : boxes)
        if (box.kind == "lock") box.kind = "open_lock";
}
std::vector<LevelLayout::Spot> LevelLayout::Route(const std::string& name) const {
    const auto& routes = _layout.at("markers").at("routes");
    if (routes.empty()) throw std::out_of_range("no line leads through the place");
    const auto found = routes.find(name);
    return ReadSpots(found == routes.end() ? routes.begin().value() : *found);
}
