#include "engine/physics/touch.h"
#include "engine/physics/vectors.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace {
template<int A, int B, int C> __m128 Turned(__m128 v) { return _mm_shuffle_ps(v, v, _MM_SHUFFLE(3, C, B, A)); }
template<int Part> __m128 Spread(__m128 v) { return _mm_shuffle_ps(v, v, _MM_SHUFFLE(Part, Part, Part, Part)); }
/// Returns the sum of x, y and z, each multiplied by its component of `weights`.
__m128 Weigh(__m128 weights, __m128 x, __m128 y, __m128 z) {
    return _mm_add_ps(_mm_add_ps(_mm_mul_ps(x, Spread<0>(weights)), _mm_mul_ps(y, Spread<1>(weights))), _mm_mul_ps(z, Spread<2>(weights)));
}
}

/// Separating axis test, three axes at a time. Called hundreds of times per step.
bool BoxesTouch(Vec3 a, const btTransform& at, Vec3 b, const btTransform& bt) {
    const auto read = [](const btVector3& v) { return _mm_loadu_ps(v.m_floats); };
    const __m128 sign = _mm_set1_ps(-0.0f), ha = _mm_setr_ps(a.x, a.y, a.z, 0), hb = _mm_setr_ps(b.x, b.y, b.z, 0);
    const auto isApart = [sign](__m128 way, __m128 reach) { return _mm_movemask_ps(_mm_cmpgt_ps(_mm_andnot_ps(sign, way), reach)) & 7; };

    const __m128 ax = read(at.getBasis()[0]), ay = read(at.getBasis()[1]), az = read(at.getBasis()[2]);
    const __m128 way = Weigh(read(bt.getOrigin() - at.getOrigin()), ax, ay, az); // in the first box's space, like the other box's axes below
    const __m128 bx = read(bt.getBasis()[0]), by = read(bt.getBasis()[1]), bz = read(bt.getBasis()[2]);
    const auto seen = [&](__m128 x, __m128 y, __m128 z) { return _mm_add_ps(_mm_add_ps(_mm_mul_ps(bx, x), _mm_mul_ps(by, y)), _mm_mul_ps(bz, z)); };
    const __m128 r[3] = {seen(Spread<0>(ax), Spread<0>(ay), Spread<0>(az)), seen(Spread<1>(ax), Spread<1>(ay), Spread<1>(az)),
                         seen(Spread<2>(ax), Spread<2>(ay), Spread<2>(az))};
    const __m128 little = _mm_set1_ps(1e-6f); // epsilon for parallel edges
    const __m128 size[3] = {_mm_add_ps(_mm_andnot_ps(sign, r[0]), little), _mm_add_ps(_mm_andnot_ps(sign, r[1]), little),
                            _mm_add_ps(_mm_andnot_ps(sign, r[2]), little)};

    __m128 x = size[0], y = size[1], z = size[2], w = _mm_setzero_ps();
    _MM_TRANSPOSE4_PS(x, y, z, w);
    const __m128 reach = _mm_add_ps(_mm_add_ps(ha, _mm_mul_ps(x, Spread<0>(hb))), _mm_mul_ps(y, Spread<1>(hb)));
    if (isApart(way, _mm_add_ps(reach, _mm_mul_ps(z, Spread<2>(hb))))) return false;
    if (isApart(Weigh(way, r[0], r[1], r[2]), _mm_add_ps(Weigh(ha, size[0], size[1], size[2]), hb))) return false;
    const auto isApartByEdges = [&](__m128 own, __m128 next, __m128 last, __m128 nextSize, __m128 lastSize, __m128 nextWay, __m128 lastWay,
                                    __m128 nextHalf, __m128 lastHalf) {
        const __m128 reach = _mm_add_ps(_mm_mul_ps(nextHalf, lastSize), _mm_mul_ps(lastHalf, nextSize));
        const __m128 otherNext = Turned<1, 2, 0>(hb), otherLast = Turned<2, 0, 1>(hb), ownNext = Turned<1, 2, 0>(own), ownLast = Turned<2, 0, 1>(own);
        const __m128 otherReach = _mm_add_ps(_mm_mul_ps(otherNext, ownLast), _mm_mul_ps(otherLast, ownNext));
        return isApart(_mm_sub_ps(_mm_mul_ps(lastWay, next), _mm_mul_ps(nextWay, last)), _mm_add_ps(reach, otherReach));
    };
    const __m128 wx = Spread<0>(way), wy = Spread<1>(way), wz = Spread<2>(way), hx = Spread<0>(ha), hy = Spread<1>(ha), hz = Spread<2>(ha);
    return !isApartByEdges(size[0], r[1], r[2], size[1], size[2], wy, wz, hy, hz) &&
           !isApartByEdges(size[1], r[2], r[0], size[2], size[0], wz, wx, hz, hx) &&
           !isApartByEdges(size[2], r[0], r[1], size[0], size[1], wx, wy, hx, hy);
}

