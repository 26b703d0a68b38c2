#include "engine/physics/physics_world.h"

#include "engine/physics/contact_teller.h"
#include "engine/physics/physics.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "engine/store/json.h"

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>

#include <algorithm>

extern btScalar gDbvtMargin;

namespace {
Stand StandOf(const btCollisionObject& object) { return Stand(object.getUserIndex()); }

class LayerFilter : public btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
        const auto& first = *static_cast<const btCollisionObject*>(a->m_clientObject);
        const auto& second = *static_cast<const btCollisionObject*>(b->m_clientObject);
        if (StandOf(first) == Stand::Fixed && StandOf(second) == Stand::Fixed) return false;
        if (first.getUserIndex2() == second.getUserIndex2()) return false; // of one body
        return PhysicsWorld::Get().Meet(PhysicsWorld::LayersOf(first), PhysicsWorld::LayersOf(second));
    }
};

/// The colliders of one body may lie on different layers.
bool ChildrenMeet(const btCollisionShape* a, const btCollisionShape* b) {
    const auto* first = static_cast<const Collider*>(a->getUserPointer());
    const auto* second = static_cast<const Collider*>(b->getUserPointer());
    return !first || !second || Physics::Collide(first->Object().Layer(), second->Object().Layer());
}

struct LayerRow {
    std::vector<int> layers, with;
    FIELDS(layers, with)
};
struct LayerFile {
    std::vector<LayerRow> meets;
    FIELDS(meets)
};

std::array<uint32_t, 32> ReadMatrix() {
    std::array<uint32_t, 32> matrix;
    LayerFile file;
    if (!Json::ReadAsset("config/layers.json", file)) {
        matrix.fill(~0u);
        return matrix;
    }
    matrix.fill(0);
    for (const auto& row : file.meets)
        for (const int layer : row.layers)
            for (const int other : row.with) {
                matrix.at(size_t(layer)) |= 1u << other;
                matrix.at(size_t(other)) |= 1u << layer;
            }
    return matrix;
}

uint64_t PairOf(int a, int b) { return uint64_t(std::min(a, b)) << 32 | uint32_t(std::max(a, b)); }

bool IsSmall(Vec3 a, Vec3 b) { return (a - b).SqrLength() < 1e-10f; }
bool SamePlace(const Pose& a, const Pose& b) {
    return IsSmall(a.position, b.position) && std::abs(a.rotation.x * b.rotation.x + a.rotation.y * b.rotation.y + a.rotation.z * b.rotation.z +
                                                       a.rotation.w * b.rotation.w) > 0.9999999f;
}
}

PhysicsWorld& PhysicsWorld::Get() {
    static PhysicsWorld& world = *new PhysicsWorld(); // outlives the objects of every other file
    return world;
}

PhysicsWorld::PhysicsWorld() : matrix(ReadMatrix()) {
    gDbvtMargin = 0.25f;
    gContactAddedCallback = OnContactAdded;
    gCompoundChildShapePairCallback = ChildrenMeet;
    gCompoundCompoundChildShapePairCallback = ChildrenMeet;
    gCalculateCombinedRestitutionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
        return std::max(a->getRestitution(), b->getRestitution());
    };
    _configuration = std::make_unique<btDefaultCollisionConfiguration>();
    _dispatcher = std::make_unique<btCollisionDispatcher>(_configuration.get());
    _dispatcher->setNearCallback(Near);
    _broadphase = std::make_unique<btDbvtBroadphase>();
    static LayerFilter filter;
    _broadphase->getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    _solver = std::make_unique<btSequentialImpulseConstraintSolver>();
    _world = std::make_unique<btDiscreteDynamicsWorld>(_dispatcher.get(), _broadphase.get(), _solver.get(), _configuration.get());
    _world->setGravity(ToBullet(gravity));
    _world->setForceUpdateAllAabbs(false);
    Frame::On(Frame::Stage::BeforeStep, [] { Get().BeforeStep(); });
    Frame::On(Frame::Stage::Simulate, [] { Get().Simulate(); });
    Frame::On(Frame::Stage::BeforeFrame, [] { Get().BeforeFrame(); });
}

Pose Collider::Parts::ShapePose() const {
    const Transform& transform = owner.GetTransform();
    return {transform.Position() + transform.Rotation() * (transform.Scale() * owner._center), transform.Rotation()};
}

