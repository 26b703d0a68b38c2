#pragma once

#include "engine/scene/scene_object.h"

#include <memory>

enum class ForceMode {
    Force,          ///< over the whole step; heavier bodies react less
    Acceleration,   ///< over the whole step; the same for every mass
    Impulse,        ///< instantly; heavier bodies react less
    VelocityChange, ///< instantly; the same for every mass
};

/// Lets physics move its object. Its shape consists of the colliders on the object and its descendants, down to the next body; without
/// colliders it passes through everything. Forces added before a step add up, and act in that step only.
class Body : public Component, private IPoseWatcher {
public:
    Body();
    ~Body() override;

    float Mass() const { return _mass; }
    void SetMass(float mass);
    float Drag() const { return _drag; }
    void SetDrag(float drag) { _drag = drag; } ///< fraction of the speed lost per second
    float AngularDrag() const { return _angularDrag; }
    void SetAngularDrag(float drag) { _angularDrag = drag; }
    void SetUseGravity(bool use);

    /// A kinematic body follows its transform, and pushes what it touches. Changing the mode stops the body.
    bool IsKinematic() const { return _isKinematic; }
    void SetKinematic(bool kinematic);

    Vec3 Velocity() const; ///< velocity of the center of mass, in units per second
    void SetVelocity(Vec3 velocity);
    Vec3 AngularVelocity() const; ///< in radians per second about the world's axes
    void SetAngularVelocity(Vec3 velocity);

    /// In local space.
    Vec3 CenterOfMass() const { return _centerOfMass; }
    void SetCenterOfMass(Vec3 local);
    Vec3 WorldCenterOfMass() const { return GetTransform().TransformPoint(_centerOfMass); }

    void AddForce(Vec3 force, ForceMode mode = ForceMode::Force);
    void AddTorque(Vec3 torque, ForceMode mode = ForceMode::Force);
    /// Pushes the body away from `center`, with a force that falls linearly to 0 at `radius`. `upwards` aims the push higher, as if
    /// the explosion were that many units lower. Explosions in the same step that push in the same direction don't add up: only the
    /// strongest has an effect.
    void AddExplosionForce(float force, Vec3 center, float radius, float upwards = 0);

    /// Locks the movement along, or the rotation about, single axes of the world.
    void SetFreezePosition(bool x, bool y, bool z);
    void SetFreezeRotation(bool x, bool y, bool z);

    /// Bodies with bumpers stop each other however fast they collide. Others may hop over each other at high speed.
    bool HasBumper() const { return _hasBumper; }
    /// The lowest speed, in units per second, at which the bumper works. If two bodies with bumpers collide, the lower one counts.
    float BumperSpeed() const { return _bumperSpeed; }

    /// A body at rest falls asleep, and costs next to nothing until something touches it. Turn this off for cars: a slowly rolling one
    /// would freeze.
    void SetCanSleep(bool canSleep);
    bool IsSleeping() const;
    void WakeUp();

    struct Impl;
    /// For use in engine/physics only.
    Impl& GetImpl() const { return *_impl; }

    FIELDS_OF(Component, _mass, _drag, _angularDrag, _useGravity, _isKinematic, _hasBumper, _bumperSpeed, _canSleep, _centerOfMass, _freezePosition,
              _freezeRotation)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PhysicsWorld;

    void OnPoseWritten(bool byWatcher) override;
    bool IsActiveDynamic() const;
    void ApplySettings();

    float _mass = 1;
    float _drag = 0;
    float _angularDrag = 0.05f;
    bool _useGravity = true;
    bool _isKinematic = false;
    bool _hasBumper = false;
    float _bumperSpeed = 16;
    bool _canSleep = true;
    Vec3 _centerOfMass;
    Vec3 _freezePosition, _freezeRotation; // 1: locked
    std::unique_ptr<Impl> _impl;
};
