#include "engine/navigation/navigation.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/workers.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/scene/layers.h"
#include "engine/scene/scenes.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <algorithm>
#include <memory>
#include <mutex>
#include <utility>

COMPONENT(NavigationMesh)
COMPONENT(NavigationObstacle)

namespace {
// In units, and degrees for `Slope`. Tuned with the game's cars: larger cells would cut off steep ramps.
constexpr float CellSize = 0.2f, CellHeight = 0.05f, Climb = 0.3f, Slope = 35, AgentHeight = 1.2f, AgentRadius = 0.8f;

template<class T, void (*Free)(T*)> struct Deleter {
    void operator()(T* object) const { Free(object); }
};
template<class T, void (*Free)(T*)> using Owned = std::unique_ptr<T, Deleter<T, Free>>;

/// The area around a `NavigationObstacle`.
struct Disc {
    Vec3 center;
    float radius;
    bool operator==(const Disc&) const = default;
};

/// The geometry from which a navigation mesh is built.
struct Ground {
    std::vector<float> vertices;
    std::vector<int> triangles;
    std::vector<unsigned char> areas;
    std::vector<Disc> obstacles;
    Vec3 start;
    bool operator==(const Ground&) const = default;
};

constexpr unsigned short Drivable = 1;

const dtQueryFilter& Filter() {
    static const dtQueryFilter filter = [] {
        dtQueryFilter made;
        made.setIncludeFlags(Drivable);
        return made;
    }();
    return filter;
}

void AddTriangles(const Navigation::Solid& solid, std::vector<float>& vertices, std::vector<int>& triangles) {
    const auto put = [&](Vec3 local) {
        const Vec3 p = solid.transform.TransformPoint(local);
        vertices.insert(vertices.end(), {p.x, p.y, p.z});
    };
    const int first = int(vertices.size() / 3);
    if (!solid.vertices.empty()) {
        for (const Vec3 vertex : solid.vertices) put(vertex);
        for (int i = 0; i + 2 < int(solid.vertices.size()); i += 3) triangles.insert(triangles.end(), {first + i, first + i + 1, first + i + 2});
        return;
    }
    const Vec3 half = solid.size * 0.5f;
    for (int i = 0; i < 8; ++i) put({i & 1 ? half.x : -half.x, i & 2 ? half.y : -half.y, i & 4 ? half.z : -half.z});
    // The vertices of the box's 12 triangles, wound so that Recast sees the upper side as facing up.
    static constexpr int Sides[36] = {2, 6, 3, 3, 6, 7, 0, 1, 4, 1, 5, 4, 0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    for (const int side : Sides) triangles.push_back(first + side);
}

bool NearestPolygon(const dtNavMeshQuery* query, Vec3 position, float radius, dtPolyRef& polygon, Vec3& point) {
    if (!query || !position.IsFinite()) return false;
    const float center[] = {position.x, position.y, position.z}, reach[] = {radius, 50, radius};
    float nearest[3];
    if (dtStatusFailed(query->findNearestPoly(center, reach, &Filter(), &polygon, nearest)) || !polygon) return false;
    point = {nearest[0], nearest[1], nearest[2]};
    return (point - position).Flat().SqrLength() <= radius * radius * 1.0001f;
}

/// A navigation mesh that a worker builds in the background. A caller that needs it earlier waits for it, or builds it itself.
class Baked {
public:
    explicit Baked(Ground ground) : _ground(std::move(ground)) {}
    const Ground& MadeOf() const { return _ground; }
    /// Null when there is nothing to drive on.
    const dtNavMeshQuery* Query() {
        std::call_once(_once, [this] {
            if (Make()) KeepPartAround(_ground.start);
            else _query.reset();
        });
        return _query.get();
    }

private:
    bool Make();
    void KeepPartAround(Vec3 start);

    const Ground _ground;
    std::once_flag _once;
    Owned<dtNavMesh, dtFreeNavMesh> _mesh;
    Owned<dtNavMeshQuery, dtFreeNavMeshQuery> _query;
};

// Stays cached after its level has closed, since players usually open the same level again.
std::shared_ptr<Baked> latest;
bool isOpen = false;
std::vector<Ref<NavigationObstacle>> obstacles; // the first one's area has the number 1, and so on

/// Makes areas of obstacles that still exist expensive to cross.
dtQueryFilter AroundObstacles() {
    constexpr float Cost = 10; // per unit; open ground costs 1
    dtQueryFilter filter = Filter();
    for (size_t i = 0; i < obstacles.size(); ++i)
        if (obstacles[i] && obstacles[i]->IsRunning()) filter.setAreaCost(int(i) + 1, Cost);
    return filter;
}

const dtNavMeshQuery* Query() { return isOpen ? latest->Query() : nullptr; }

bool Baked::Make() {
    const auto& [vertices, triangles, areas, discs, _] = _ground;
    if (triangles.empty()) return false;
    rcContext context(false);
    rcConfig config{};
    config.cs = CellSize;
    config.ch = CellHeight;
    config.walkableSlopeAngle = Slope;
    config.walkableHeight = int(std::ceil(AgentHeight / CellHeight));
    config.walkableClimb = int(std::floor(Climb / CellHeight));
    config.walkableRadius = int(std::ceil(AgentRadius / CellSize));
    config.maxEdgeLen = int(12 / CellSize);
    config.maxSimplificationError = 1.3f;
    config.minRegionArea = 64;
    config.mergeRegionArea = 400;
    config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
    rcCalcBounds(vertices.data(), int(vertices.size() / 3), config.bmin, config.bmax);
    rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);

    Owned<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
    Owned<rcCompactHeightfield, rcFreeCompactHeightfield> compact(rcAllocCompactHeightfield());
    Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
    Owned<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
    const bool built = rcCreateHeightfield(&context, *solid, config.width, config.height, config.bmin, config.bmax, config.cs, config.ch) &&
                       rcRasterizeTriangles(&context, vertices.data(), int(vertices.size() / 3), triangles.data(), areas.data(), int(areas.size()),
                                            *solid, config.walkableClimb);
    if (!built) return false;
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *solid);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *solid);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *solid);
    if (!rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *solid, *compact) ||
        !rcErodeWalkableArea(&context, config.walkableRadius, *compact))
        return false;
    for (size_t i = 0; i < discs.size(); ++i) {
        const float base[] = {discs[i].center.x, discs[i].center.y - AgentHeight, discs[i].center.z};
        rcMarkCylinderArea(&context, base, discs[i].radius, 2 * AgentHeight, static_cast<unsigned char>(i + 1), *compact);
    }
    if (!rcBuildDistanceField(&context, *compact) || !rcBuildRegions(&context, *compact, 0, config.minRegionArea, config.mergeRegionArea) ||
        !rcBuildContours(&context, *compact, config.maxSimplificationError, config.maxEdgeLen, *contours) ||
        !rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *polygons) || polygons->npolys == 0)
        return false;
    for (int i = 0; i < polygons->npolys; ++i) polygons->flags[i] = polygons->areas[i] != RC_NULL_AREA ? Drivable : 0;

    dtNavMeshCreateParams parameters{};
    parameters.verts = polygons->verts;
    parameters.vertCount = polygons->nverts;
    parameters.polys = polygons->polys;
    parameters.polyAreas = polygons->areas;
    parameters.polyFlags = polygons->flags;
    parameters.polyCount = polygons->npolys;
    parameters.nvp = polygons->nvp;
    parameters.walkableHeight = AgentHeight;
    parameters.walkableRadius = AgentRadius;
    parameters.walkableClimb = Climb;
    std::copy(polygons->bmin, polygons->bmin + 3, parameters.bmin);
    std::copy(polygons->bmax, polygons->bmax + 3, parameters.bmax);
    parameters.cs = config.cs;
    parameters.ch = config.ch;
    parameters.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&parameters, &data, &size)) return false;
    _mesh.reset(dtAllocNavMesh());
    if (dtStatusFailed(_mesh->init(data, size, DT_TILE_FREE_DATA))) {
        dtFree(data);
        return false;
    }
    _query.reset(dtAllocNavMeshQuery());
    if (dtStatusFailed(_query->init(_mesh.get(), 2048))) {
        _query.reset();
        return false;
    }
    return true;
}