// Who takes part

void PhysicsWorld::Add(Body& body) {
    auto& parts = *body._parts;
    parts.last = parts.current = parts.shown = body.GetTransform().GetPose();
    parts.written = parts.displaced = false;
    parts.lastVelocity = parts.lastSpin = {};
    btRigidBody::btRigidBodyConstructionInfo info(1, nullptr, nullptr);
    parts.shape = std::make_unique<btCompoundShape>();
    info.m_collisionShape = parts.shape.get();
    parts.rigid = std::make_unique<btRigidBody>(info);
    parts.rigid->setUserPointer(&body);
    parts.rigid->setUserIndex(int(Stand::Body));
    parts.rigid->setUserIndex2(body.Object().Id());
    parts.rigid->setFriction(1);
    parts.dirty = true;
    _bodies.push_back(&body);
    _world->addRigidBody(parts.rigid.get(), -1, -1);
    // What stood on its own so far belongs to it now.
    body.Object().Walk([&](SceneObject& object) {
        if (&object != &body.Object() && object.Get<Body>() && object.Get<Body>()->IsRunning()) return true;
        for (Collider* collider : object.GetAll<Collider>())
            if (collider->IsRunning() && collider->_parts && collider->_parts->shape) Moved(*collider), collider->_parts->family = ~0u;
        return true;
    });
    Rebuild(body);
}

void PhysicsWorld::Remove(Body& body) {
    auto& parts = *body._parts;
    if (!parts.rigid) return;
    WakeNeighbours(*parts.rigid);
    std::erase(_refresh, parts.rigid.get());
    _world->removeRigidBody(parts.rigid.get());
    std::erase(_bodies, &body);
    for (Collider* collider : _table)
        if (collider && collider->_parts->body == &body) {
            collider->_parts->body = nullptr;
            collider->_parts->family = ~0u;
            Moved(*collider);
        }
    parts.children.clear();
    parts.rigid.reset();
    parts.shape.reset();
}

void PhysicsWorld::Add(Collider& collider) {
    if (!collider._parts) collider._parts = std::make_unique<Collider::Parts>(collider);
    auto& parts = *collider._parts;
    if (_free.empty()) {
        parts.index = int(_table.size());
        _table.push_back(&collider);
    } else {
        parts.index = _free.back();
        _free.pop_back();
        _table[size_t(parts.index)] = &collider;
    }
    Attach(collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    auto& parts = *collider._parts;
    Detach(collider);
    if (parts.moved) std::erase(_moved, &collider);
    parts.moved = false;
    ForgetPairs(parts.index);
    _table[size_t(parts.index)] = nullptr;
    _free.push_back(parts.index);
}

void PhysicsWorld::Attach(Collider& collider) {
    auto& parts = *collider._parts;
    Transform& transform = collider.GetTransform();
    parts.family = Transform::FamilyRevision();
    parts.layer = collider.Object().Layer();
    parts.scale = transform.Scale();
    collider.MakeShape(parts, parts.scale);
    if (!parts.shape) return;
    parts.shape->setUserPointer(&collider);
    parts.body = nullptr;
    for (SceneObject* object = &collider.Object(); object; object = object->Parent())
        if (Body* body = object->Get<Body>(); body && body->_parts->rigid) {
            parts.body = body;
            break;
        }
    const bool solid = !collider._isTrigger;
    if (parts.body) {
        parts.inBody = parts.body->GetTransform().GetPose().Inverse() * parts.ShapePose();
        if (solid) {
            parts.body->_parts->dirty = true;
            return;
        }
    }
    parts.object = std::make_unique<btCollisionObject>();
    btCollisionObject& object = *parts.object;
    object.setCollisionShape(parts.shape.get());
    object.setWorldTransform(ToBullet(parts.ShapePose()));
    object.setUserPointer(&collider);
    object.setUserIndex(int(solid ? Stand::Fixed : Stand::Volume));
    object.setUserIndex2(parts.body ? parts.body->Object().Id() : -1 - parts.index);
    object.setFriction(collider._friction);
    object.setRestitution(collider._bounce);
    if (solid) {
        object.setActivationState(ISLAND_SLEEPING);
        object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
        _fixedChanged = true;
    } else {
        object.setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT | btCollisionObject::CF_NO_CONTACT_RESPONSE);
    }
    _world->addCollisionObject(&object, -1, -1);
}

