#include "engine/physics/hull_on_ground.h"

#include "engine/physics/overlap.h"
#include "engine/physics/simd.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btConvexConvexAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btDefaultCollisionConfiguration.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <btBulletCollisionCommon.h>

#include <algorithm>

namespace {
/// Maximum depth at which a vertex in the ground still gets a contact. `Landing` applies if the hull's whole underside is over the
/// same face of the ground, as after a fall; `Kerb` if only a part is, as at a curb.
constexpr float Kerb = 0.1f, Landing = 0.3f;

/// The top of a box, or a triangle, in world space.
struct Face {
    btVector3 corners[4];
    int count;
    btVector3 normal;

    explicit Face(const btCollisionObjectWrapper& ground) {
        const btTransform& transform = ground.getWorldTransform();
        if (ground.getCollisionShape()->getShapeType() == TRIANGLE_SHAPE_PROXYTYPE) {
            const auto& triangle = static_cast<const btTriangleShape&>(*ground.getCollisionShape());
            count = 3;
            for (int i = 0; i < 3; ++i) corners[i] = transform * triangle.m_vertices1[i];
            normal = (corners[1] - corners[0]).cross(corners[2] - corners[0]).safeNormalize();
        } else {
            const btVector3 half = static_cast<const btBoxShape&>(*ground.getCollisionShape()).getHalfExtentsWithMargin();
            count = 4;
            for (int i = 0; i < 4; ++i)
                corners[i] = transform * btVector3(i < 2 ? half.x() : -half.x(), half.y(), i == 1 || i == 2 ? -half.z() : half.z());
            normal = transform.getBasis().getColumn(1);
        }
    }

    float Height(const btVector3& point) const { return (point - corners[0]).dot(normal); }
    bool IsBelow(const btVector3& point) const {
        for (int i = 0; i < count; ++i)
            if ((corners[(i + 1) % count] - corners[i]).cross(point - corners[i]).dot(normal) < 0) return false;
        return true;
    }
};

/// Transforms vertices to world space, and lowers them by a margin.
class ToWorld {
public:
    ToWorld(const btTransform& transform, const btVector3& down)
        : _x(Read(transform.getBasis()[0])), _y(Read(transform.getBasis()[1])), _z(Read(transform.getBasis()[2])),
          _origin(Read(transform.getOrigin())), _down(Read(down)) {
        __m128 w = _mm_setzero_ps();
        _MM_TRANSPOSE4_PS(_x, _y, _z, w);
    }
    btVector3 operator()(const btVector3& corner, const btVector3& scale) const {
        const __m128 local = _mm_mul_ps(Read(corner), Read(scale));
        const __m128 x = _mm_mul_ps(_x, _mm_shuffle_ps(local, local, 0)), y = _mm_mul_ps(_y, _mm_shuffle_ps(local, local, 0x55));
        const __m128 z = _mm_mul_ps(_z, _mm_shuffle_ps(local, local, 0xAA));
        btVector3 found;
        _mm_storeu_ps(found.m_floats, _mm_sub_ps(_mm_add_ps(_mm_add_ps(_mm_add_ps(x, y), z), _origin), _down));
        return found;
    }

private:
    static __m128 Read(const btVector3& v) { return _mm_loadu_ps(v.m_floats); }
    __m128 _x, _y, _z, _origin, _down;
};

class HullOnGround : public btConvexConvexAlgorithm {
public:
    using btConvexConvexAlgorithm::btConvexConvexAlgorithm;

