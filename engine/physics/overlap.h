#pragma once

#include "engine/physics/physics_world.h"

/// Returns whether two colliders overlap at these transforms. Cheaper than a contact test, since it finds no contact points or depth.
bool Overlap(const Collider& a, const btTransform& at, const Collider& b, const btTransform& bt);
/// Whether two boxes with half extents `a` and `b` overlap.
bool BoxesOverlap(Vec3 a, const btTransform& at, Vec3 b, const btTransform& bt);
bool OverlapsSphere(const btVector3& center, float radius, const Collider& collider, const btTransform& transform);

/// Calls `visit(collider, transform)` for each of the object's colliders on the given `layers`.
template<class Visit> void EachShape(const btCollisionObject& object, uint32_t layers, Visit&& visit) {
    if (KindOf(object) != ObjectKind::Body) {
        auto& collider = *static_cast<Collider*>(object.getUserPointer());
        if (layers >> collider.GetImpl().layer & 1) visit(collider, object.getWorldTransform());
        return;
    }
    const auto& body = static_cast<const Body*>(object.getUserPointer())->GetImpl();
    for (const auto* colliders : {&body.children, &body.triggers})
        for (Collider* collider : *colliders)
            if (layers >> collider->GetImpl().layer & 1) visit(*collider, object.getWorldTransform() * collider->GetImpl().transformInMass);
}