void PhysicsWorld::Detach(Collider& collider) {
    auto& parts = *collider._parts;
    if (parts.object) {
        WakeNeighbours(*parts.object);
        if (StandOf(*parts.object) == Stand::Fixed) _fixedChanged = true;
        std::erase(_refresh, parts.object.get());
        _world->removeCollisionObject(parts.object.get());
        parts.object.reset();
    } else if (parts.body) {
        // The body's shape refers to this one until it is made anew, which must be now.
        auto& owner = *parts.body->_parts;
        if (std::erase(owner.children, &collider)) {
            WakeNeighbours(*owner.rigid);
            parts.body = nullptr;
            owner.dirty = true;
            Rebuild(owner.owner);
        }
    }
    parts.body = nullptr;
    parts.shape.reset();
    parts.mesh.reset();
    parts.edges.reset();
}

void PhysicsWorld::ShapeChanged(Collider& collider) {
    if (!collider._parts || !collider.IsRunning()) return;
    Detach(collider);
    Attach(collider);
}

void PhysicsWorld::Rebuild(Body& body) {
    auto& parts = *body._parts;
    if (!parts.dirty || !parts.rigid) return;
    parts.dirty = false;
    _world->removeRigidBody(parts.rigid.get());
    auto shape = std::make_unique<btCompoundShape>();
    parts.children.clear();
    parts.layers = 0;
    const Vec3 center = body.GetTransform().Scale() * body._centerOfMass;
    float friction = 0, bounce = 0;
    for (Collider* collider : _table) {
        if (!collider || collider->_parts->body != &body || collider->_isTrigger || !collider->_parts->shape) continue;
        Pose place = collider->_parts->inBody;
        place.position -= center;
        shape->addChildShape(ToBullet(place), collider->_parts->shape.get());
        parts.children.push_back(collider);
        parts.layers |= 1u << collider->Object().Layer();
        friction = std::max(friction, collider->_friction);
        bounce = std::max(bounce, collider->_bounce);
    }
    btRigidBody& rigid = *parts.rigid;
    const btVector3 velocity = rigid.getLinearVelocity(), spin = rigid.getAngularVelocity();
    rigid.setCollisionShape(shape.get());
    parts.shape = std::move(shape);
    rigid.setFriction(friction);
    rigid.setRestitution(bounce);
    body.ApplySettings();
    rigid.setCenterOfMassTransform(ToBullet(Pose{parts.current * center, parts.current.rotation}));
    rigid.setLinearVelocity(velocity);
    rigid.setAngularVelocity(spin);
    _world->addRigidBody(&rigid, -1, -1);
    rigid.activate(true);
    rigid.setGravity(body._useGravity && !body._isKinematic ? ToBullet(gravity) : btVector3(0, 0, 0));
}

void PhysicsWorld::Refresh(btCollisionObject& object) {
    if (std::find(_refresh.begin(), _refresh.end(), &object) == _refresh.end()) _refresh.push_back(&object);
}

void PhysicsWorld::WakeNeighbours(btCollisionObject& object) {
    if (!object.getBroadphaseHandle()) return;
    struct Waker : btBroadphaseAabbCallback {
        bool process(const btBroadphaseProxy* proxy) override {
            auto& other = *static_cast<btCollisionObject*>(proxy->m_clientObject);
            if (StandOf(other) == Stand::Body) other.activate(true);
            return true;
        }
    } waker;
    const btVector3 margin(0.1f, 0.1f, 0.1f);
    _broadphase->aabbTest(object.getBroadphaseHandle()->m_aabbMin - margin, object.getBroadphaseHandle()->m_aabbMax + margin, waker);
}

// Layers

bool PhysicsWorld::Meet(uint32_t layers, uint32_t others) const {
    for (; layers; layers &= layers - 1)
        if (matrix[size_t(__builtin_ctz(layers))] & others) return true;
    return false;
}

uint32_t PhysicsWorld::LayersOf(const btCollisionObject& object) {
    if (StandOf(object) == Stand::Body) return static_cast<const Body*>(object.getUserPointer())->_parts->layers;
    return 1u << static_cast<const Collider*>(object.getUserPointer())->Object().Layer();
}

