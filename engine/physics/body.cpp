#include "engine/physics/body.h"

#include "engine/core/log.h"
#include "engine/physics/physics_world.h"

#include <utility>

COMPONENT(Body)

namespace {
/// Rejects NaN, infinite and huge values, which would spread to everything that this body touches.
bool IsValid(const Component& component, Vec3 value, const char* what) {
    if (value.IsFinite() && value.SqrLength() < 1e12f) return true;
    Log::Error("\"{}\" was given a {} that is no number or beyond reason", component.Name(), what);
    return false;
}

constexpr float MaxSpeed = 500;
Vec3 Limit(Vec3 velocity) {
    const float speed = velocity.Length();
    return speed > MaxSpeed ? velocity * (MaxSpeed / speed) : velocity;
}
}

Body::Body() : _impl(std::make_unique<Impl>()) {}
Body::~Body() = default;

void Body::OnEnabled() {
    SetMass(_mass); // checks the value from the file
    PhysicsWorld::Get().Add(*this);
}

void Body::OnDisabled() {
    PhysicsWorld::Get().Remove(*this);
    _impl->ClearForces();
}

void Body::OnPoseWritten(bool byWatcher) {
    (byWatcher ? _impl->displaced : _impl->written) = true;
    PhysicsWorld::Get().Changed(*this);
}

void Body::ApplySettings() {
    if (!_impl->rigid) return;
    btRigidBody& rigid = *_impl->rigid;
    btVector3 inertia(0, 0, 0);
    if (_impl->children.empty()) inertia = btVector3(_mass, _mass, _mass) * 0.1f;
    else _impl->shape->calculateLocalInertia(_mass, inertia);
    rigid.setMassProps(_mass, inertia);
    rigid.updateInertiaTensor();
    rigid.setFlags(BT_DISABLE_WORLD_GRAVITY); // gravity is set per body; gyroscopic forces are off, as they turn a body even about its locked axes
    rigid.setLinearFactor({1 - _freezePosition.x, 1 - _freezePosition.y, 1 - _freezePosition.z});
    rigid.setAngularFactor({1 - _freezeRotation.x, 1 - _freezeRotation.y, 1 - _freezeRotation.z});
    rigid.setSleepingThresholds(0.05f, 0.05f);
    using enum btCollisionObject::CollisionFlags;
    const int flags = rigid.getCollisionFlags() & ~(CF_KINEMATIC_OBJECT | CF_STATIC_OBJECT | CF_CUSTOM_MATERIAL_CALLBACK);
    rigid.setCollisionFlags(flags | (_isKinematic ? CF_KINEMATIC_OBJECT : 0) | (_hasBumper ? CF_CUSTOM_MATERIAL_CALLBACK : 0));
    if (_isKinematic || !_canSleep) rigid.forceActivationState(DISABLE_DEACTIVATION);
    else if (rigid.getActivationState() == DISABLE_DEACTIVATION) rigid.forceActivationState(ACTIVE_TAG);
    rigid.setGravity(_useGravity && !_isKinematic ? ToBullet(PhysicsWorld::Get().gravity) : btVector3(0, 0, 0));
}

void Body::SetMass(float mass) {
    if (!IsValid(*this, {mass, 0, 0}, "mass")) return;
    _mass = std::max(mass, 1e-4f);
    ApplySettings();
}

void Body::SetUseGravity(bool use) {
    _useGravity = use;
    ApplySettings();
    WakeUp();
}

void Body::SetKinematic(bool kinematic) {
    if (_isKinematic == kinematic) return;
    _isKinematic = kinematic;
    _impl->ClearForces();
    if (!_impl->rigid) return;
    btRigidBody& rigid = *_impl->rigid;
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    rigid.clearForces();
    rigid.setLinearVelocity({0, 0, 0});
    rigid.setAngularVelocity({0, 0, 0});
    rigid.setInterpolationLinearVelocity({0, 0, 0});
    rigid.setInterpolationAngularVelocity({0, 0, 0});
    ApplySettings();
    rigid.activate(true);
    PhysicsWorld::Get().Refresh(rigid);
}

/// True for an active dynamic body, even if its own OnEnabled hasn't run yet.
bool Body::IsActiveDynamic() const { return !_isKinematic && IsEnabled() && Object().IsActive(); }

