#include "engine/physics/physics_world.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"

// A physics step in order: bodies follow their transforms, are simulated, and their new poses are written back.

namespace {
bool IsSmall(Vec3 way) { return way.SqrLength() < 1e-10f; }
/// Compares each component: a dot product would be too coarse for objects that turn slowly.
bool SameTurn(const Quat& a, const Quat& b) {
    const float sign = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -1.0f : 1.0f;
    return IsSmall({a.x - sign * b.x, a.y - sign * b.y, a.z - sign * b.z}) && std::abs(a.w - sign * b.w) < 1e-5f;
}
bool SamePlace(const Pose& a, const Pose& b) { return IsSmall(a.position - b.position) && SameTurn(a.rotation, b.rotation); }
}

/// Moves a body to the pose that was written to its transform. If only a parent body has moved the transform, a kinematic body
/// follows, and a dynamic one has its transform reset.
void PhysicsWorld::Place(Body& body) {
    auto& parts = *body._parts;
    const bool wasWritten = parts.written || (parts.displaced && body.IsKinematic());
    const bool wasDisplaced = parts.displaced;
    parts.written = parts.displaced = false;
    if (!wasWritten) {
        if (wasDisplaced) Show(body, parts.shown);
        return;
    }
    const Pose before = parts.current, shown = parts.shown;
    parts.current = parts.shown = body.GetTransform().GetPose();
    if (shown != before) { // frame hooks saw an interpolated pose; what they didn't change keeps its true value
        if (IsSmall(parts.current.position - shown.position)) parts.current.position = before.position;
        if (SameTurn(parts.current.rotation, shown.rotation)) parts.current.rotation = before.rotation;
    }
    if (parts.scale != body.GetTransform().Scale()) {
        parts.scale = body.GetTransform().Scale();
        parts.dirty = true;
        if (parts.beside) Moved(*parts.beside); // colliders on this object aren't notified otherwise
    }

    btRigidBody& rigid = *parts.rigid;
    const btTransform place = ToBullet(Pose{parts.current * (parts.scale * body.CenterOfMass()), parts.current.rotation});
    // Normal movement is interpolated between steps, and a kinematic body carries along what is on it. Neither applies to a jump.
    constexpr float Jump = 1, Flip = 60; // units and degrees per step: nothing drives or turns that fast
    const bool travels =
        (parts.current.position - before.position).SqrLength() < Jump * Jump && Angle(parts.current.rotation, before.rotation) < Flip;
    if (!travels || !_isStepping) parts.last = parts.current;
    if (body.IsKinematic()) {
        rigid.setWorldTransform(place);
        if (!travels) rigid.setInterpolationWorldTransform(place);
    } else {
        if (!rigid.isActive()) WakeNeighbours(rigid); // neighbors of an active body are awake already
        rigid.setCenterOfMassTransform(place);
        rigid.activate(true);
    }
    UpdateBox(body);
}

void PhysicsWorld::Place(Collider& collider) {
    auto& parts = *collider._parts;
    parts.moved = false;
    if (parts.family == Collider::Parts::Unknown || !IsSmall(parts.scale - collider.GetTransform().Scale())) return ShapeChanged(collider);
    if (parts.family != Transform::FamilyRevision()) {
        parts.family = Transform::FamilyRevision();
        if (OwnerOf(collider) != parts.body) return ShapeChanged(collider);
    }
    const Pose pose = PoseOf(collider);
    if (parts.body) {
        const Pose inBody = parts.body->GetTransform().GetPose().Inverse() * pose;
        if (SamePlace(inBody, parts.inBody)) return;
        parts.inBody = inBody;
        return SitOnBody(collider);
    }
    if (!parts.object) return; // the collider has no shape
    btCollisionObject& object = *parts.object;
    if (StandOf(object) == Stand::Volume) {
        object.setWorldTransform(ToBullet(pose));
        return _world->updateSingleAabb(&object);
    }
    if (SamePlace(FromBullet(object.getWorldTransform()), pose)) return;
    WakeNeighbours(object);
    object.setWorldTransform(ToBullet(pose));
    _world->updateSingleAabb(&object);
    WakeNeighbours(object);
    parts.coveredKnown = false;
    Refresh(object);
}

void PhysicsWorld::PlaceBodies() {
    for (bool isDone = false; !isDone;) { // resetting a body moves its child bodies again
        isDone = true;
        for (size_t i = 0; i < _changed.size(); ++i) {
            const auto& parts = *_changed[i]->_parts;
            if (!parts.written && !parts.displaced) continue;
            Place(*_changed[i]);
            isDone = false;
        }
    }
}

