#include "engine/physics/collider.h"

#include "engine/physics/physics_world.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include <algorithm>

INTERFACE(Collider)
COMPONENT(BoxCollider)
COMPONENT(SphereCollider)
COMPONENT(CapsuleCollider)
COMPONENT(HullCollider)
COMPONENT(MeshCollider)

namespace {
Vec3 Positive(Vec3 v) { return {std::max(std::abs(v.x), 1e-3f), std::max(std::abs(v.y), 1e-3f), std::max(std::abs(v.z), 1e-3f)}; }

/// Returns the point of a shape that is nearest to `point`; a point inside is returned as it is.
Vec3 NearestOn(const btConvexShape& shape, Vec3 point) {
    const btSphereShape dot(0);
    btGjkEpaSolver2::sResults results;
    if (!btGjkEpaSolver2::Distance(&dot, ToBullet(Pose{point, {}}), &shape, btTransform::getIdentity(), {1, 0, 0}, results)) return point;
    if (results.distance <= shape.getMargin()) return point;
    return MoveTowards(FromBullet(results.witnesses[1]), point, shape.getMargin());
}

/// Returns the half extents of the largest box of these proportions that fits into the shape.
Vec3 BoxInside(const btConvexShape& shape, Vec3 center, Vec3 half) {
    const auto fits = [&](float part) {
        for (int corner = 0; corner < 8; ++corner) {
            const Vec3 point = center + half * part * Vec3{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
            if (NearestOn(shape, point) != point) return false;
        }
        return true;
    };
    float part = 0;
    for (float step = 0.5f; step > 0.01f; step /= 2)
        if (fits(part + step)) part += step;
    return half * part;
}
}

Collider::Collider() : _impl(std::make_unique<Impl>()) {}
Collider::~Collider() = default;

void Collider::OnEnabled() { PhysicsWorld::Get().Add(*this); }
void Collider::OnDisabled() { PhysicsWorld::Get().Remove(*this); }
void Collider::OnPoseWritten(bool byWatcher) {
    if (!byWatcher || !_impl->body) PhysicsWorld::Get().Moved(*this); // otherwise the collider moves along with its body
}
void Collider::ShapeChanged() { PhysicsWorld::Get().ShapeChanged(*this); }

void Collider::SetTrigger(bool trigger) {
    if (_isTrigger == trigger) return;
    _isTrigger = trigger;
    ShapeChanged();
}

void Collider::SetFriction(float friction) {
    _friction = friction;
    ShapeChanged();
}

Body* Collider::AttachedBody() const {
    // The object may have a new parent since the last call, and so belong to another body.
    if (_impl->moved && _impl->hierarchyRevision != Transform::HierarchyRevision()) PhysicsWorld::Get().SyncTransforms();
    return _impl->body;
}

SceneObject& Collider::Root() const {
    const Body* body = AttachedBody();
    return body ? body->Object() : Object();
}

Bounds Collider::GetBounds() const {
    if (!_impl->shape) return {GetTransform().Position(), GetTransform().Position()};
    btVector3 low, high;
    _impl->shape->getAabb(ToBullet(PhysicsWorld::PoseOf(*this)), low, high);
    return {FromBullet(low), FromBullet(high)};
}

void BoxCollider::SetSize(Vec3 size) {
    _size = size;
    ShapeChanged();
}
void BoxCollider::SetCenter(Vec3 center) {
    _center = center;
    ShapeChanged();
}

void BoxCollider::MakeShape(Impl& impl, Vec3 scale) const {
    impl.outerHalf = impl.innerHalf = Positive(_size * scale) * 0.5f;
    impl.shape = std::make_unique<btBoxShape>(ToBullet(impl.outerHalf));
}

void SphereCollider::SetRadius(float radius) {
    _radius = radius;
    ShapeChanged();
}

void SphereCollider::MakeShape(Impl& impl, Vec3 scale) const {
    const Vec3 size = Positive(scale);
    const float radius = _radius * std::max({size.x, size.y, size.z});
    impl.outerHalf = Vec3::One() * radius;
    impl.innerHalf = impl.outerHalf * 0.57f;
    impl.shape = std::make_unique<btSphereShape>(radius);
}

void CapsuleCollider::SetSize(float radius, float height) {
    _radius = radius;
    _height = height;
    ShapeChanged();
}

void CapsuleCollider::MakeShape(Impl& impl, Vec3 scale) const {
    const Vec3 size = Positive(scale);
    const float radius = _radius * std::max(size.x, size.z), straight = std::max(0.0f, _height * size.y - 2 * radius);
    impl.outerHalf = {radius, straight / 2 + radius, radius};
    impl.innerHalf = Vec3{radius, radius, radius} * 0.57f + Vec3{0, straight / 2, 0};
    impl.shape = std::make_unique<btCapsuleShape>(radius, straight);
}

void HullCollider::SetPoints(std::vector<Vec3> points) {
    _points = std::move(points);
    ShapeChanged();
}

void HullCollider::MakeShape(Impl& impl, Vec3 scale) const {
    if (_points.size() < 4) return;
    // Bullet expands a hull by its margin, so its points are moved inward by the same amount.
    auto shape = std::make_unique<btConvexHullShape>();
    Bounds bounds{_points.front(), _points.front()};
    for (const Vec3 point : _points) bounds.Add(point);
    const Vec3 center = bounds.Center(), half = bounds.Size() * 0.5f * Positive(scale);
    const float margin = std::clamp(std::min({half.x, half.y, half.z}) * 0.5f, 1e-3f, 0.04f); // never 0, not even for a flat hull
    const Vec3 shrink = {1 - margin / std::max(half.x, margin), 1 - margin / std::max(half.y, margin), 1 - margin / std::max(half.z, margin)};
    for (const Vec3 point : _points) shape->addPoint(ToBullet((center + (point - center) * shrink) * scale), false);
    shape->setMargin(margin);
    shape->recalcLocalAabb();
    btVector3 low, high;
    shape->getAabb(btTransform::getIdentity(), low, high);
    impl.boxCenter = FromBullet(low + high) * 0.5f;
    impl.outerHalf = FromBullet(high - low) * 0.5f;
    impl.innerHalf = BoxInside(*shape, impl.boxCenter, impl.outerHalf);
    impl.shape = std::move(shape);
}

void MeshCollider::SetTriangles(std::vector<Vec3> vertices, std::vector<int> indices) {
    _vertices = std::move(vertices);
    _indices = std::move(indices);
    ShapeChanged();
}

std::vector<Vec3> MeshCollider::Triangles() const {
    std::vector<Vec3> triangles;
    for (const int index : _indices) triangles.push_back(_vertices.at(size_t(index)));
    return triangles;
}

void MeshCollider::MakeShape(Impl& impl, Vec3 scale) const {
    if (_indices.size() < 3) return;
    auto mesh = std::make_unique<btTriangleMesh>();
    for (size_t i = 0; i + 2 < _indices.size(); i += 3)
        mesh->addTriangle(ToBullet(_vertices.at(size_t(_indices[i])) * scale), ToBullet(_vertices.at(size_t(_indices[i + 1])) * scale),
                          ToBullet(_vertices.at(size_t(_indices[i + 2])) * scale));
    auto shape = std::make_unique<btBvhTriangleMeshShape>(mesh.get(), true);
    impl.edges = std::make_unique<btTriangleInfoMap>();
    btGenerateInternalEdgeInfo(shape.get(), impl.edges.get());
    impl.outerHalf = Vec3::One();
    impl.innerHalf = {}; // differs from `outerHalf`, so that `IsBox` is false
    impl.mesh = std::move(mesh);
    impl.shape = std::move(shape);
}
