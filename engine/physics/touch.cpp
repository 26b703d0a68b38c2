#include "engine/physics/touch.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace {
/// By the axes on which they could be apart.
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

bool TouchesMesh(const btConvexShape& shape, const btTransform& place, const btConcaveShape& mesh, const btTransform& meshPlace) {
    struct Triangles : btTriangleCallback {
        const btConvexShape& shape;
        btTransform place; // as the mesh sees it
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
    // Most are settled by a box around each and a box inside; of boxes both are the box.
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
