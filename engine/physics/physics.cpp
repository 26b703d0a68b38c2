#include "engine/physics/physics.h"

#include "engine/physics/physics_world.h"

#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include <algorithm>
#include <limits>

namespace {
Stand StandOf(const btCollisionObject& object) { return Stand(object.getUserIndex()); }

/// Box against box, by the axes on which they could be apart.
bool BoxesTouch(Vec3 a, const btTransform& at, Vec3 b, const btTransform& bt) {
    const btMatrix3x3 rotation = at.getBasis().transpose() * bt.getBasis();
    const btVector3 way = (bt.getOrigin() - at.getOrigin()) * at.getBasis();
    float r[3][3], absolute[3][3];
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j) {
            r[i][j] = rotation[i][j];
            absolute[i][j] = std::abs(r[i][j]) + 1e-6f;
        }
    const float ha[] = {a.x, a.y, a.z}, hb[] = {b.x, b.y, b.z}, t[] = {way.x(), way.y(), way.z()};
    for (int i = 0; i < 3; ++i)
        if (std::abs(t[i]) > ha[i] + hb[0] * absolute[i][0] + hb[1] * absolute[i][1] + hb[2] * absolute[i][2]) return false;
    for (int j = 0; j < 3; ++j)
        if (std::abs(t[0] * r[0][j] + t[1] * r[1][j] + t[2] * r[2][j]) >
            ha[0] * absolute[0][j] + ha[1] * absolute[1][j] + ha[2] * absolute[2][j] + hb[j])
            return false;
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j) {
            const int i1 = (i + 1) % 3, i2 = (i + 2) % 3, j1 = (j + 1) % 3, j2 = (j + 2) % 3;
            const float ra = ha[i1] * absolute[i2][j] + ha[i2] * absolute[i1][j], rb = hb[j1] * absolute[i][j2] + hb[j2] * absolute[i][j1];
            if (std::abs(t[i2] * r[i1][j] - t[i1] * r[i2][j]) > ra + rb) return false;
        }
    return true;
}

bool ConvexTouch(const btConvexShape& a, const btTransform& at, const btConvexShape& b, const btTransform& bt) {
    btGjkEpaSolver2::sResults results;
    if (!btGjkEpaSolver2::Distance(&a, at, &b, bt, bt.getOrigin() - at.getOrigin(), results)) return true;
    return results.distance <= a.getMargin() + b.getMargin();
}

/// Calls `visit(collider, shape, pose)` for each collider of an object that lies on the layers asked for.
template<class Visit> void EachCollider(const btCollisionObject& object, uint32_t layers, bool withVolumes, Visit&& visit) {
    if (StandOf(object) == Stand::Volume && !withVolumes) return;
    if (!(PhysicsWorld::LayersOf(object) & layers)) return;
    if (StandOf(object) != Stand::Body) {
        visit(PhysicsWorld::ColliderOf(object, 0), *object.getCollisionShape(), object.getWorldTransform());
        return;
    }
    const auto& compound = static_cast<const btCompoundShape&>(*object.getCollisionShape());
    for (int i = 0; i < compound.getNumChildShapes(); ++i) {
        Collider& collider = PhysicsWorld::ColliderOf(object, i);
        if (layers >> collider.Object().Layer() & 1) visit(collider, *compound.getChildShape(i), object.getWorldTransform() * compound.getChildTransform(i));
    }
}

/// The share of the way at which a ray enters a box; a ray that starts inside passes.
bool RayBox(const btVector3& from, const btVector3& to, const btVector3& half, float& share, btVector3& normal) {
    float enter = 0, leave = 1;
    int axis = -1;
    for (int i = 0; i < 3; ++i) {
        const float way = to[i] - from[i];
        if (std::abs(way) < 1e-9f) {
            if (std::abs(from[i]) > half[i]) return false;
            continue;
        }
        const float near = ((way > 0 ? -half[i] : half[i]) - from[i]) / way, far = ((way > 0 ? half[i] : -half[i]) - from[i]) / way;
        if (near > enter) {
            enter = near;
            axis = i;
        }
        leave = std::min(leave, far);
    }
    if (enter > leave || axis < 0) return false;
    share = enter;
    normal = {0, 0, 0};
    normal[axis] = from[axis] > 0 ? 1.0f : -1.0f;
    return true;
}