Vec3 Body::Velocity() const {
    if (_isKinematic) return {};
    return _impl->rigid ? FromBullet(_impl->rigid->getLinearVelocity()) : _impl->lastVelocity;
}

void Body::SetVelocity(Vec3 velocity) {
    if (!IsValid(*this, velocity, "velocity") || !IsActiveDynamic()) return;
    if (!_impl->rigid) {
        _impl->lastVelocity = Limit(velocity);
        return;
    }
    _impl->rigid->setLinearVelocity(ToBullet(Limit(velocity)) * _impl->rigid->getLinearFactor());
    _impl->rigid->activate(true);
}

Vec3 Body::AngularVelocity() const {
    if (_isKinematic) return {};
    return _impl->rigid ? FromBullet(_impl->rigid->getAngularVelocity()) : _impl->lastAngularVelocity;
}

void Body::SetAngularVelocity(Vec3 velocity) {
    if (!IsValid(*this, velocity, "spin") || !IsActiveDynamic()) return;
    if (!_impl->rigid) {
        _impl->lastAngularVelocity = Limit(velocity);
        return;
    }
    _impl->rigid->setAngularVelocity(ToBullet(Limit(velocity)) * _impl->rigid->getAngularFactor());
    _impl->rigid->activate(true);
}

void Body::SetCenterOfMass(Vec3 local) {
    if (!IsValid(*this, local, "center of mass")) return;
    _centerOfMass = local;
    _impl->dirty = true;
    PhysicsWorld::Get().Changed(*this);
}

void Body::AddForce(Vec3 force, ForceMode mode) {
    if (!IsValid(*this, force, "force") || !IsActiveDynamic()) return;
    switch (mode) {
    case ForceMode::Force: _impl->force += force; break;
    case ForceMode::Acceleration: _impl->force += force * _mass; break;
    case ForceMode::Impulse: _impl->velocityChange = Limit(_impl->velocityChange + force / _mass); break;
    case ForceMode::VelocityChange: _impl->velocityChange = Limit(_impl->velocityChange + force); break;
    }
    WakeUp();
}

void Body::AddTorque(Vec3 torque, ForceMode mode) {
    if (!IsValid(*this, torque, "torque") || !IsActiveDynamic() || !_impl->rigid) return;
    const btMatrix3x3 inverse = _impl->rigid->getInvInertiaTensorWorld();
    switch (mode) {
    case ForceMode::Force: _impl->torque += torque; break;
    case ForceMode::Acceleration: _impl->torque += FromBullet(inverse.inverse() * ToBullet(torque)); break;
    case ForceMode::Impulse: _impl->angularVelocityChange = Limit(_impl->angularVelocityChange + FromBullet(inverse * ToBullet(torque))); break;
    case ForceMode::VelocityChange: _impl->angularVelocityChange = Limit(_impl->angularVelocityChange + torque); break;
    }
    WakeUp();
}

void Body::AddExplosionForce(float force, Vec3 center, float radius, float upwards) {
    const Vec3 offset = WorldCenterOfMass() - (center - Vec3{0, upwards, 0});
    const float distance = Distance(WorldCenterOfMass(), center);
    if (radius <= 0 || distance >= radius) return;
    // Adds only the force that other explosions in this step haven't added already. Otherwise a row of bombs would shoot cars into the
    // sky.
    const Vec3 direction = offset.Normalized();
    const Vec3 added = direction * std::max(0.0f, force * (1 - distance / radius) - std::max(0.0f, Dot(_impl->explosionForce, direction)));
    _impl->explosionForce += added;
    AddForce(added);
}

void Body::SetFreezePosition(bool x, bool y, bool z) {
    _freezePosition = {float(x), float(y), float(z)};
    ApplySettings();
    SetVelocity(Velocity());
}

void Body::SetFreezeRotation(bool x, bool y, bool z) {
    _freezeRotation = {float(x), float(y), float(z)};
    ApplySettings();
    SetAngularVelocity(AngularVelocity());
}

void Body::SetCanSleep(bool canSleep) {
    _canSleep = canSleep;
    ApplySettings();
}

bool Body::IsSleeping() const { return _impl->rigid && !_impl->rigid->isActive(); }
void Body::WakeUp() {
    if (_impl->rigid) _impl->rigid->activate(true);
}
