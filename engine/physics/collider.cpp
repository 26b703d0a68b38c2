#include "engine/physics/collider.h"

#include "engine/physics/physics_world.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>

#include <algorithm>

INTERFACE(Collider)
COMPONENT(BoxCollider)
COMPONENT(SphereCollider)
COMPONENT(CapsuleCollider)
COMPONENT(HullCollider)
COMPONENT(MeshCollider)

namespace {
Vec3 Positive(Vec3 v) { return {std::max(std::abs(v.x), 1e-3f), std::max(std::abs(v.y), 1e-3f), std::max(std::abs(v.z), 1e-3f)}; }
}

Collider::Collider() : _parts(std::make_unique<Parts>(*this)) {}
Collider::~Collider() = default;

void Collider::OnEnabled() {
    // On the object of a body the body watches, and the shape can't move on it.
    if (!Get<Body>()) GetTransform().SetWatcher(this);
    PhysicsWorld::Get().Add(*this);
}

void Collider::OnDisabled() {
    if (!Get<Body>()) GetTransform().SetWatcher(nullptr);
    PhysicsWorld::Get().Remove(*this);
}

void Collider::OnPoseWritten(bool) { PhysicsWorld::Get().Moved(*this); }

void Collider::SetTrigger(bool trigger) {
    if (_isTrigger == trigger) return;
    _isTrigger = trigger;
    ShapeChanged();
}

void Collider::SetFriction(float friction) {
    _friction = friction;
    if (_parts->object) _parts->object->setFriction(friction);
    else if (_parts->body) _parts->body->_parts->dirty = true;
}

void Collider::ShapeChanged() { PhysicsWorld::Get().ShapeChanged(*this); }
Body* Collider::AttachedBody() const { return _parts->body; }
SceneObject& Collider::Root() const { return _parts->body ? _parts->body->Object() : Object(); }

Bounds Collider::GetBounds() const {
    if (!_parts->shape) return {GetTransform().Position(), GetTransform().Position()};
    btVector3 low, high;
    _parts->shape->getAabb(ToBullet(_parts->ShapePose()), low, high);
    return {FromBullet(low), FromBullet(high)};
}

Vec3 Collider::ClosestPoint(Vec3 point) const {
    if (!_parts->shape) return GetTransform().Position();
    const Pose pose = _parts->ShapePose();
    if (_parts->half != Vec3{}) {
        const Vec3 local = pose.Inverse() * point, half = _parts->half;
        return pose * Vec3{std::clamp(local.x, -half.x, half.x), std::clamp(local.y, -half.y, half.y), std::clamp(local.z, -half.z, half.z)};
    }
    if (!_parts->shape->isConvex()) return GetBounds().Center();
    const btSphereShape dot(0);
    btGjkEpaSolver2::sResults results;
    const auto& shape = static_cast<const btConvexShape&>(*_parts->shape);
    if (!btGjkEpaSolver2::Distance(&dot, ToBullet(Pose{point, {}}), &shape, ToBullet(pose), {1, 0, 0}, results)) return point;
    const float margin = shape.getMargin();
    if (results.distance <= margin) return point;
    return MoveTowards(FromBullet(results.witnesses[1]), point, margin);
}

void BoxCollider::SetSize(Vec3 size) {
    _size = size;
    ShapeChanged();
}
void BoxCollider::SetCenter(Vec3 center) {
    _center = center;
    ShapeChanged();
}

void BoxCollider::MakeShape(Parts& parts, Vec3 scale) const {
    parts.half = Positive(_size * scale) * 0.5f;
    parts.shape = std::make_unique<btBoxShape>(ToBullet(parts.half));
}

void SphereCollider::SetRadius(float radius) {
    _radius = radius;
    ShapeChanged();
}

void SphereCollider::MakeShape(Parts& parts, Vec3 scale) const {
    const Vec3 size = Positive(scale);
    parts.half = {};
    parts.shape = std::make_unique<btSphereShape>(_radius * std::max({size.x, size.y, size.z}));
}

void CapsuleCollider::MakeShape(Parts& parts, Vec3 scale) const {
    const Vec3 size = Positive(scale);
    const float radius = _radius * std::max(size.x, size.z);
    parts.half = {};
    parts.shape = std::make_unique<btCapsuleShape>(radius, std::max(0.0f, _height * size.y - 2 * radius));
}

void HullCollider::SetPoints(std::vector<Vec3> points) {
    _points = std::move(points);
    ShapeChanged();
}

void HullCollider::MakeShape(Parts& parts, Vec3 scale) const {
    parts.half = {};
    parts.shape.reset();
    if (_points.size() < 4) return;
    // The library lets a hull grow by its margin, so its points are drawn in by as much.
    auto shape = std::make_unique<btConvexHullShape>();
    Bounds bounds{_points.front(), _points.front()};
    for (const Vec3 point : _points) bounds.Add(point);
    const Vec3 middle = bounds.Center(), half = bounds.Size() * 0.5f * Positive(scale);
    const float margin = std::min(0.04f, std::min({half.x, half.y, half.z}) * 0.5f);
    const Vec3 shrink = {1 - margin / std::max(half.x, margin), 1 - margin / std::max(half.y, margin), 1 - margin / std::max(half.z, margin)};
    for (const Vec3 point : _points) shape->addPoint(ToBullet((middle + (point - middle) * shrink) * scale), false);
    shape->setMargin(margin);
    shape->recalcLocalAabb();
    parts.shape = std::move(shape);
}

void MeshCollider::SetTriangles(std::vector<Vec3> corners, std::vector<int> indices) {
    _corners = std::move(corners);
    _indices = std::move(indices);
    ShapeChanged();
}

std::vector<Vec3> MeshCollider::Triangles() const {
    std::vector<Vec3> triangles;
    for (const int index : _indices) triangles.push_back(_corners.at(size_t(index)));
    return triangles;
}

void MeshCollider::MakeShape(Parts& parts, Vec3 scale) const {
    parts.half = {};
    parts.shape.reset();
    if (_indices.size() < 3) return;
    auto mesh = std::make_unique<btTriangleMesh>();
    for (size_t i = 0; i + 2 < _indices.size(); i += 3)
        mesh->addTriangle(ToBullet(_corners.at(size_t(_indices[i])) * scale), ToBullet(_corners.at(size_t(_indices[i + 1])) * scale),
                          ToBullet(_corners.at(size_t(_indices[i + 2])) * scale));
    auto shape = std::make_unique<btBvhTriangleMeshShape>(mesh.get(), true);
    parts.edges = std::make_unique<btTriangleInfoMap>();
    btGenerateInternalEdgeInfo(shape.get(), parts.edges.get());
    parts.mesh = std::move(mesh);
    parts.shape = std::move(shape);
}