struct Ray : btBroadphaseRayCallback {
    btVector3 from, to;
    float length;
    uint32_t layers;
    bool withVolumes;
    std::span<RayHit> hits;
    int count = 0;

    Ray(Vec3 start, Vec3 way, float distance) : from(ToBullet(start)), to(ToBullet(start + way * distance)), length(distance) {
        const btVector3 direction = ToBullet(way);
        for (int i = 0; i < 3; ++i) {
            m_rayDirectionInverse[i] = direction[i] == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / direction[i];
            m_signs[i] = m_rayDirectionInverse[i] < 0;
        }
        m_lambda_max = distance;
    }

    bool process(const btBroadphaseProxy* proxy) override {
        EachCollider(*static_cast<const btCollisionObject*>(proxy->m_clientObject), layers, withVolumes,
                     [&](Collider& collider, const btCollisionShape& shape, const btTransform& pose) { Test(collider, shape, pose); });
        return true;
    }

    void Test(Collider& collider, const btCollisionShape& shape, const btTransform& pose) {
        if (shape.getShapeType() == BOX_SHAPE_PROXYTYPE) {
            float share;
            btVector3 normal;
            const btTransform inverse = pose.inverse();
            if (RayBox(inverse * from, inverse * to, static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin(), share, normal))
                Keep(collider, share, pose.getBasis() * normal);
            return;
        }
        struct Nearest : btCollisionWorld::RayResultCallback {
            btVector3 normal;
            btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool inWorld) override {
                normal = inWorld ? result.m_hitNormalLocal : m_collisionObject->getWorldTransform().getBasis() * result.m_hitNormalLocal;
                m_collisionObject = result.m_collisionObject;
                return m_closestHitFraction = result.m_hitFraction;
            }
        } nearest;
        nearest.m_flags = btTriangleRaycastCallback::kF_FilterBackfaces;
        btCollisionObject object; // only carries the shape
        object.setCollisionShape(const_cast<btCollisionShape*>(&shape));
        object.setWorldTransform(pose);
        nearest.m_collisionObject = &object;
        btCollisionWorld::rayTestSingle(btTransform(btQuaternion::getIdentity(), from), btTransform(btQuaternion::getIdentity(), to), &object, &shape,
                                        pose, nearest);
        if (nearest.m_closestHitFraction < 1) Keep(collider, nearest.m_closestHitFraction, nearest.normal);
    }

    void Keep(Collider& collider, float share, const btVector3& normal) {
        const RayHit hit{&collider, FromBullet(from.lerp(to, share)), FromBullet(normal.normalized()), share * length};
        int place = count;
        while (place > 0 && hits[size_t(place - 1)].distance > hit.distance) --place;
        if (place >= int(hits.size())) return;
        count = std::min(count + 1, int(hits.size()));
        for (int i = count - 1; i > place; --i) hits[size_t(i)] = hits[size_t(i - 1)];
        hits[size_t(place)] = hit;
    }
};
}