void PhysicsWorld::SetCollide(int layer, int other, bool collide) {
    uint32_t &a = matrix.at(size_t(layer)), &b = matrix.at(size_t(other));
    a = collide ? a | 1u << other : a & ~(1u << other);
    b = collide ? b | 1u << layer : b & ~(1u << layer);
    auto& objects = _world->getCollisionObjectArray();
    for (int i = 0; i < objects.size(); ++i) Refresh(*objects[i]);
}

void PhysicsWorld::SetGravity(Vec3 value) {
    if (!value.IsFinite()) return;
    gravity = value;
    _world->setGravity(ToBullet(value));
    for (Body* body : _bodies) {
        body->_parts->rigid->setGravity(body->_useGravity && !body->_isKinematic ? ToBullet(value) : btVector3(0, 0, 0));
        body->_parts->rigid->activate(true);
    }
}

Collider& PhysicsWorld::ColliderOf(const btCollisionObject& object, int child) {
    if (StandOf(object) != Stand::Body) return *static_cast<Collider*>(object.getUserPointer());
    const auto& children = static_cast<const Body*>(object.getUserPointer())->_parts->children;
    return *children.at(child >= 0 && child < int(children.size()) ? size_t(child) : 0);
}

// The frame

void PhysicsWorld::FollowBody(Body& body) {
    auto& parts = *body._parts;
    if (parts.written) {
        const Pose pose = body.GetTransform().GetPose();
        parts.written = parts.displaced = false;
        parts.current = pose;
        const btTransform place = ToBullet(Pose{pose * (body.GetTransform().Scale() * body._centerOfMass), pose.rotation});
        if (body._isKinematic) {
            parts.rigid->setWorldTransform(place);
        } else {
            parts.last = pose;
            parts.rigid->setCenterOfMassTransform(place);
            parts.rigid->activate(true);
            WakeNeighbours(*parts.rigid);
        }
        _world->updateSingleAabb(parts.rigid.get());
    } else if (parts.displaced) { // what a body above did to it is undone: it moves on its own
        parts.displaced = false;
        if (body._isKinematic) {
            parts.written = true;
            FollowBody(body);
        } else {
            body.GetTransform().SetPoseAsWatcher(parts.current);
        }
    }
    if (parts.dirty) Rebuild(body);
}

void PhysicsWorld::Follow() {
    for (size_t i = 0; i < _bodies.size(); ++i) {
        const auto& parts = *_bodies[i]->_parts;
        if (parts.written || parts.displaced || parts.dirty) FollowBody(*_bodies[i]);
    }
    for (size_t i = 0; i < _moved.size(); ++i) {
        Collider& collider = *_moved[i];
        auto& parts = *collider._parts;
        parts.moved = false;
        if (parts.family != Transform::FamilyRevision()) {
            const Body* owner = nullptr;
            for (SceneObject* object = &collider.Object(); object && !owner; object = object->Parent())
                if (Body* body = object->Get<Body>(); body && body->_parts->rigid) owner = body;
            parts.family = Transform::FamilyRevision();
            if (owner != parts.body || !parts.shape) {
                Detach(collider);
                Attach(collider);
                if (parts.body) Rebuild(*parts.body);
                continue;
            }
        }
        if (!IsSmall(parts.scale, collider.GetTransform().Scale())) {
            Detach(collider);
            Attach(collider);
            if (parts.body) Rebuild(*parts.body);
            continue;
        }
        if (parts.object) {
            const Pose pose = parts.ShapePose();
            if (StandOf(*parts.object) == Stand::Fixed) {
                if (SamePlace(FromBullet(parts.object->getWorldTransform()), pose)) continue;
                WakeNeighbours(*parts.object);
                _fixedChanged = true;
                parts.object->setWorldTransform(ToBullet(pose));
                _world->updateSingleAabb(parts.object.get());
                WakeNeighbours(*parts.object);
                Refresh(*parts.object);
            } else {
                parts.object->setWorldTransform(ToBullet(pose));
                _world->updateSingleAabb(parts.object.get());
            }
        } else if (parts.body) {
            const Pose inBody = parts.body->GetTransform().GetPose().Inverse() * parts.ShapePose();
            if (SamePlace(inBody, parts.inBody)) continue;
            parts.inBody = inBody;
            parts.body->_parts->dirty = true;
            Rebuild(*parts.body);
        }
    }
    _moved.clear();
}

