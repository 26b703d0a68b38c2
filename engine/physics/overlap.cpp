#include "engine/physics/overlap.h"
#include "engine/physics/simd.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace {
template<int A, int B, int C> __m128 Permute(__m128 v) { return _mm_shuffle_ps(v, v, _MM_SHUFFLE(3, C, B, A)); }
template<int Part> __m128 Broadcast(__m128 v) { return _mm_shuffle_ps(v, v, _MM_SHUFFLE(Part, Part, Part, Part)); }
/// Returns the sum of x, y and z, each multiplied by its component of `weights`.
__m128 WeightedSum(__m128 weights, __m128 x, __m128 y, __m128 z) {
    return _mm_add_ps(_mm_add_ps(_mm_mul_ps(x, Broadcast<0>(weights)), _mm_mul_ps(y, Broadcast<1>(weights))), _mm_mul_ps(z, Broadcast<2>(weights)));
}
}

/// Separating axis test, three axes at a time. Called hundreds of times per step.
bool BoxesOverlap(Vec3 a, const btTransform& at, Vec3 b, const btTransform& bt) {
    const auto read = [](const btVector3& v) { return _mm_loadu_ps(v.m_floats); };
    const __m128 sign = _mm_set1_ps(-0.0f), ha = _mm_setr_ps(a.x, a.y, a.z, 0), hb = _mm_setr_ps(b.x, b.y, b.z, 0);
    const auto isApart = [sign](__m128 offset, __m128 reach) { return _mm_movemask_ps(_mm_cmpgt_ps(_mm_andnot_ps(sign, offset), reach)) & 7; };

    const __m128 ax = read(at.getBasis()[0]), ay = read(at.getBasis()[1]), az = read(at.getBasis()[2]);
    const __m128 offset = WeightedSum(read(bt.getOrigin() - at.getOrigin()), ax, ay, az); // in the first box's space, like the other box's axes below
    const __m128 bx = read(bt.getBasis()[0]), by = read(bt.getBasis()[1]), bz = read(bt.getBasis()[2]);
    const auto seen = [&](__m128 x, __m128 y, __m128 z) { return _mm_add_ps(_mm_add_ps(_mm_mul_ps(bx, x), _mm_mul_ps(by, y)), _mm_mul_ps(bz, z)); };
    const __m128 r[3] = {seen(Broadcast<0>(ax), Broadcast<0>(ay), Broadcast<0>(az)), seen(Broadcast<1>(ax), Broadcast<1>(ay), Broadcast<1>(az)),
                         seen(Broadcast<2>(ax), Broadcast<2>(ay), Broadcast<2>(az))};
    const __m128 epsilon = _mm_set1_ps(1e-6f); // for parallel edges
    const __m128 size[3] = {_mm_add_ps(_mm_andnot_ps(sign, r[0]), epsilon), _mm_add_ps(_mm_andnot_ps(sign, r[1]), epsilon),
                            _mm_add_ps(_mm_andnot_ps(sign, r[2]), epsilon)};

    __m128 x = size[0], y = size[1], z = size[2], w = _mm_setzero_ps();
    _MM_TRANSPOSE4_PS(x, y, z, w);
    const __m128 reach = _mm_add_ps(_mm_add_ps(ha, _mm_mul_ps(x, Broadcast<0>(hb))), _mm_mul_ps(y, Broadcast<1>(hb)));
    if (isApart(offset, _mm_add_ps(reach, _mm_mul_ps(z, Broadcast<2>(hb))))) return false;
    if (isApart(WeightedSum(offset, r[0], r[1], r[2]), _mm_add_ps(WeightedSum(ha, size[0], size[1], size[2]), hb))) return false;
    const auto isApartByEdges = [&](__m128 own, __m128 next, __m128 last, __m128 nextSize, __m128 lastSize, __m128 nextOffset, __m128 lastOffset,
                                    __m128 nextHalf, __m128 lastHalf) {
        const __m128 reach = _mm_add_ps(_mm_mul_ps(nextHalf, lastSize), _mm_mul_ps(lastHalf, nextSize));
        const __m128 otherNext = Permute<1, 2, 0>(hb), otherLast = Permute<2, 0, 1>(hb), ownNext = Permute<1, 2, 0>(own),
                     ownLast = Permute<2, 0, 1>(own);
        const __m128 otherReach = _mm_add_ps(_mm_mul_ps(otherNext, ownLast), _mm_mul_ps(otherLast, ownNext));
        return isApart(_mm_sub_ps(_mm_mul_ps(lastOffset, next), _mm_mul_ps(nextOffset, last)), _mm_add_ps(reach, otherReach));
    };
    const __m128 wx = Broadcast<0>(offset), wy = Broadcast<1>(offset), wz = Broadcast<2>(offset), hx = Broadcast<0>(ha), hy = Broadcast<1>(ha),
                 hz = Broadcast<2>(ha);
    return !isApartByEdges(size[0], r[1], r[2], size[1], size[2], wy, wz, hy, hz) &&
           !isApartByEdges(size[1], r[2], r[0], size[2], size[0], wz, wx, hz, hx) &&
           !isApartByEdges(size[2], r[0], r[1], size[0], size[1], wx, wy, hx, hy);
}

