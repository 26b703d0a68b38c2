#include "engine/physics/physics_world.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"

// A physics step in order: bodies follow their transforms, are simulated, and their new poses are written back.

namespace {
bool IsSmall(Vec3 offset) { return offset.SqrLength() < 1e-10f; }
/// Compares each component: a dot product would be too coarse for objects that turn slowly.
bool SameRotation(const Quat& a, const Quat& b) {
    const float sign = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -1.0f : 1.0f;
    return IsSmall({a.x - sign * b.x, a.y - sign * b.y, a.z - sign * b.z}) && std::abs(a.w - sign * b.w) < 1e-5f;
}
bool SamePose(const Pose& a, const Pose& b) { return IsSmall(a.position - b.position) && SameRotation(a.rotation, b.rotation); }
}

/// Moves a body to the pose that was written to its transform. If only a parent body has moved the transform, a kinematic body
/// follows, and a dynamic one has its transform reset.
void PhysicsWorld::MoveToTransform(Body& body) {
    auto& impl = *body._impl;
    const bool wasWritten = impl.written || (impl.displaced && body.IsKinematic());
    const bool wasDisplaced = impl.displaced;
    impl.written = impl.displaced = false;
    if (!wasWritten) {
        if (wasDisplaced) WritePose(body, impl.shown);
        return;
    }
    const Pose before = impl.current, shown = impl.shown;
    impl.current = impl.shown = body.GetTransform().GetPose();
    if (shown != before) { // frame hooks saw an interpolated pose; whatever they didn't change returns to the simulated pose
        if (IsSmall(impl.current.position - shown.position)) impl.current.position = before.position;
        if (SameRotation(impl.current.rotation, shown.rotation)) impl.current.rotation = before.rotation;
    }
    if (impl.scale != body.GetTransform().Scale()) {
        impl.scale = body.GetTransform().Scale();
        impl.dirty = true;
        if (impl.firstCollider) Moved(*impl.firstCollider); // the transform notifies only the body, not the colliders on the same object
    }

    btRigidBody& rigid = *impl.rigid;
    const btTransform transform = ToBullet(Pose{impl.current * (impl.scale * body.CenterOfMass()), impl.current.rotation});
    // Normal movement is interpolated between steps, and a kinematic body carries along what is on it. Neither applies to a jump.
    constexpr float Jump = 1, Flip = 60; // units and degrees per step: nothing drives or turns that fast
    const bool travels = (impl.current.position - before.position).SqrLength() < Jump * Jump && Angle(impl.current.rotation, before.rotation) < Flip;
    if (!travels || !_isStepping) impl.last = impl.current;
    if (body.IsKinematic()) {
        rigid.setWorldTransform(transform);
        if (!travels) rigid.setInterpolationWorldTransform(transform);
    } else {
        if (!rigid.isActive()) WakeNeighbors(rigid); // neighbors of an active body are awake already
        rigid.setCenterOfMassTransform(transform);
        rigid.activate(true);
    }
    UpdateBox(body);
}

void PhysicsWorld::MoveToTransform(Collider& collider) {
    auto& impl = *collider._impl;
    impl.moved = false;
    if (impl.hierarchyRevision == Collider::Impl::Unknown || !IsSmall(impl.scale - collider.GetTransform().Scale())) return ShapeChanged(collider);
    if (impl.hierarchyRevision != Transform::HierarchyRevision()) {
        impl.hierarchyRevision = Transform::HierarchyRevision();
        if (OwnerOf(collider) != impl.body) return ShapeChanged(collider);
    }
    const Pose pose = PoseOf(collider);
    if (impl.body) {
        const Pose poseInBody = impl.body->GetTransform().GetPose().Inverse() * pose;
        if (SamePose(poseInBody, impl.poseInBody)) return;
        impl.poseInBody = poseInBody;
        return UpdatePoseInBody(collider);
    }
    if (!impl.object) return; // the collider has no shape
    btCollisionObject& object = *impl.object;
    if (KindOf(object) == ObjectKind::Trigger) {
        object.setWorldTransform(ToBullet(pose));
        return _world->updateSingleAabb(&object);
    }
    if (SamePose(FromBullet(object.getWorldTransform()), pose)) return;
    WakeNeighbors(object);
    object.setWorldTransform(ToBullet(pose));
    _world->updateSingleAabb(&object);
    WakeNeighbors(object);
    impl.coveredFacesKnown = false;
    Refresh(object);
}

void PhysicsWorld::ApplyBodyTransforms() {
    for (bool isDone = false; !isDone;) { // repeats, since resetting a body moves its child bodies again
        isDone = true;
        for (size_t i = 0; i < _changed.size(); ++i) {
            const auto& impl = *_changed[i]->_impl;
            if (!impl.written && !impl.displaced) continue;
            MoveToTransform(*_changed[i]);
            isDone = false;
        }
    }
}