/// Excludes everything that can't be reached from `start`.
void Baked::KeepPartAround(Vec3 start) {
    const dtNavMesh& readable = *_mesh;
    const dtMeshTile* tile = readable.getTile(0);
    dtPolyRef first = 0;
    Vec3 point;
    if (!tile || !tile->header || !NearestPolygon(_query.get(), start, 20, first, point)) return;
    const dtPolyRef base = readable.getPolyRefBase(tile);
    std::vector<char> isReached(size_t(tile->header->polyCount));
    std::vector<size_t> open = {size_t(first & ~base)};
    isReached[open.front()] = true;
    while (!open.empty()) {
        const size_t at = open.back();
        open.pop_back();
        for (unsigned link = tile->polys[at].firstLink; link != DT_NULL_LINK; link = tile->links[link].next) {
            const size_t next = size_t(tile->links[link].ref & ~base);
            if (next < isReached.size() && !std::exchange(isReached[next], true)) open.push_back(next);
        }
    }
    for (size_t i = 0; i < isReached.size(); ++i)
        if (!isReached[i]) _mesh->setPolyFlags(base | dtPolyRef(i), 0);
}
}

namespace Navigation {
void Clear() { isOpen = false; }

bool IsReady() { return Query(); }

static std::shared_ptr<Baked> Begin(std::span<const Solid> solids, Vec3 start) {
    Ground next;
    next.start = start;
    auto& [vertices, triangles, areas, discs, _] = next;
    for (const auto& obstacle : obstacles) discs.push_back({obstacle->GetTransform().Position(), obstacle->radius});
    rcContext context(false);
    for (const Solid& solid : solids) {
        const size_t before = triangles.size();
        AddTriangles(solid, vertices, triangles);
        areas.resize(triangles.size() / 3, RC_NULL_AREA);
        if (solid.isGround)
            rcMarkWalkableTriangles(&context, Slope, vertices.data(), int(vertices.size() / 3), triangles.data() + before,
                                    int((triangles.size() - before) / 3), areas.data() + before / 3);
    }
    isOpen = true;
    if (!latest || latest->MadeOf() != next) latest = std::make_shared<Baked>(std::move(next));
    return latest;
}

bool Bake(std::span<const Solid> solids, Vec3 start) {
    obstacles.clear();
    return Begin(solids, start)->Query();
}

void BakeScene(uint32_t groundLayers, uint32_t wallLayers, Vec3 start) {
    std::vector<Solid> solids;
    std::vector<std::unique_ptr<std::vector<Vec3>>> meshes;
    for (const Collider* collider : Scenes::FindAll<Collider>()) {
        const uint32_t layer = 1u << collider->Object().Layer();
        if (collider->IsTrigger() || collider->AttachedBody() || !collider->IsRunning() || !((groundLayers | wallLayers) & layer)) continue;
        Solid solid;
        solid.isGround = groundLayers & layer;
        if (const auto* box = dynamic_cast<const BoxCollider*>(collider)) {
            const Transform& transform = box->GetTransform();
            solid.transform = Mat4::FromPose({transform.TransformPoint(box->Center()), transform.Rotation()}, transform.Scale());
            solid.size = box->Size();
        } else if (const auto* triangles = dynamic_cast<const MeshCollider*>(collider)) {
            meshes.push_back(std::make_unique<std::vector<Vec3>>(triangles->Triangles()));
            solid.transform = triangles->GetTransform().Matrix();
            solid.vertices = *meshes.back();
        } else { // other shapes are obstacles the size of their axis-aligned box
            const Bounds bounds = collider->GetBounds();
            solid.transform = Mat4::FromPose({bounds.Center(), {}});
            solid.size = bounds.Size();
        }
        solids.push_back(solid);
    }
    obstacles.clear();
    for (NavigationObstacle* obstacle : Scenes::FindAll<NavigationObstacle>())
        if (obstacles.size() + 1 < RC_WALKABLE_AREA) obstacles.push_back(obstacle);
    const auto tellEmpty = [mesh = Begin(solids, start), count = int(solids.size())] {
        if (!mesh->Query()) Log::Error("There is nothing to drive on: {} fixed colliders gave no navigation mesh", count);
    };
    Workers::Run([mesh = latest] { mesh->Query(); }, tellEmpty);
}

bool NearestPoint(Vec3 position, float radius, Vec3& point) {
    dtPolyRef polygon = 0;
    return NearestPolygon(Query(), position, radius, polygon, point);
}

PathStatus FindPath(Vec3 from, Vec3 to, std::vector<Vec3>& corners) {
    corners.clear();
    const dtNavMeshQuery* query = Query();
    dtPolyRef start = 0, end = 0;
    Vec3 first, last;
    if (!NearestPolygon(query, from, 4, start, first) || !NearestPolygon(query, to, 4, end, last)) return PathStatus::None;
    dtPolyRef path[256];
    int count = 0;
    const float a[] = {first.x, first.y, first.z};
    float b[] = {last.x, last.y, last.z};
    const dtQueryFilter filter = AroundObstacles();
    const dtStatus status = query->findPath(start, end, a, b, &filter, path, &count, 256);
    if (dtStatusFailed(status) || count == 0) return PathStatus::None;
    const bool partial = dtStatusDetail(status, DT_PARTIAL_RESULT) || path[count - 1] != end;
    if (partial) {
        const float wanted[] = {last.x, last.y, last.z};
        query->closestPointOnPoly(path[count - 1], wanted, b, nullptr);
    }
    float straight[64 * 3];
    int bends = 0;
    query->findStraightPath(a, b, path, count, straight, nullptr, nullptr, &bends, 64);
    for (int i = 0; i < bends; ++i) {
        const Vec3 corner{straight[i * 3], straight[i * 3 + 1], straight[i * 3 + 2]};
        if (i > 0 && bends > 2) {
            const Vec3 before = corners.back();
            const int parts = std::max(1, int(std::lround(Distance(before, corner) / 3)));
            for (int part = 1; part < parts; ++part) corners.push_back(Lerp(before, corner, float(part) / float(parts)));
        }
        corners.push_back(corner);
    }
    return partial ? PathStatus::Partial : PathStatus::Complete;
}

bool RandomPoint(Vec3& point) {
    const dtNavMeshQuery* query = Query();
    if (!query) return false;
    dtPolyRef polygon = 0;
    float found[3];
    if (dtStatusFailed(query->findRandomPoint(
            &Filter(), [] { return std::min(Random::Value(), 0.999999f); }, &polygon, found)))
        return false;
    point = {found[0], found[1], found[2]};
    return true;
}
}

void NavigationMesh::OnFirstFrame() {
    Navigation::BakeScene(LayerTable::Mask(_groundLayers), LayerTable::Mask(_wallLayers), GetTransform().Position());
}

void NavigationMesh::OnDestroyed() { Navigation::Clear(); }
