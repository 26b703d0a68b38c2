#pragma once

#include "engine/scene/scene_object.h"

#include <memory>

enum class ForceMode {
    Force,          ///< by mass, over the time of the step
    Acceleration,   ///< whatever the mass, over the time of the step
    Impulse,        ///< by mass, at once
    VelocityChange, ///< whatever the mass, at once
};

/// Makes its object move by the laws of physics. The colliders on it and below, up to the next body, are its shape; without
/// one it moves through everything. Forces of all calls before a step add up and act in that step only.
class Body : public Component, private IPoseWatcher {
public:
    Body();
    ~Body() override;

    float Mass() const { return _mass; }
    void SetMass(float mass);
    float Drag() const { return _drag; }
    void SetDrag(float drag) { _drag = drag; } ///< share of the speed lost in a second
    float AngularDrag() const { return _angularDrag; }
    void SetAngularDrag(float drag) { _angularDrag = drag; }
    void SetUseGravity(bool use);

    /// A kinematic body goes where its transform is put, and pushes what it meets. Switching clears all motion.
    bool IsKinematic() const { return _isKinematic; }
    void SetKinematic(bool kinematic);

    Vec3 Velocity() const; ///< of the centre of mass, units a second
    void SetVelocity(Vec3 velocity);
    Vec3 AngularVelocity() const; ///< radians a second about the world's axes
    void SetAngularVelocity(Vec3 velocity);

    /// In the object's own space.
    Vec3 CenterOfMass() const { return _centerOfMass; }
    void SetCenterOfMass(Vec3 local);
    Vec3 WorldCenterOfMass() const { return GetTransform().TransformPoint(_centerOfMass); }

    void AddForce(Vec3 force, ForceMode mode = ForceMode::Force);
    void AddTorque(Vec3 torque, ForceMode mode = ForceMode::Force);
    /// Away from the centre, falling evenly to nothing at the radius. Of several in one step the strongest counts.
    void AddExplosionForce(float force, Vec3 center, float radius, float upwards = 0);

    /// Holds single directions and turns, in the world's axes.
    void SetFreezePosition(bool x, bool y, bool z);
    void SetFreezeRotation(bool x, bool y, bool z);

    /// Resting bodies fall asleep and cost next to nothing until something touches them. Cars shouldn't: a creeping one
    /// would freeze.
    void SetCanSleep(bool canSleep);
    bool IsSleeping() const;
    void WakeUp();

    struct Parts;
    /// For the physics alone.
    Parts& Inner() const { return *_parts; }

    FIELDS_OF(Component, _mass, _drag, _angularDrag, _useGravity, _isKinematic, _canSleep, _centerOfMass, _freezePosition, _freezeRotation)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class PhysicsWorld;

    void OnPoseWritten(bool byWatcher) override;
    bool IsComing() const;
    void ApplySettings();

    float _mass = 1;
    float _drag = 0;
    float _angularDrag = 0.05f;
    bool _useGravity = true;
    bool _isKinematic = false;
    bool _canSleep = true;
    Vec3 _centerOfMass;
    Vec3 _freezePosition, _freezeRotation; // 1 holds
    std::unique_ptr<Parts> _parts;
};
