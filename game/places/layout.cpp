#include "game/places/layout.h"

#include "engine/core/files.h"
#include "engine/store/json.h"
#include "game/foundation/vector_helper.h"
#include "game/services/addressables_wrapper.h"

#include <algorithm>
#include <map>

namespace {
/// Squared.
float ToSegment(Vec3 point, Vec3 a, Vec3 b) {
    const float x = b.x - a.x, z = b.z - a.z, length = x * x + z * z;
    const float t = length > 0 ? Clamp01(((point.x - a.x) * x + (point.z - a.z) * z) / length) : 0;
    const float dx = point.x - a.x - x * t, dz = point.z - a.z - z * t;
    return dx * dx + dz * dz;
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

float Layout::Region::Distance(Vec3 point) const {
    float nearest = 1e9f;
    const size_t count = points.size();
    if (count == 1) nearest = ToSegment(point, points[0], points[0]);
    for (size_t i = 0; i + (isArea ? 0 : 1) < count; ++i) nearest = std::min(nearest, ToSegment(point, points[i], points[(i + 1) % count]));
    nearest = std::sqrt(nearest);
    const float distance = isArea ? (IsInside(point, points) ? nearest : -nearest) : half - nearest;
    if (rough <= 0) return distance;
    // Long waves with small ones on them, so that it looks torn and not sawn.
    const float x = point.x, z = point.z, wide = std::sin(x * 0.52f + std::sin(z * 0.31f) * 1.4f) + std::sin(z * 0.47f - std::sin(x * 0.27f) * 1.6f),
                fine = std::sin(x * 1.7f + z * 0.6f) + std::sin(z * 1.9f - x * 0.8f);
    return distance + rough * (0.4f * wide + 0.1f * fine);
}

const JsonDocument& Layout::Tables() {
    static const JsonDocument tables = Json::Parse(Files::Read(Files::Assets() / "levels" / "levels.json").value_or("{}"));
    return tables;
}

Layout::Layout(const JsonDocument& row) {
    const std::string name = row.at("layout");
    const auto file = AddressablesWrapper::FindLayout(name);
    const auto text = file ? Files::Read(*file) : std::nullopt;
    if (!text) throw std::runtime_error("the place " + name + " isn't there");
    _layout = Json::Parse(*text);
    _flip = row.value("flip", 0) != 0;
    place = _layout.at("place");
    static const std::map<std::string, Color> floors = {{"Underground", Color::Hex(0x587CAC)},
                                                        {"DownTown", Color::Hex(0xC6B8AC)},
                                                        {"Arizona", Color::Hex(0xEAB584)},
                                                        {"Forest", Color::Hex(0x6FB07C)}};
    floorColor = floors.at(place);
    const auto& size = _layout.at("size");
    const Vec3 low = At(size[0], 0, size[1]), high = At(size[2], 0, size[3]);
    x0 = low.x, z0 = low.z, x1 = high.x, z1 = high.z;

    const auto read = [&](const JsonDocument& line) {
        std::vector<Vec3> points;
        for (const auto& point : line) points.push_back(At(point[0], 0, point[1]));
        return points;
    };
    const auto addRegion = [&](const JsonDocument& from, const std::string& kind) {
        Region region;
        region.kind = kind;
        if (kind == "track") region.color = {floorColor.r * 0.85f, floorColor.g * 0.85f, floorColor.b * 0.85f, 1};
        else ParseValue(region.color, Tables().at("grounds").at(place).value(kind, "#8890AB"));
        region.rough = from.value("rough", 0.0f);
        if (from.contains("disc")) {
            region.points = {At(from["disc"][0], 0, from["disc"][1])};
            region.half = from["disc"][2];
        } else if (from.contains("poly")) {
            region.points = read(from["poly"]);
            region.isArea = true;
        } else {
            const bool closed = from.value("closed", false);
            region.points = SmoothWayPoints::GenerateCatmullRomByPoints(read(from["line"]), 1, closed);
            if (region.points.size() < 2) region.points = read(from["line"]);
            if (closed) region.points.push_back(region.points.front());
            region.half = from.value("width", 3.0f) / 2;
        }
        region.min = region.max = region.points.front();
        for (const Vec3& point : region.points) {
            region.min = {std::min(region.min.x, point.x), 0, std::min(region.min.z, point.z)};
            region.max = {std::max(region.max.x, point.x), 0, std::max(region.max.z, point.z)};
        }
        const float reach = (region.isArea ? 0 : region.half) + region.rough + 1;
        region.min -= Vec3{reach, 0, reach};
        region.max += Vec3{reach, 0, reach};
        ground.push_back(std::move(region));
    };
    for (const auto& region : _layout.at("ground")) addRegion(region, region.at("kind"));
    for (const auto& pit : _layout.value("pits", JsonDocument::array())) addRegion(pit, pit.value("kind", "water"));

    // Streets are laid over the pavement of paths, which go on behind them.
    if (place == "DownTown") std::ranges::stable_partition(ground, [](const Region& region) { return region.kind == "path"; });

    bool isFirst = true;
    for (const auto& wall : _layout.at("walls")) {
        std::vector<Vec3> line = read(wall.at("line"));
        float area = 0;
        for (size_t i = 0; i < line.size(); ++i) {
            const Vec3 a = line[i], b = line[(i + 1) % line.size()];
            area += a.x * b.z - b.x * a.z;
        }
        // Clockwise from above has its inside on the right.
        if ((area < 0) != isFirst) std::ranges::reverse(line);
        for (size_t i = 0; i < line.size(); ++i) walls.push_back({line[i], line[(i + 1) % line.size()]});
        isFirst = false;
    }

    ReadThings(_layout);
    for (const auto& set : row.value("dress", JsonDocument::array()))
        if (const auto found = _layout["sets"].find(set.get<std::string>()); found != _layout["sets"].end()) ReadThings(*found);
    for (const auto& lock : _layout["markers"].value("secret", JsonDocument::object()).value("locks", JsonDocument::array()))
        ReadThings({{"boxes", JsonDocument::array({lock})}});
    for (const auto& house : _layout.value("houses", JsonDocument::array()))
        houses.push_back({At(house[0], 0, house[1]), {house[2], house[5], house[3]}, Turn(house[4]), house[6]});
    for (const auto& rock : _layout.value("rocks", JsonDocument::array()))
        rocks.push_back({At(rock[0], 0, rock[1]), {rock[2], rock[3], rock[2]}, Turn(rock[4]), 0});
}

void Layout::ReadThings(const JsonDocument& things) {
    for (const auto& box : things.value("boxes", JsonDocument::array()))
        boxes.push_back({At(box[0], box[1], box[2]), {box[3], box[4], box[5]}, Turn(box[6]), box[7], box[8]});
    const JsonDocument all = things.value("props", JsonDocument::object());
    for (const auto& [kind, places] : all.items())
        for (const auto& prop : places) props.push_back({kind, ReadSpot(prop), prop[4]});
}
Layout::Spot Layout::ReadSpot(const JsonDocument& row) const { return {At(row[0], row[1], row[2]), row.size() > 3 ? Turn(row[3]) : 0}; }
std::vector<Layout::Spot> Layout::ReadSpots(const JsonDocument& rows) const {
    std::vector<Spot> spots;
    for (const auto& row : rows) spots.push_back(ReadSpot(row));
    return spots;
}
std::vector<Layout::Pit> Layout::Pits() const {
    std::vector<Pit> pits;
    for (const auto& row : _layout.value("pits", JsonDocument::array())) {
        pits.push_back({{}, ReadSpot(row.at("revive"))});
        for (const auto& point : row.at("poly")) pits.back().outline.push_back(At(point[0], 0, point[1]));
    }
    return pits;
}
Layout::SecretLane Layout::Secret() const {
    const auto& secret = _layout["markers"].at("secret");
    return {ReadSpot(secret.at("enter")), ReadSpots(secret.at("exits")), ReadSpots(secret.at("prizes")), secret.at("width")};
}
void Layout::OpenSecret() {
    for (Box& box : boxes)
        if (box.kind == "lock") box.kind = "open_lock";
}
std::vector<Layout::Spot> Layout::Route(const std::string& name) const {
    const auto& routes = _layout["markers"]["routes"];
    const auto found = routes.find(name);
    return ReadSpots(found == routes.end() ? routes.begin().value() : *found);
}