namespace {
bool ConvexOverlap(const btConvexShape& a, const btTransform& at, const btConvexShape& b, const btTransform& bt) {
    btGjkEpaSolver2::sResults results;
    if (!btGjkEpaSolver2::Distance(&a, at, &b, bt, bt.getOrigin() - at.getOrigin(), results)) return true;
    return results.distance <= a.getMargin() + b.getMargin();
}

bool OverlapsMesh(const btConvexShape& shape, const btTransform& transform, const btConcaveShape& mesh, const btTransform& meshTransform) {
    struct Triangles : btTriangleCallback {
        const btConvexShape& shape;
        btTransform transform; // in the mesh's local space
        bool found = false;
        Triangles(const btConvexShape& shape, const btTransform& transform) : shape(shape), transform(transform) {}
        void processTriangle(btVector3* vertices, int, int) override {
            if (found) return;
            btTriangleShape triangle(vertices[0], vertices[1], vertices[2]);
            triangle.setMargin(0.01f);
            found = ConvexOverlap(shape, transform, triangle, btTransform::getIdentity());
        }
    } triangles(shape, meshTransform.inverseTimes(transform));
    btVector3 low, high;
    shape.getAabb(triangles.transform, low, high);
    mesh.processAllTriangles(&triangles, low, high);
    return triangles.found;
}

btTransform BoxTransform(const Collider::Impl& impl, const btTransform& transform) {
    return btTransform(transform.getBasis(), impl.boxCenter == Vec3{} ? transform.getOrigin() : transform * ToBullet(impl.boxCenter));
}
}

bool Overlap(const Collider& a, const btTransform& at, const Collider& b, const btTransform& bt) {
    const auto &first = a.GetImpl(), &second = b.GetImpl();
    if (!first.shape->isConvex()) return second.shape->isConvex() && Overlap(b, bt, a, at);
    const auto& shape = static_cast<const btConvexShape&>(*first.shape);
    if (!second.shape->isConvex()) return OverlapsMesh(shape, at, static_cast<const btConcaveShape&>(*second.shape), bt);
    // Most pairs are decided by a box around each shape and a box inside it; for box colliders the two are equal.
    const btTransform box = BoxTransform(first, at), otherBox = BoxTransform(second, bt);
    if (!BoxesOverlap(first.outerHalf, box, second.outerHalf, otherBox)) return false;
    if (first.IsBox() && second.IsBox()) return true;
    return BoxesOverlap(first.innerHalf, box, second.innerHalf, otherBox) ||
           ConvexOverlap(shape, at, static_cast<const btConvexShape&>(*second.shape), bt);
}

bool OverlapsSphere(const btVector3& center, float radius, const Collider& collider, const btTransform& transform) {
    const auto& impl = collider.GetImpl();
    const btVector3 local = transform.invXform(center) - ToBullet(impl.boxCenter), half = ToBullet(impl.outerHalf);
    if (impl.shape->isConvex()) {
        btVector3 nearest = local;
        nearest.setMax(-half);
        nearest.setMin(half);
        if ((nearest - local).length2() > radius * radius) return false;
        if (impl.IsBox()) return true;
    }
    const btSphereShape sphere(radius);
    const btTransform sphereTransform(btQuaternion::getIdentity(), center);
    if (!impl.shape->isConvex()) return OverlapsMesh(sphere, sphereTransform, static_cast<const btConcaveShape&>(*impl.shape), transform);
    return ConvexOverlap(sphere, sphereTransform, static_cast<const btConvexShape&>(*impl.shape), transform);
}