void PhysicsWorld::WritePose(Body& body, const Pose& pose) {
    body._impl->shown = pose;
    body.GetTransform().SetPoseAsWatcher(pose);
}

void PhysicsWorld::SyncTransforms() {
    if (_changed.empty() && _moved.empty()) return;
    ApplyBodyTransforms();
    for (size_t i = 0; i < _moved.size(); ++i) MoveToTransform(*_moved[i]);
    _moved.clear();
    for (size_t i = 0; i < _changed.size(); ++i) {
        _changed[i]->_impl->isQueued = false;
        if (_changed[i]->_impl->dirty) Rebuild(*_changed[i]);
    }
    _changed.clear();
}

void PhysicsWorld::UpdateLayers() {
    if (_layerRevision == SceneObject::LayerRevision()) return;
    _layerRevision = SceneObject::LayerRevision();
    for (Collider* collider : _notifier.Colliders()) {
        if (!collider || collider->_impl->layer == collider->Object().Layer()) continue;
        auto& impl = *collider->_impl;
        impl.layer = collider->Object().Layer();
        if (impl.object) {
            Refresh(*impl.object);
        } else if (impl.body) {
            UpdatePoseInBody(*collider);
        }
    }
}

void PhysicsWorld::BeforeStep() {
    ApplyBodyTransforms();
    // Frame hooks see interpolated poses, steps see the true ones.
    for (Body* body : _bodies) {
        auto& impl = *body->_impl;
        impl.last = impl.current;
        if (impl.shown != impl.current) WritePose(*body, impl.current);
    }
    SyncTransforms();
    _isStepping = true;
}

void PhysicsWorld::ApplyForces(const Body& body, float seconds) {
    auto& impl = *body._impl;
    btRigidBody& rigid = *impl.rigid;
    if (!body.IsKinematic() && rigid.isActive()) {
        const btVector3 speed = rigid.getLinearVelocity() * std::max(0.0f, 1 - body.Drag() * seconds) + ToBullet(impl.velocityChange);
        const btVector3 spin = rigid.getAngularVelocity() * std::max(0.0f, 1 - body.AngularDrag() * seconds) + ToBullet(impl.angularVelocityChange);
        rigid.setLinearVelocity(speed * rigid.getLinearFactor());
        rigid.setAngularVelocity(spin * rigid.getAngularFactor());
        rigid.applyCentralForce(ToBullet(impl.force));
        rigid.applyTorque(ToBullet(impl.torque));
    }
    impl.force = impl.explosionForce = impl.torque = impl.velocityChange = impl.angularVelocityChange = {};
    impl.lastVelocity = FromBullet(rigid.getLinearVelocity());
    impl.lastAngularVelocity = FromBullet(rigid.getAngularVelocity());
}

void PhysicsWorld::Simulate() {
    const float seconds = Time::Delta();
    _notifier.BeginStep();
    UpdateLayers();
    SyncTransforms();
    for (btCollisionObject* object : _toRefresh) {
        object->setUserIndex3(-1);
        if (KindOf(*object) != ObjectKind::Trigger) WakeNeighbors(*object);
        _world->refreshBroadphaseProxy(object);
        if (KindOf(*object) == ObjectKind::Body) UpdateBox(*static_cast<const Body*>(object->getUserPointer()));
    }
    _toRefresh.clear();
    for (const Body* body : _bodies) ApplyForces(*body, seconds);
    _world->stepSimulation(seconds, 0);
    for (Body* body : _bodies) {
        auto& impl = *body->_impl;
        if (body->IsKinematic() || !impl.rigid->isActive()) continue;
        const Pose mass = FromBullet(impl.rigid->getWorldTransform());
        impl.current = {mass * -(impl.scale * body->CenterOfMass()), mass.rotation};
        WritePose(*body, impl.current);
    }
    ApplyBodyTransforms(); // resets child bodies that were moved along with their parents
    _isStepping = false;
    _notifier.RecordContacts(*_dispatcher);
    _notifier.Notify();
}

/// Detaches colliders from bodies that a hook destroyed before their OnEnabled ran. Has to happen before the end of the frame, when
/// the memory of those bodies is freed.
void PhysicsWorld::EndFrame() {
    for (size_t i = 0, count = _awaitingBody.size(); i < count; ++i)
        if (OwnerOf(*_awaitingBody[i]) != _awaitingBody[i]->_impl->body) ShapeChanged(*_awaitingBody[i]);
    _awaitingBody.clear();
}

void PhysicsWorld::BeforeFrame() {
    ApplyBodyTransforms();
    const float fraction = Frame::StepFraction();
    for (Body* body : _bodies) {
        auto& impl = *body->_impl;
        if (impl.last == impl.current && impl.shown == impl.current) continue;
        WritePose(*body, {Lerp(impl.last.position, impl.current.position, fraction), Slerp(impl.last.rotation, impl.current.rotation, fraction)});
    }
    ApplyBodyTransforms();
}