void PhysicsWorld::BeforeStep() {
    // The frame saw bodies between two steps; steps see where they are.
    for (Body* body : _bodies) {
        auto& parts = *body->_parts;
        if (!parts.written && !body->_isKinematic && !SamePlace(parts.shown, parts.current)) {
            body->GetTransform().SetPoseAsWatcher(parts.current);
            parts.shown = parts.current;
        }
    }
    Follow();
}

void PhysicsWorld::Simulate() {
    const float dt = Time::Delta();
    if (dt <= 0) return;
    for (Collider* collider : _table) {
        if (!collider || collider->_parts->layer == collider->Object().Layer()) continue;
        auto& parts = *collider->_parts;
        parts.layer = collider->Object().Layer();
        if (parts.object) Refresh(*parts.object);
        else if (parts.body) parts.body->_parts->dirty = true;
    }
    Follow();
    for (btCollisionObject* object : _refresh) {
        WakeNeighbours(*object);
        if (object->getBroadphaseHandle()) _world->refreshBroadphaseProxy(object);
    }
    _refresh.clear();
    if (_fixedChanged) MarkCovered();

    for (Body* body : _bodies) {
        auto& parts = *body->_parts;
        btRigidBody& rigid = *parts.rigid;
        if (!body->_isKinematic && rigid.isActive()) {
            const btVector3 free = rigid.getLinearFactor(), turn = rigid.getAngularFactor();
            rigid.setLinearVelocity((rigid.getLinearVelocity() * std::max(0.0f, 1 - body->_drag * dt) + ToBullet(parts.push)) * free);
            rigid.setAngularVelocity((rigid.getAngularVelocity() * std::max(0.0f, 1 - body->_angularDrag * dt) + ToBullet(parts.spin)) * turn);
            if (parts.force != Vec3{}) rigid.applyCentralForce(ToBullet(parts.force));
            if (parts.torque != Vec3{}) rigid.applyTorque(ToBullet(parts.torque));
        }
        parts.force = parts.torque = parts.push = parts.spin = {};
        parts.lastVelocity = FromBullet(rigid.getLinearVelocity());
        parts.lastSpin = FromBullet(rigid.getAngularVelocity());
    }

    _inside.clear();
    _world->stepSimulation(dt, 0);

    for (Body* body : _bodies) {
        auto& parts = *body->_parts;
        parts.last = parts.current;
        if (body->_isKinematic || !parts.rigid->isActive()) continue;
        const Pose mass = FromBullet(parts.rigid->getWorldTransform());
        parts.current = {mass * -(body->GetTransform().Scale() * body->_centerOfMass), mass.rotation};
        parts.shown = parts.current;
        parts.written = false;
        body->GetTransform().SetPoseAsWatcher(parts.current);
    }
    // Bodies below bodies were taken along; put them back before anybody looks.
    for (Body* body : _bodies)
        if (body->_parts->displaced) FollowBody(*body);
    TellVolumes();
    TellContacts();
}

void PhysicsWorld::BeforeFrame() {
    const float share = Frame::BetweenSteps();
    for (Body* body : _bodies) {
        auto& parts = *body->_parts;
        if (parts.written || body->_isKinematic || parts.last == parts.current) continue;
        parts.shown = {Lerp(parts.last.position, parts.current.position, share), Slerp(parts.last.rotation, parts.current.rotation, share)};
        body->GetTransform().SetPoseAsWatcher(parts.shown);
    }
    for (Body* body : _bodies)
        if (body->_parts->displaced && !body->_isKinematic) {
            body->_parts->displaced = false;
            body->GetTransform().SetPoseAsWatcher(body->_parts->shown);
        }
}

// Ground and walls made of several boxes