bool PhysicsWorld::Touch(const btConvexShape& a, const btTransform& at, const btCollisionShape& b, const btTransform& bt) {
    if (a.getShapeType() == BOX_SHAPE_PROXYTYPE && b.getShapeType() == BOX_SHAPE_PROXYTYPE)
        return BoxesTouch(FromBullet(static_cast<const btBoxShape&>(a).getHalfExtentsWithMargin()), at,
                          FromBullet(static_cast<const btBoxShape&>(b).getHalfExtentsWithMargin()), bt);
    if (b.isConvex()) return ConvexTouch(a, at, static_cast<const btConvexShape&>(b), bt);
    struct Triangles : btTriangleCallback {
        const btConvexShape& shape;
        const btTransform& pose;
        const btTransform& mesh;
        bool found = false;
        Triangles(const btConvexShape& shape, const btTransform& pose, const btTransform& mesh) : shape(shape), pose(pose), mesh(mesh) {}
        void processTriangle(btVector3* corners, int, int) override {
            if (found) return;
            btTriangleShape triangle(corners[0], corners[1], corners[2]);
            triangle.setMargin(0.01f);
            found = ConvexTouch(shape, pose, triangle, mesh);
        }
    } triangles(a, at, bt);
    btVector3 low, high;
    a.getAabb(bt.inverse() * at, low, high);
    static_cast<const btConcaveShape&>(b).processAllTriangles(&triangles, low, high);
    return triangles.found;
}

namespace Physics {
int RaycastAll(Vec3 from, Vec3 direction, float distance, std::span<RayHit> hits, uint32_t layers, bool withVolumes) {
    const Vec3 way = direction.Normalized();
    if (way == Vec3{} || !from.IsFinite() || !(distance > 0) || hits.empty()) return 0;
    PhysicsWorld& world = PhysicsWorld::Get();
    world.Follow();
    Ray ray(from, way, std::min(distance, 10000.0f));
    ray.layers = layers;
    ray.withVolumes = withVolumes;
    ray.hits = hits;
    world.Bullet().getBroadphase()->rayTest(ray.from, ray.to, ray);
    return ray.count;
}

bool Raycast(Vec3 from, Vec3 direction, float distance, RayHit& hit, uint32_t layers, bool withVolumes) {
    return RaycastAll(from, direction, distance, std::span(&hit, 1), layers, withVolumes) > 0;
}

int OverlapSphere(Vec3 center, float radius, std::span<Collider*> found, uint32_t layers, bool withVolumes) {
    if (!center.IsFinite() || !(radius > 0)) return 0;
    struct Overlap : btBroadphaseAabbCallback {
        btSphereShape ball;
        btTransform place;
        uint32_t layers;
        bool withVolumes;
        std::span<Collider*> found;
        int count = 0;
        explicit Overlap(float radius) : ball(radius) {}
        bool process(const btBroadphaseProxy* proxy) override {
            EachCollider(*static_cast<const btCollisionObject*>(proxy->m_clientObject), layers, withVolumes,
                         [&](Collider& collider, const btCollisionShape& shape, const btTransform& pose) {
                             if (count < int(found.size()) && Touches(shape, pose)) found[size_t(count++)] = &collider;
                         });
            return count < int(found.size());
        }
        bool Touches(const btCollisionShape& shape, const btTransform& pose) const {
            if (shape.getShapeType() != BOX_SHAPE_PROXYTYPE) return PhysicsWorld::Touch(ball, place, shape, pose);
            const btVector3 half = static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin(), local = pose.invXform(place.getOrigin());
            btVector3 nearest = local;
            nearest.setMax(-half);
            nearest.setMin(half);
            return (nearest - local).length2() <= ball.getRadius() * ball.getRadius();
        }
    } overlap(radius);
    overlap.place = ToBullet(Pose{center, {}});
    overlap.layers = layers;
    overlap.withVolumes = withVolumes;
    overlap.found = found;
    PhysicsWorld& world = PhysicsWorld::Get();
    world.Follow();
    const btVector3 reach(radius, radius, radius);
    world.Bullet().getBroadphase()->aabbTest(ToBullet(center) - reach, ToBullet(center) + reach, overlap);
    return overlap.count;
}

Vec3 Gravity() { return PhysicsWorld::Get().gravity; }
void SetGravity(Vec3 gravity) { PhysicsWorld::Get().SetGravity(gravity); }
bool Collide(int layer, int other) { return PhysicsWorld::Get().matrix.at(size_t(layer)) >> other & 1; }
void SetCollide(int layer, int other, bool collide) { PhysicsWorld::Get().SetCollide(layer, other, collide); }
}