namespace {
bool ConvexTouch(const btConvexShape& a, const btTransform& at, const btConvexShape& b, const btTransform& bt) {
    btGjkEpaSolver2::sResults results;
    if (!btGjkEpaSolver2::Distance(&a, at, &b, bt, bt.getOrigin() - at.getOrigin(), results)) return true;
    return results.distance <= a.getMargin() + b.getMargin();
}

bool TouchesMesh(const btConvexShape& shape, const btTransform& place, const btConcaveShape& mesh, const btTransform& meshPlace) {
    struct Triangles : btTriangleCallback {
        const btConvexShape& shape;
        btTransform place; // in the mesh's local space
        bool found = false;
        Triangles(const btConvexShape& shape, const btTransform& place) : shape(shape), place(place) {}
        void processTriangle(btVector3* corners, int, int) override {
            if (found) return;
            btTriangleShape triangle(corners[0], corners[1], corners[2]);
            triangle.setMargin(0.01f);
            found = ConvexTouch(shape, place, triangle, btTransform::getIdentity());
        }
    } triangles(shape, meshPlace.inverseTimes(place));
    btVector3 low, high;
    shape.getAabb(triangles.place, low, high);
    mesh.processAllTriangles(&triangles, low, high);
    return triangles.found;
}

btTransform MiddleOf(const Collider::Parts& parts, const btTransform& place) {
    return btTransform(place.getBasis(), parts.middle == Vec3{} ? place.getOrigin() : place * ToBullet(parts.middle));
}
}

bool Touch(const Collider& a, const btTransform& at, const Collider& b, const btTransform& bt) {
    const auto &first = a.Inner(), &second = b.Inner();
    if (!first.shape->isConvex()) return second.shape->isConvex() && Touch(b, bt, a, at);
    const auto& shape = static_cast<const btConvexShape&>(*first.shape);
    if (!second.shape->isConvex()) return TouchesMesh(shape, at, static_cast<const btConcaveShape&>(*second.shape), bt);
    // Most pairs are decided by a box around each shape and a box inside it; for box colliders the two are equal.
    const btTransform middle = MiddleOf(first, at), otherMiddle = MiddleOf(second, bt);
    if (!BoxesTouch(first.outer, middle, second.outer, otherMiddle)) return false;
    if (first.IsBox() && second.IsBox()) return true;
    return BoxesTouch(first.inner, middle, second.inner, otherMiddle) || ConvexTouch(shape, at, static_cast<const btConvexShape&>(*second.shape), bt);
}

bool TouchesBall(const btVector3& center, float radius, const Collider& collider, const btTransform& place) {
    const auto& parts = collider.Inner();
    const btVector3 local = place.invXform(center) - ToBullet(parts.middle), half = ToBullet(parts.outer);
    if (parts.shape->isConvex()) {
        btVector3 nearest = local;
        nearest.setMax(-half);
        nearest.setMin(half);
        if ((nearest - local).length2() > radius * radius) return false;
        if (parts.IsBox()) return true;
    }
    const btSphereShape ball(radius);
    const btTransform ballPlace(btQuaternion::getIdentity(), center);
    if (!parts.shape->isConvex()) return TouchesMesh(ball, ballPlace, static_cast<const btConcaveShape&>(*parts.shape), place);
    return ConvexTouch(ball, ballPlace, static_cast<const btConvexShape&>(*parts.shape), place);
}