void PhysicsWorld::MarkCovered() {
    _fixedChanged = false;
    struct Finder : btBroadphaseAabbCallback {
        btVector3 point;
        const btCollisionObject* own;
        bool found = false;
        bool process(const btBroadphaseProxy* proxy) override {
            const auto& other = *static_cast<const btCollisionObject*>(proxy->m_clientObject);
            if (&other == own || StandOf(other) != Stand::Fixed) return true;
            const Vec3 half = static_cast<const Collider*>(other.getUserPointer())->_parts->half;
            const btVector3 local = other.getWorldTransform().invXform(point);
            found = found || (half != Vec3{} && std::abs(local.x()) <= half.x && std::abs(local.y()) <= half.y && std::abs(local.z()) <= half.z);
            return !found;
        }
    };
    for (Collider* collider : _table) {
        if (!collider || !collider->_parts->object || StandOf(*collider->_parts->object) != Stand::Fixed) continue;
        auto& parts = *collider->_parts;
        parts.covered = 0;
        if (parts.half == Vec3{}) continue;
        const Vec3 faces[] = {{parts.half.x, 0, 0}, {-parts.half.x, 0, 0}, {0, 0, parts.half.z}, {0, 0, -parts.half.z}};
        for (int face = 0; face < 4; ++face) {
            Finder finder;
            finder.own = parts.object.get();
            finder.point = parts.object->getWorldTransform() * ToBullet(faces[face] + faces[face].Normalized() * 0.03f);
            _broadphase->aabbTest(finder.point, finder.point, finder);
            if (finder.found) parts.covered |= uint8_t(1 << face);
        }
    }
}

/// Seams between boxes would trip cars: a contact near the upper rim pushes up, and one on a hidden face pushes out of the
/// free face beside it. Meshes get the same care from the library.
bool PhysicsWorld::OnContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA,
                                  const btCollisionObjectWrapper* b, int partB, int indexB) {
    const bool fixedIsA = StandOf(*a->getCollisionObject()) == Stand::Fixed;
    const auto* fixed = fixedIsA ? a : b;
    if (StandOf(*fixed->getCollisionObject()) != Stand::Fixed) return false;
    const auto& parts = *static_cast<const Collider*>(fixed->getCollisionObject()->getUserPointer())->_parts;
    if (parts.mesh) {
        if (fixedIsA) btAdjustInternalEdgeContacts(point, a, b, partA, indexA);
        else btAdjustInternalEdgeContacts(point, b, a, partB, indexB);
        return true;
    }
    if (parts.half == Vec3{}) return false;
    const btTransform& place = fixed->getWorldTransform();
    const btVector3 onFixed = fixedIsA ? point.getPositionWorldOnA() : point.getPositionWorldOnB();
    const btVector3 onOther = fixedIsA ? point.getPositionWorldOnB() : point.getPositionWorldOnA();
    const btVector3 out = (fixedIsA ? -1.0f : 1.0f) * (point.m_normalWorldOnB * place.getBasis()); // local, away from the box
    const btVector3 local = place.invXform(onFixed), other = place.invXform(onOther);
    const Vec3 half = parts.half;

    btVector3 normal, surface = other;
    if (local.y() > half.y - 0.1f && out.y() > -0.1f) {
        normal = {0, 1, 0};
        surface.setY(half.y);
    } else {
        if (std::abs(out.y()) > 0.5f) return false;
        // A push, or a part of it, out of a face that a neighbour hides leads along the wall: it belongs to the free face.
        const auto isHidden = [&](float way, int face) { return std::abs(way) > 0.02f && (parts.covered >> (way > 0 ? face : face + 1) & 1); };
        const bool hiddenX = isHidden(out.x(), 0), hiddenZ = isHidden(out.z(), 2);
        if (hiddenX == hiddenZ) return false;
        const float across = hiddenX ? local.z() : local.x(), reach = hiddenX ? half.z : half.x, rest = hiddenX ? out.z() : out.x();
        if (std::abs(rest) < 0.5f && reach - std::abs(across) > 0.15f) return false;
        const float side = std::abs(rest) < 0.5f ? (across > 0 ? 1.0f : -1.0f) : (rest > 0 ? 1.0f : -1.0f);
        normal = hiddenX ? btVector3(0, 0, side) : btVector3(side, 0, 0);
        if (hiddenX) surface.setZ(side * reach);
        else surface.setX(side * reach);
    }
    point.m_distance1 = (other - surface).dot(normal);
    const btVector3 world = place * surface, normalWorld = place.getBasis() * normal;
    const btTransform inverse = fixed->getCollisionObject()->getWorldTransform().inverse();
    if (fixedIsA) {
        point.m_normalWorldOnB = -normalWorld;
        point.m_positionWorldOnA = world;
        point.m_localPointA = inverse * world;
    } else {
        point.m_normalWorldOnB = normalWorld;
        point.m_positionWorldOnB = world;
        point.m_localPointB = inverse * world;
    }
    return true;
}

