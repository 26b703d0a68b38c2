#include "engine/physics/internal_edges.h"

#include "engine/physics/physics_world.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>

namespace {
// A contact this close to a box's upper edge (`TopRim`) or vertical edge (`SideRim`) counts as caught on the seam between two boxes.
// Tuned with cars at 10 units per second.
constexpr float TopRim = 0.1f, SideRim = 0.15f;

Collider::Impl& ImplOf(const btCollisionObject& fixed) { return static_cast<const Collider*>(fixed.getUserPointer())->GetImpl(); }

/// Finds a static box that contains a point.
struct BoxAt : btBroadphaseAabbCallback {
    btVector3 point;
    const btCollisionObject* except;
    bool found = false;

    bool process(const btBroadphaseProxy* proxy) override {
        const auto& object = *static_cast<const btCollisionObject*>(proxy->m_clientObject);
        if (&object == except || KindOf(object) != ObjectKind::Fixed) return true;
        const Vec3 half = ImplOf(object).outerHalf;
        const btVector3 local = object.getWorldTransform().invXform(point);
        found = ImplOf(object).IsBox() && std::abs(local.x()) <= half.x && std::abs(local.y()) <= half.y && std::abs(local.z()) <= half.z;
        return !found;
    }
};

/// Returns a bit for each side face that has another box right next to it.
uint8_t CoveredFaces(const btCollisionObject& fixed) {
    auto& impl = ImplOf(fixed);
    if (impl.coveredFacesKnown) return impl.coveredFaces;
    impl.coveredFacesKnown = true;
    impl.coveredFaces = 0;
    const Vec3 faces[] = {{impl.outerHalf.x, 0, 0}, {-impl.outerHalf.x, 0, 0}, {0, 0, impl.outerHalf.z}, {0, 0, -impl.outerHalf.z}};
    for (int face = 0; face < 4; ++face) {
        BoxAt finder;
        finder.except = &fixed;
        finder.point = fixed.getWorldTransform() * ToBullet(faces[face] + faces[face].Normalized() * 0.03f);
        PhysicsWorld::Get().Bullet().getBroadphase()->aabbTest(finder.point, finder.point, finder);
        if (finder.found) impl.coveredFaces |= uint8_t(1 << face);
    }
    return impl.coveredFaces;
}

/// Finds the face through which a contact should push an object out of a box (see `FixInternalEdge`). Sets a point on that face and
/// its normal, both in local space. Returns false if the contact can stay as it is.
bool FindFreeFace(const btCollisionObject& fixed, const btVector3& local, const btVector3& out, btVector3& surface, btVector3& normal) {
    const Vec3 half = ImplOf(fixed).outerHalf;
    if (local.y() > half.y - TopRim && out.y() > -0.1f) {
        normal = {0, 1, 0};
        surface.setY(half.y);
        return true;
    }
    if (std::abs(out.y()) > 0.5f) return false;
    // A face that a neighbor covers can't be hit from outside, so the contact pushes out of the free face next to it instead.
    const uint8_t covered = CoveredFaces(fixed);
    const auto isHidden = [&](float component, int face) {
        return std::abs(component) > 0.02f && (covered >> (component > 0 ? face : face + 1) & 1);
    };
    const bool hiddenX = isHidden(out.x(), 0), hiddenZ = isHidden(out.z(), 2);
    if (hiddenX == hiddenZ) return false;
    const float across = hiddenX ? local.z() : local.x(), reach = hiddenX ? half.z : half.x, rest = hiddenX ? out.z() : out.x();
    if (std::abs(rest) < 0.5f && reach - std::abs(across) > SideRim) return false;
    const float side = std::abs(rest) < 0.5f ? (across > 0 ? 1.0f : -1.0f) : (rest > 0 ? 1.0f : -1.0f);
    normal = hiddenX ? btVector3(0, 0, side) : btVector3(side, 0, 0);
    if (hiddenX) surface.setZ(side * reach);
    else surface.setX(side * reach);
    return true;
}
}

bool FixInternalEdge(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA, const btCollisionObjectWrapper* b, int partB,
                     int indexB) {
    const bool fixedIsA = KindOf(*a->getCollisionObject()) == ObjectKind::Fixed;
    const btCollisionObject& fixed = *(fixedIsA ? a : b)->getCollisionObject();
    if (KindOf(fixed) != ObjectKind::Fixed) return false;
    const auto& impl = ImplOf(fixed);
    if (impl.mesh) {
        if (fixedIsA) btAdjustInternalEdgeContacts(point, a, b, partA, indexA);
        else btAdjustInternalEdgeContacts(point, b, a, partB, indexB);
        return true;
    }
    if (!impl.IsBox()) return false;
    const btTransform& transform = fixed.getWorldTransform();
    const btVector3 local = transform.invXform(fixedIsA ? point.getPositionWorldOnA() : point.getPositionWorldOnB());
    const btVector3 other = transform.invXform(fixedIsA ? point.getPositionWorldOnB() : point.getPositionWorldOnA());
    const btVector3 out = (fixedIsA ? -1.0f : 1.0f) * (point.m_normalWorldOnB * transform.getBasis()); // away from the box
    btVector3 surface = other, normal;
    if (!FindFreeFace(fixed, local, out, surface, normal)) return false;

    point.m_distance1 = (other - surface).dot(normal);
    const btVector3 normalWorld = transform.getBasis() * normal;
    if (fixedIsA) {
        point.m_normalWorldOnB = -normalWorld;
        point.m_positionWorldOnA = transform * surface;
        point.m_localPointA = surface;
    } else {
        point.m_normalWorldOnB = normalWorld;
        point.m_positionWorldOnB = transform * surface;
        point.m_localPointB = surface;
    }
    return true;
}