void PhysicsWorld::Show(Body& body, const Pose& pose) {
    body._parts->shown = pose;
    body.GetTransform().SetPoseAsWatcher(pose);
}

void PhysicsWorld::Follow() {
    if (_changed.empty() && _moved.empty()) return;
    PlaceBodies();
    for (size_t i = 0; i < _moved.size(); ++i) Place(*_moved[i]);
    _moved.clear();
    for (size_t i = 0; i < _changed.size(); ++i) {
        _changed[i]->_parts->listed = false;
        if (_changed[i]->_parts->dirty) Rebuild(*_changed[i]);
    }
    _changed.clear();
}

void PhysicsWorld::FollowLayers() {
    if (_layerRevision == SceneObject::LayerRevision()) return;
    _layerRevision = SceneObject::LayerRevision();
    for (Collider* collider : _teller.Colliders()) {
        if (!collider || collider->_parts->layer == collider->Object().Layer()) continue;
        auto& parts = *collider->_parts;
        parts.layer = collider->Object().Layer();
        if (parts.object) {
            Refresh(*parts.object);
        } else if (parts.body) {
            SitOnBody(*collider);
        }
    }
}

void PhysicsWorld::BeforeStep() {
    PlaceBodies();
    // Frame hooks see interpolated poses, steps see the true ones.
    for (Body* body : _bodies) {
        auto& parts = *body->_parts;
        parts.last = parts.current;
        if (parts.shown != parts.current) Show(*body, parts.current);
    }
    Follow();
    _isStepping = true;
}

void PhysicsWorld::Push(const Body& body, float seconds) {
    auto& parts = *body._parts;
    btRigidBody& rigid = *parts.rigid;
    if (!body.IsKinematic() && rigid.isActive()) {
        const btVector3 speed = rigid.getLinearVelocity() * std::max(0.0f, 1 - body.Drag() * seconds) + ToBullet(parts.push);
        const btVector3 spin = rigid.getAngularVelocity() * std::max(0.0f, 1 - body.AngularDrag() * seconds) + ToBullet(parts.spin);
        rigid.setLinearVelocity(speed * rigid.getLinearFactor());
        rigid.setAngularVelocity(spin * rigid.getAngularFactor());
        rigid.applyCentralForce(ToBullet(parts.force));
        rigid.applyTorque(ToBullet(parts.torque));
    }
    parts.force = parts.blast = parts.torque = parts.push = parts.spin = {};
    parts.lastVelocity = FromBullet(rigid.getLinearVelocity());
    parts.lastSpin = FromBullet(rigid.getAngularVelocity());
}

void PhysicsWorld::Simulate() {
    const float seconds = Time::Delta();
    _teller.BeginStep();
    FollowLayers();
    Follow();
    for (btCollisionObject* object : _refresh) {
        object->setUserIndex3(-1);
        if (StandOf(*object) != Stand::Volume) WakeNeighbours(*object);
        _world->refreshBroadphaseProxy(object);
        if (StandOf(*object) == Stand::Body) UpdateBox(*static_cast<const Body*>(object->getUserPointer()));
    }
    _refresh.clear();
    for (const Body* body : _bodies) Push(*body, seconds);
    _world->stepSimulation(seconds, 0);
    for (Body* body : _bodies) {
        auto& parts = *body->_parts;
        if (body->IsKinematic() || !parts.rigid->isActive()) continue;
        const Pose mass = FromBullet(parts.rigid->getWorldTransform());
        parts.current = {mass * -(parts.scale * body->CenterOfMass()), mass.rotation};
        Show(*body, parts.current);
    }
    PlaceBodies(); // resets child bodies that were moved along with their parents
    _isStepping = false;
    _teller.NoteContacts(*_dispatcher);
    _teller.Tell();
}

/// Detaches colliders from bodies that a hook destroyed before their OnEnabled, while that memory is still valid.
void PhysicsWorld::EndFrame() {
    for (size_t i = 0, count = _early.size(); i < count; ++i)
        if (OwnerOf(*_early[i]) != _early[i]->_parts->body) ShapeChanged(*_early[i]);
    _early.clear();
}

void PhysicsWorld::BeforeFrame() {
    PlaceBodies();
    const float share = Frame::BetweenSteps();
    for (Body* body : _bodies) {
        auto& parts = *body->_parts;
        if (parts.last == parts.current && parts.shown == parts.current) continue;
        Show(*body, {Lerp(parts.last.position, parts.current.position, share), Slerp(parts.last.rotation, parts.current.rotation, share)});
    }
    PlaceBodies();
}