    void processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b, const btDispatcherInfo& info,
                          btManifoldResult* result) override {
        const bool hullIsA = a->getCollisionShape()->getShapeType() == CONVEX_HULL_SHAPE_PROXYTYPE;
        const btCollisionObjectWrapper &hull = *(hullIsA ? a : b), &ground = *(hullIsA ? b : a);
        if (getManifold()) { // the first call goes to Bullet, which creates the manifold
            const bool mayRest = ground.getCollisionShape()->getShapeType() != CONVEX_HULL_SHAPE_PROXYTYPE;
            if (mayRest && ground.getCollisionObject()->isStaticOrKinematicObject() && AddVertexContacts(hull, ground, hullIsA, *result)) return;
            if (AreApart(*a, *b)) {
                result->setPersistentManifold(const_cast<btPersistentManifold*>(getManifold()));
                return result->refreshContactPoints();
            }
        }
        btConvexConvexAlgorithm::processCollision(a, b, info, result);
    }

private:
    /// True when the two are too far apart for contacts, as most neighbors are. Bullet then needn't search for their nearest points.
    bool AreApart(const btCollisionObjectWrapper& a, const btCollisionObjectWrapper& b) {
        const float room = getManifold()->getContactBreakingThreshold();
        const auto boxOf = [room](const btCollisionObjectWrapper& object, btTransform& transform) {
            btVector3 low, high;
            object.getCollisionShape()->getAabb(btTransform::getIdentity(), low, high); // includes the margin
            transform = btTransform(object.getWorldTransform().getBasis(), object.getWorldTransform() * ((low + high) / 2));
            return FromBullet((high - low) / 2) + Vec3::One() * room;
        };
        btTransform first, second;
        const Vec3 half = boxOf(a, first), otherHalf = boxOf(b, second);
        return !BoxesOverlap(half, first, otherHalf, second);
    }

    /// Adds a contact for each vertex of the hull that touches the ground's face: the top of a box, or a triangle. Returns false if
    /// Bullet has to look for other contacts.
    bool AddVertexContacts(const btCollisionObjectWrapper& hull, const btCollisionObjectWrapper& ground, bool hullIsA, btManifoldResult& result) {
        const auto& shape = static_cast<const btConvexHullShape&>(*hull.getCollisionShape());
        auto& manifold = const_cast<btPersistentManifold&>(*getManifold());
        const Face face(ground);
        btVector3 low[16];
        int count = 0;
        bool isAllAbove = true;
        float lowest = 0;
        const ToWorld toWorld(hull.getWorldTransform(), face.normal * shape.getMargin());
        for (int i = 0; i < shape.getNumPoints(); ++i) {
            const btVector3 corner = toWorld(shape.getPoints()[i], shape.getLocalScalingNV());
            const float height = face.Height(corner);
            if (height >= manifold.getContactBreakingThreshold()) continue;
            lowest = std::min(lowest, height);
            if (!face.IsBelow(corner)) isAllAbove = false;
            else if (count < 16) low[count++] = corner;
        }
        if (isAllAbove && lowest < -Landing) return false;

        result.setPersistentManifold(&manifold);
        for (int i = 0; i < count; ++i) {
            const float height = face.Height(low[i]);
            if (!isAllAbove && height < -Kerb) continue;
            // Bullet wants the point on the second object, and the normal pointing away from that object.
            if (hullIsA) result.addContactPoint(face.normal, low[i] - face.normal * height, height);
            else result.addContactPoint(-face.normal, low[i], height);
        }
        if (isAllAbove) result.refreshContactPoints();
        return isAllAbove;
    }
};

struct Maker : btCollisionAlgorithmCreateFunc {
    btConvexPenetrationDepthSolver* depth = nullptr;

    btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info, const btCollisionObjectWrapper* a,
                                                   const btCollisionObjectWrapper* b) override {
        static_assert(sizeof(HullOnGround) == sizeof(btConvexConvexAlgorithm)); // Bullet's pool has blocks of that size
        void* memory = info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(HullOnGround));
        return new (memory) HullOnGround(info.m_manifold, info, a, b, depth, 0, 0);
    }
};
}

void UseHullOnGround(btCollisionDispatcher& dispatcher, btCollisionConfiguration& configuration) {
    static Maker maker;
    auto* original = configuration.getCollisionAlgorithmCreateFunc(CONVEX_HULL_SHAPE_PROXYTYPE, BOX_SHAPE_PROXYTYPE);
    maker.depth = static_cast<btConvexConvexAlgorithm::CreateFunc*>(original)->m_pdSolver;
    for (const int ground : {BOX_SHAPE_PROXYTYPE, TRIANGLE_SHAPE_PROXYTYPE, CONVEX_HULL_SHAPE_PROXYTYPE}) {
        dispatcher.registerCollisionCreateFunc(CONVEX_HULL_SHAPE_PROXYTYPE, ground, &maker);
        dispatcher.registerCollisionCreateFunc(ground, CONVEX_HULL_SHAPE_PROXYTYPE, &maker);
    }
}