// Volumes

void PhysicsWorld::Near(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
    const btBroadphaseProxy &a = *pair.m_pProxy0, &b = *pair.m_pProxy1;
    if (!TestAabbAgainstAabb2(a.m_aabbMin, a.m_aabbMax, b.m_aabbMin, b.m_aabbMax)) {
        Get()._broadphase->getOverlappingPairCache()->cleanOverlappingPair(pair, &dispatcher);
        return;
    }
    const auto& first = *static_cast<const btCollisionObject*>(a.m_clientObject);
    const auto& second = *static_cast<const btCollisionObject*>(b.m_clientObject);
    if (StandOf(first) == Stand::Volume) Get().NoteTouch(first, second);
    else if (StandOf(second) == Stand::Volume) Get().NoteTouch(second, first);
    else dispatcher.defaultNearCallback(pair, dispatcher, info);
}

void PhysicsWorld::NoteTouch(const btCollisionObject& volume, const btCollisionObject& other) {
    const auto& own = *static_cast<const Collider*>(volume.getUserPointer())->_parts;
    if (!own.shape->isConvex()) return;
    const auto& shape = static_cast<const btConvexShape&>(*own.shape);
    if (StandOf(other) != Stand::Body) {
        const auto& its = *static_cast<const Collider*>(other.getUserPointer())->_parts;
        if (Touch(shape, volume.getWorldTransform(), *its.shape, other.getWorldTransform())) _inside.push_back(PairOf(own.index, its.index));
        return;
    }
    const auto& body = *static_cast<const Body*>(other.getUserPointer())->_parts;
    for (size_t i = 0; i < body.children.size(); ++i) {
        const auto& its = *body.children[i]->_parts;
        if (!(matrix[size_t(own.layer)] >> its.layer & 1)) continue;
        if (Touch(shape, volume.getWorldTransform(), *its.shape, other.getWorldTransform() * body.shape->getChildTransform(int(i))))
            _inside.push_back(PairOf(own.index, its.index));
    }
}

void PhysicsWorld::ForgetPairs(int index) {
    const auto has = [index](Pair pair) { return int(pair >> 32) == index || int(uint32_t(pair)) == index; };
    std::erase_if(_insideBefore, has);
    std::erase_if(_touchingBefore, has);
    // Lists that are being told must keep their places.
    for (Pair& pair : _telling)
        if (has(pair)) pair = ~Pair{};
    for (Touching& touching : _touching)
        if (has(touching.pair)) touching.pair = ~Pair{};
}

void PhysicsWorld::TellVolumes() {
    std::ranges::sort(_inside);
    _inside.erase(std::unique(_inside.begin(), _inside.end()), _inside.end());
    // Work on copies: a callback may switch, destroy and add whatever it likes.
    std::vector<Pair>& now = _telling;
    now = _inside;
    const auto tell = [&](Pair pair, auto&& call) {
        Collider* sides[] = {_table[size_t(pair >> 32)], _table[size_t(uint32_t(pair))]};
        for (int side = 0; side < 2; ++side) {
            Collider *volume = _table[size_t(side ? uint32_t(pair) : pair >> 32)], *other = _table[size_t(side ? pair >> 32 : uint32_t(pair))];
            if (!volume || !other || volume != sides[side] || other != sides[1 - side]) return; // one of them went meanwhile
            if (volume->_isTrigger) call(*volume, *other);
        }
    };
    size_t before = 0;
    static std::vector<Pair> left;
    left.clear();
    for (const Pair pair : now) {
        while (before < _insideBefore.size() && _insideBefore[before] < pair) left.push_back(_insideBefore[before++]);
        if (before < _insideBefore.size() && _insideBefore[before] == pair) ++before;
    }
    left.insert(left.end(), _insideBefore.begin() + std::ptrdiff_t(before), _insideBefore.end());

    static std::vector<Pair> old;
    old = _insideBefore;
    _insideBefore = _inside;
    for (const Pair pair : left) {
        if (!_table[size_t(pair >> 32)] || !_table[size_t(uint32_t(pair))]) continue;
        tell(pair, [](Collider& volume, Collider& other) { ContactTeller::TriggerExit(volume, other); });
    }
    for (size_t i = 0; i < now.size(); ++i) {
        const Pair pair = now[i];
        if (pair == ~Pair{}) continue;
        const bool isNew = !std::ranges::binary_search(old, pair);
        tell(pair, [isNew](Collider& volume, Collider& other) {
            if (isNew) ContactTeller::TriggerEnter(volume, other);
            else ContactTeller::TriggerStay(volume, other);
        });
    }
    _telling.clear();
}

