#include "engine/physics/bumpers.h"

#include "engine/physics/physics_world.h"

#include <algorithm>

bool MeetBumpers(btManifoldPoint& point, const btCollisionObject& a, const btCollisionObject& b) {
    constexpr float OnTop = 0.3f; // difference in height, in units, from which one body is on top of the other
    if (KindOf(a) != ObjectKind::Body || KindOf(b) != ObjectKind::Body) return false;
    const auto &first = *static_cast<const Body*>(a.getUserPointer()), &second = *static_cast<const Body*>(b.getUserPointer());
    const Vec3 offset = first.GetImpl().current.position - second.GetImpl().current.position;
    if (!first.HasBumper() || !second.HasBumper() || std::abs(offset.y) > OnTop) return false;
    Vec3 away = FromBullet(point.m_normalWorldOnB).Flat();
    if (away.Length() < 0.5f) away = offset.Flat();
    away = away.Normalized();
    if (Dot(second.Velocity() - first.Velocity(), away) < std::min(first.BumperSpeed(), second.BumperSpeed())) return false;
    point.m_normalWorldOnB = ToBullet(away);
    point.m_positionWorldOnB = point.m_positionWorldOnA - point.m_normalWorldOnB * point.m_distance1;
    point.m_localPointB = b.getWorldTransform().invXform(point.m_positionWorldOnB);
    return true;
}
