#include "engine/physics/physics.h"

#include "engine/physics/overlap.h"

#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include <algorithm>
#include <limits>

namespace {
/// Finds where a ray enters a box, as a fraction of the ray's length. A ray that starts inside doesn't hit it.
bool RayBox(const btVector3& from, const btVector3& to, const btVector3& half, float& fraction, btVector3& normal) {
    float enter = 0, leave = 1;
    int axis = -1;
    for (int i = 0; i < 3; ++i) {
        const float delta = to[i] - from[i];
        if (std::abs(delta) < 1e-9f) {
            if (std::abs(from[i]) > half[i]) return false;
            continue;
        }
        const float near = ((delta > 0 ? -half[i] : half[i]) - from[i]) / delta, far = ((delta > 0 ? half[i] : -half[i]) - from[i]) / delta;
        if (near > enter) {
            enter = near;
            axis = i;
        }
        leave = std::min(leave, far);
    }
    if (enter > leave || axis < 0) return false;
    fraction = enter;
    normal = {0, 0, 0};
    normal[axis] = from[axis] > 0 ? 1.0f : -1.0f;
    return true;
}

struct Ray : btBroadphaseRayCallback {
    btVector3 from, to;
    float length;
    uint32_t layers;
    bool includeTriggers;
    std::span<RayHit> hits;
    int count = 0;

    Ray(Vec3 start, Vec3 direction, float distance) : from(ToBullet(start)), to(ToBullet(start + direction * distance)), length(distance) {
        const btVector3 btDirection = ToBullet(direction);
        for (int i = 0; i < 3; ++i) {
            m_rayDirectionInverse[i] = btDirection[i] == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / btDirection[i];
            m_signs[i] = m_rayDirectionInverse[i] < 0;
        }
        m_lambda_max = distance;
    }

    bool process(const btBroadphaseProxy* proxy) override {
        const auto& object = *static_cast<const btCollisionObject*>(proxy->m_clientObject);
        EachShape(object, layers, [&](Collider& collider, const btTransform& transform) {
            if (includeTriggers || !collider.IsTrigger()) Test(collider, transform);
        });
        return true;
    }

    void Test(Collider& collider, const btTransform& pose) {
        const btCollisionShape& shape = *collider.GetImpl().shape;
        if (collider.GetImpl().IsBox()) {
            float fraction;
            btVector3 normal;
            if (RayBox(pose.invXform(from), pose.invXform(to), ToBullet(collider.GetImpl().outerHalf), fraction, normal))
                Keep(collider, fraction, pose.getBasis() * normal);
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
        btCollisionObject object; // Bullet only tests shapes that belong to an object
        object.setCollisionShape(const_cast<btCollisionShape*>(&shape));
        object.setWorldTransform(pose);
        nearest.m_collisionObject = &object;
        btCollisionWorld::rayTestSingle(btTransform(btQuaternion::getIdentity(), from), btTransform(btQuaternion::getIdentity(), to), &object, &shape,
                                        pose, nearest);
        if (nearest.m_closestHitFraction < 1) Keep(collider, nearest.m_closestHitFraction, nearest.normal);
    }

    void Keep(Collider& collider, float fraction, const btVector3& normal) {
        const RayHit hit{&collider, FromBullet(from.lerp(to, fraction)), FromBullet(normal.normalized()), fraction * length};
        int index = count;
        while (index > 0 && hits[size_t(index - 1)].distance > hit.distance) --index;
        if (index >= int(hits.size())) return;
        count = std::min(count + 1, int(hits.size()));
        for (int i = count - 1; i > index; --i) hits[size_t(i)] = hits[size_t(i - 1)];
        hits[size_t(index)] = hit;
    }
};
}

namespace Physics {
int RaycastAll(Vec3 from, Vec3 direction, float distance, std::span<RayHit> hits, uint32_t layers, bool includeTriggers) {
    const Vec3 unit = direction.Normalized();
    if (unit == Vec3{} || !from.IsFinite() || !(distance > 0) || hits.empty()) return 0;
    PhysicsWorld& world = PhysicsWorld::Get();
    world.SyncTransforms();
    Ray ray(from, unit, std::min(distance, 10000.0f));
    ray.layers = layers;
    ray.includeTriggers = includeTriggers;
    ray.hits = hits;
    world.Bullet().getBroadphase()->rayTest(ray.from, ray.to, ray);
    return ray.count;
}

bool Raycast(Vec3 from, Vec3 direction, float distance, RayHit& hit, uint32_t layers, bool includeTriggers) {
    return RaycastAll(from, direction, distance, std::span(&hit, 1), layers, includeTriggers) > 0;
}

int OverlapSphere(Vec3 center, float radius, std::span<Collider*> found, uint32_t layers, bool includeTriggers) {
    if (!center.IsFinite() || !(radius > 0)) return 0;
    struct Overlap : btBroadphaseAabbCallback {
        btVector3 center;
        float radius;
        uint32_t layers;
        bool includeTriggers;
        std::span<Collider*> found;
        int count = 0;
        bool process(const btBroadphaseProxy* proxy) override {
            const auto& object = *static_cast<const btCollisionObject*>(proxy->m_clientObject);
            EachShape(object, layers, [&](Collider& collider, const btTransform& transform) {
                if (count == int(found.size()) || (collider.IsTrigger() && !includeTriggers)) return;
                if (OverlapsSphere(center, radius, collider, transform)) found[size_t(count++)] = &collider;
            });
            return count < int(found.size());
        }
    } overlap;
    overlap.center = ToBullet(center);
    overlap.radius = radius;
    overlap.layers = layers;
    overlap.includeTriggers = includeTriggers;
    overlap.found = found;
    PhysicsWorld& world = PhysicsWorld::Get();
    world.SyncTransforms();
    const btVector3 reach(radius, radius, radius);
    world.Bullet().getBroadphase()->aabbTest(ToBullet(center) - reach, ToBullet(center) + reach, overlap);
    return overlap.count;
}

Vec3 Gravity() { return PhysicsWorld::Get().gravity; }
void SetGravity(Vec3 gravity) { PhysicsWorld::Get().SetGravity(gravity); }
bool LayersCollide(int layer, int other) { return PhysicsWorld::Get().matrix.at(size_t(layer)) >> other & 1; }
void SetCollide(int layer, int other, bool collide) { PhysicsWorld::Get().SetCollide(layer, other, collide); }
}
