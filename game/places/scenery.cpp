#include "game/places/scenery.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/render/compound_mesh.h"
#include "engine/render/model.h"
#include "engine/store/json.h"
#include "game/places/scenery_shapes.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <mutex>
#include <set>
#include <span>

namespace Scenery {
namespace {
constexpr float Finest = 0.015f;    // narrower bevels are left out: less than a pixel for the level's camera
constexpr float Slanted = 0.07f;    // narrower bevels are a single slope: the difference is less than a pixel
constexpr float ShadowSides = 0.6f; // shadow meshes have only this fraction of a round shape's sides: a shadow's soft edge hides the corners

std::shared_ptr<MeshData> Bake(const std::vector<Shape>& shapes, const ShapeDetail& detail, float strength, bool isFixed = true) {
    auto mesh = std::make_shared<MeshData>();
    const std::vector<int> own = BuildCompound(shapes, detail, isFixed, *mesh);
    BakeOcclusion(*mesh, shapes, own, {1.5f, strength, true});
    MergeFlat(*mesh);
    Measure(*mesh);
    return mesh;
}

/// Removes the sides of paint and other thin shapes on the ground. They are less than a pixel high and darker than the top, so without
/// anti-aliasing they would show as dark specks.
void RemoveThinSides(MeshData& mesh) {
    constexpr float Thin = 0.03f; // units above the ground
    std::vector<uint32_t> indices;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const std::span triangle(&mesh.indices[i], 3);
        const auto isThinSide = [&](uint32_t vertex) { return mesh.vertices[vertex].position.y < Thin && mesh.vertices[vertex].normal.y < 0.5f; };
        if (!std::ranges::all_of(triangle, isThinSide)) indices.insert(indices.end(), triangle.begin(), triangle.end());
    }
    mesh.indices = std::move(indices);
}

/// Sorts the triangles front to back, so that hidden pixels are rejected before they are lit. The level's camera doesn't rotate
/// during play, so this can be done once. Triangles that share vertices stay together.
void SortFrontToBack(MeshData& mesh) {
    struct Piece {
        float depth;
        size_t first, end;
    };
    const Vec3 view = Quat::Euler(65.5f, 55, 0) * Vec3::Forward();
    std::vector<Piece> pieces;
    uint32_t last = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const auto [least, most] = std::minmax({mesh.indices[i], mesh.indices[i + 1], mesh.indices[i + 2]});
        if (pieces.empty() || least > last) pieces.push_back({0, i, i});
        pieces.back().end = i + 3;
        for (size_t k = i; k < i + 3; ++k) pieces.back().depth += Dot(mesh.vertices[mesh.indices[k]].position, view);
        last = std::max(last, most);
    }
    for (Piece& piece : pieces) piece.depth /= float(piece.end - piece.first);
    std::ranges::stable_sort(pieces, {}, &Piece::depth);
    std::vector<uint32_t> sorted;
    sorted.reserve(mesh.indices.size());
    for (const Piece& piece : pieces)
        sorted.insert(sorted.end(), mesh.indices.begin() + ptrdiff_t(piece.first), mesh.indices.begin() + ptrdiff_t(piece.end));
    mesh.indices = std::move(sorted);
}

struct Piece {
    Mesh mesh, plain;
    Vec3 position;
    Quat rotation;
    float scale = 1;
    std::vector<Shape> shapes; ///< the shapes that might hide a car
    Color tint;
    bool mayHideCar = false; ///< pieces that can't are never cut open: they may be what the car has run into
};

/// Returns the piece's shapes that can hide a part of a car. They are small unless they are high and wide enough to hide the center of a
/// car that touches them.
std::vector<Sightline::Occluder> OccludersOf(const Piece& piece) {
    constexpr float Flat = 1, Low = 2, Thin = 0.25f;
    std::vector<Sightline::Occluder> occluders;
    for (const Shape& shape : piece.shapes) {
        const bool isRound = shape.kind != Shape::Kind::Box && shape.kind != Shape::Kind::Wedge;
        const Vec3 half = shape.size * (piece.scale * (isRound ? 0.4f : 0.5f));
        const Quat rotation = piece.rotation * shape.rotation;
        const Vec3 center = piece.position + piece.rotation * (shape.position * piece.scale);
        const float up =
            std::abs((rotation * Vec3{half.x, 0, 0}).y) + std::abs((rotation * Vec3{0, half.y, 0}).y) + std::abs((rotation * Vec3{0, 0, half.z}).y);
        const float top = center.y + up;
        if (top > Flat) occluders.push_back({{center, rotation}, half, top <= Low || std::min(half.x, half.z) <= Thin});
    }
    return occluders;
}

/// Merges pieces by grid squares, so that those out of view needn't be drawn.
std::vector<Mesh> Merge(const std::vector<Piece>& pieces, Mesh Piece::*part) {
    constexpr float Square = 13;
    std::map<std::pair<int, int>, std::shared_ptr<MeshData>> squares;
    for (const Piece& piece : pieces) {
        if (!(piece.*part)) continue;
        auto& mesh = squares[{int(std::floor(piece.position.x / Square)), int(std::floor(piece.position.z / Square))}];
        if (!mesh) mesh = std::make_shared<MeshData>();
        const size_t first = mesh->vertices.size();
        Append(*mesh, *(piece.*part), piece.position, piece.rotation, piece.scale, piece.tint);
        for (MeshVertex& vertex : std::span(mesh->vertices).subspan(first)) vertex.staysWhole = piece.mayHideCar ? 0 : 255;
    }
    std::vector<Mesh> meshes;
    for (const auto& [square, mesh] : squares) {
        if (mesh->vertices.empty()) continue;
        Measure(*mesh);
        mesh->isCutAway = true;
        SortFrontToBack(*mesh);
        meshes.push_back(mesh);
    }
    return meshes;
}
}