// Solid contacts

void PhysicsWorld::TellContacts() {
    _touching.clear();
    _points.clear();
    for (int i = 0; i < _dispatcher->getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *_dispatcher->getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0) continue;
        const btCollisionObject &a = *manifold.getBody0(), &b = *manifold.getBody1();
        Collider& first = ColliderOf(a, manifold.getContactPoint(0).m_index0);
        Collider& second = ColliderOf(b, manifold.getContactPoint(0).m_index1);
        const bool swapped = first._parts->index > second._parts->index;
        Touching touching{PairOf(first._parts->index, second._parts->index), int(_points.size()), manifold.getNumContacts(), {}, 0, {}};
        for (int p = 0; p < manifold.getNumContacts(); ++p) {
            const btManifoldPoint& point = manifold.getContactPoint(p);
            _points.push_back(FromBullet(point.getPositionWorldOnB()));
            touching.normal += FromBullet(point.m_normalWorldOnB); // from the second to the first
            touching.impulse += point.getAppliedImpulse();
        }
        touching.normal = touching.normal.Normalized() * (swapped ? -1.0f : 1.0f);
        const auto speed = [&](const btCollisionObject& object) {
            if (StandOf(object) != Stand::Body) return Vec3{};
            const auto& body = *static_cast<const Body*>(object.getUserPointer())->_parts;
            return body.lastVelocity + Cross(body.lastSpin, _points[size_t(touching.first)] - FromBullet(object.getWorldTransform().getOrigin()));
        };
        touching.velocity = (speed(b) - speed(a)) * (swapped ? -1.0f : 1.0f);
        _touching.push_back(touching);
    }
    std::ranges::stable_sort(_touching, {}, &Touching::pair);
    static std::vector<Pair> old;
    old = _touchingBefore;
    _touchingBefore.clear();
    for (const Touching& touching : _touching)
        if (_touchingBefore.empty() || _touchingBefore.back() != touching.pair) _touchingBefore.push_back(touching.pair);

    static std::vector<Pair> left;
    left.clear();
    std::ranges::set_difference(old, _touchingBefore, std::back_inserter(left));
    const auto tell = [&](Pair pair, auto&& call) {
        for (int side = 0; side < 2; ++side) {
            Collider *own = _table[size_t(side ? uint32_t(pair) : pair >> 32)], *other = _table[size_t(side ? pair >> 32 : uint32_t(pair))];
            if (!own || !other) return;
            call(*own, *other, side);
        }
    };
    for (const Pair pair : left)
        tell(pair, [](Collider& own, Collider& other, int) {
            ContactTeller::ContactExit({own, other, other.Root(), {}, {}, {}});
        });
    Pair last = ~Pair{};
    for (size_t i = 0; i < _touching.size(); ++i) {
        const Touching touching = _touching[i];
        if (touching.pair == ~Pair{} || touching.pair == last) continue; // one call a pair, with the points of its first patch
        last = touching.pair;
        const bool isNew = !std::ranges::binary_search(old, touching.pair);
        tell(touching.pair, [&](Collider& own, Collider& other, int side) {
            const float sign = side ? -1.0f : 1.0f;
            const Contact contact{own, other, other.Root(), touching.normal * sign,
                                  std::span(_points).subspan(size_t(touching.first), size_t(touching.count)), touching.velocity * sign, touching.impulse};
            if (isNew) ContactTeller::ContactEnter(contact);
            else ContactTeller::ContactStay(contact);
        });
    }
}