const Kind* FindKind(const std::string& name) {
    static std::mutex guard;
    const std::lock_guard lock(guard);
    static std::map<std::string, Kind> kinds;
    if (const auto found = kinds.find(name); found != kinds.end()) return &found->second;
    static const JsonDocument rows = [] {
        std::string reason;
        auto read = Json::Parse(Files::Read(Files::Assets() / "levels" / "kinds.json").value_or(""), &reason);
        if (!read.is_object()) Log::Error("kinds.json can't be read, so nothing stands around: {}", reason);
        return read;
    }();
    if (!rows.is_object()) return nullptr;
    const auto row = rows.find(name);
    if (row == rows.end() || !row->contains("shapes")) {
        static std::set<std::string> missed;
        if (missed.insert(name).second) Log::Error("Nothing is called \"{}\" in kinds.json", name);
        return nullptr;
    }
    std::string lines;
    for (const auto& line : row->at("shapes")) lines += line.get<std::string>() + "\n";
    Kind kind;
    kind.radius = row->value("radius", 0.5f);
    kind.height = row->value("height", 1.0f);
    kind.meets = ParseEnum<Meets>(row->value("meets", "flat")).value_or(Meets::flat);
    kind.templateName = row->value("thing", "things/breakable");
    kind.moves = row->value("moves", "");
    const bool isFixed = kind.meets != Meets::breaks && kind.meets != Meets::loose;
    kind.shapes = Models::ParseShapes(name, lines);
    const auto mesh = Bake(kind.shapes, {0.8f, 1.2f, Finest, Slanted}, 0.85f, isFixed);
    if (kind.height <= 0) RemoveThinSides(*mesh);
    kind.mesh = mesh;
    kind.plain = MakeShadowMesh(kind.shapes, 0, ShadowSides);
    return &kinds.emplace(name, std::move(kind)).first->second;
}

Color TintAt(const LevelLayout& layout, Vec3 position) {
    constexpr float Near = 0.5f, Far = 9; // units behind the wall where the tint starts, and where it's complete
    return Lerp(Color(), layout.style->backdrop, (layout.BehindWalls(position) - Near) / (Far - Near));
}

StaticProps MakeStaticProps(const LevelLayout& layout) {
    std::vector<Piece> pieces(layout.houses.size() + layout.rocks.size() + layout.boxes.size());
    Workers::ForEach(int(pieces.size()), [&](int index) {
        size_t i = size_t(index);
        Piece& piece = pieces[i];
        const bool isHouse = i < layout.houses.size();
        if (i < layout.houses.size() + layout.rocks.size()) {
            const auto& house = isHouse ? layout.houses[i] : layout.rocks[i - layout.houses.size()];
            const auto shapes = isHouse ? HouseShapes(house, layout.style->roofs, index) : RockShapes(house, layout.style->rocks, index);
            const auto mesh = Bake(shapes, {0.8f, 1.6f, Finest, Slanted}, 0.85f);
            if (isHouse) AddWindowsAndSeams(house, index, *mesh);
            const Vec3 lift{0, 0.022f * std::fmod(float(i) * 0.618f, 1.0f), 0}; // avoids z-fighting where tops of equal height meet
            piece = {mesh, MakeShadowMesh(shapes, 0.09f, ShadowSides), house.position + lift, Quat::Euler(0, house.yaw, 0), 1, shapes};
            return;
        }
        const auto& box = layout.boxes[i - layout.houses.size() - layout.rocks.size()];
        const auto shapes = BoxShapes(box);
        auto mesh = std::make_shared<MeshData>();
        for (const Shape& shape : shapes) BuildShape(shape, {0.8f, 3, Finest, Slanted}, *mesh);
        MergeFlat(*mesh);
        piece = {std::move(mesh), MakeShadowMesh(shapes, 0.09f, ShadowSides), box.position, box.Rotation(), 1, shapes};
    });
    for (const auto& prop : layout.props) {
        const Kind* kind = FindKind(prop.kind);
        if (!kind || kind->meets == Meets::breaks || kind->meets == Meets::loose) continue;
        const bool isPaint = kind->height <= 0; // paint on the ground casts no shadow
        pieces.push_back({kind->mesh, isPaint ? nullptr : kind->plain, prop.spot.position, prop.spot.Rotation(), prop.scale, kind->shapes});
    }
    for (const Shape& shape : LineShapes(layout)) {
        auto mesh = std::make_shared<MeshData>();
        const Vec3 position = shape.position;
        Shape own = shape;
        own.position = {};
        BuildShape(own, {0.8f, 9, Finest, Slanted}, *mesh);
        RemoveThinSides(*mesh);
        pieces.push_back({std::move(mesh), nullptr, position, Quat()});
    }
    std::vector<Sightline::Occluder> occluders;
    for (Piece& piece : pieces) {
        piece.tint = TintAt(layout, piece.position);
        const auto own = OccludersOf(piece);
        piece.mayHideCar = !std::ranges::all_of(own, &Sightline::Occluder::isSmall);
        occluders.insert(occluders.end(), own.begin(), own.end());
    }
    return {Merge(pieces, &Piece::mesh), Merge(pieces, &Piece::plain), std::move(occluders)};
}
}
