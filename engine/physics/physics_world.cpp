#include "engine/physics/physics_world.h"

#include "engine/core/log.h"
#include "engine/physics/hull_on_ground.h"
#include "engine/physics/physics.h"
#include "engine/physics/seams.h"
#include "engine/physics/touch.h"
#include "engine/scene/frame.h"
#include "engine/scene/layers.h"

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

#include <algorithm>

extern btScalar gDbvtMargin;
extern btScalar gContactBreakingThreshold;

namespace {
constexpr Vec3 StandardGravity = {0, -9.81f, 0};

/// Decides by layer whether two objects may collide. Called once for each pair that comes close.
class LayerFilter : public btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
        const auto& first = *static_cast<const btCollisionObject*>(a->m_clientObject);
        const auto& second = *static_cast<const btCollisionObject*>(b->m_clientObject);
        if (StandOf(first) == Stand::Fixed && StandOf(second) == Stand::Fixed) return false;
        return PhysicsWorld::Get().Meet(PhysicsWorld::LayersOf(first), PhysicsWorld::LayersOf(second));
    }
};

class World : public btDiscreteDynamicsWorld {
public:
    using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
    void updateAabbs() override { PhysicsWorld::Get().UpdateBoxes(); }
};

/// Decides by layer whether two single colliders may collide, since those of one body may be on different layers.
bool ChildrenMeet(const btCollisionShape* a, const btCollisionShape* b) {
    const auto* first = static_cast<const Collider*>(a->getUserPointer());
    const auto* second = static_cast<const Collider*>(b->getUserPointer());
    return !first || !second || Physics::Collide(first->Object().Layer(), second->Object().Layer());
}
}

PhysicsWorld& PhysicsWorld::Get() {
    static PhysicsWorld& world = *new PhysicsWorld(); // never destroyed, since statics of other files may still use it
    return world;
}

PhysicsWorld::PhysicsWorld() {
    gDbvtMargin = 0.25f; // cars move 0.2 units per step
    gContactAddedCallback = SmoothSeam;
    gCompoundChildShapePairCallback = ChildrenMeet;
    gCompoundCompoundChildShapePairCallback = ChildrenMeet;
    gCalculateCombinedRestitutionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
        return std::max(a->getRestitution(), b->getRestitution());
    };
    Open();
    Frame::On(Frame::Stage::BeforeStep, [] { Get().BeforeStep(); });
    Frame::On(Frame::Stage::Simulate, [] { Get().Simulate(); });
    Frame::On(Frame::Stage::BeforeFrame, [] { Get().BeforeFrame(); });
    Frame::On(Frame::Stage::End, [] { Get().EndFrame(); });
    Frame::On(Frame::Stage::Reset, [] { Get().Restart(); });
}

void PhysicsWorld::Open() {
    static LayerFilter filter;
    matrix = LayerTable::CollisionMasks();
    gravity = StandardGravity;
    _configuration = std::make_unique<btDefaultCollisionConfiguration>();
    _dispatcher = std::make_unique<btCollisionDispatcher>(_configuration.get());
    _dispatcher->setNearCallback(Near);
    UseHullOnGround(*_dispatcher, *_configuration);
    _broadphase = std::make_unique<btDbvtBroadphase>();
    _broadphase->getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    _solver = std::make_unique<btSequentialImpulseConstraintSolver>();
    _world = std::make_unique<World>(_dispatcher.get(), _broadphase.get(), _solver.get(), _configuration.get());
}

void PhysicsWorld::Restart() {
    if (_world->getNumCollisionObjects() > 0) { // something outlived its scene
        Log::Error("Physics can't start anew while {} things take part", _world->getNumCollisionObjects());
        return;
    }
    _world.reset();
    _solver.reset();
    _broadphase.reset();
    _dispatcher.reset();
    Open();
    _teller = {};
}

// Bodies and colliders

Body* PhysicsWorld::OwnerOf(const Collider& collider) {
    for (const SceneObject* object = &collider.Object(); object; object = object->Parent())
        if (Body* body = object->Get<Body>(); body && body->IsEnabled()) return body;
    return nullptr;
}

Pose PhysicsWorld::PoseOf(const Collider& collider) {
    const Transform& transform = collider.GetTransform();
    return {transform.TransformPoint(collider.Center()), transform.Rotation()};
}

/// Chooses which component is notified when an object's transform is written: its body, or else its first collider, which notifies the
/// other colliders.
void PhysicsWorld::Watch(SceneObject& object) {
    Collider *first = nullptr, *last = nullptr;
    Body* body = nullptr;
    for (const auto& component : object.Components()) {
        if (!component->IsRunning()) continue;
        if (auto* collider = dynamic_cast<Collider*>(component.get())) {
            (last ? last->_parts->next : first) = collider;
            collider->_parts->next = nullptr;
            last = collider;
        } else if (!body) {
            body = dynamic_cast<Body*>(component.get());
        }
    }
    if (body) body->_parts->beside = first;
    if (body) object.GetTransform().SetWatcher(body);
    else object.GetTransform().SetWatcher(first);
}

void PhysicsWorld::Add(Body& body) {
    auto& parts = *body._parts;
    Watch(body.Object());
    parts.last = parts.current = parts.shown = body.GetTransform().GetPose();
    parts.written = parts.displaced = false;
    parts.shape = std::make_unique<btCompoundShape>(false);
    parts.rigid = std::make_unique<btRigidBody>(btRigidBody::btRigidBodyConstructionInfo(1, nullptr, parts.shape.get()));
    parts.rigid->setUserPointer(&body);
    parts.rigid->setUserIndex(int(Stand::Body));
    parts.low = parts.high = ToBullet(parts.current.position);
    parts.rigid->setLinearVelocity(ToBullet(parts.lastVelocity));
    parts.rigid->setAngularVelocity(ToBullet(parts.lastSpin));
    _bodies.push_back(&body);
    _world->addRigidBody(parts.rigid.get(), -1, -1);
    parts.dirty = true;
    Changed(body);
    // Colliders that were static, or belonged to a parent body, now belong to this one.
    body.Object().Walk([&](SceneObject& object) {
        for (const auto& component : object.Components())
            if (auto* collider = dynamic_cast<Collider*>(component.get()))
                if (collider->_parts->index >= 0 && collider->_parts->body != OwnerOf(*collider)) Reattach(*collider);
        return true;
    });
}

void PhysicsWorld::Remove(Body& body) {
    auto& parts = *body._parts;
    if (!parts.rigid) return;
    Watch(body.Object());
    WakeNeighbours(*parts.rigid);
    if (parts.rigid->getUserIndex3() > 0) std::erase(_refresh, parts.rigid.get());
    _world->removeRigidBody(parts.rigid.get());
    std::erase(_bodies, &body);
    if (parts.listed) std::erase(_changed, &body);
    parts.listed = false;
    for (Collider* collider : _teller.Colliders()) {
        if (!collider || collider->_parts->body != &body) continue;
        collider->_parts->body = nullptr;
        Reattach(*collider);
    }
    parts.children.clear();
    parts.volumes.clear();
    parts.rigid.reset();
    parts.shape.reset();
    parts.leftovers.clear();
}

void PhysicsWorld::Add(Collider& collider) {
    Watch(collider.Object());
    _teller.Enter(collider);
    Attach(collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    auto& parts = *collider._parts;
    Watch(collider.Object());
    Detach(collider);
    if (parts.moved) std::erase(_moved, &collider);
    parts.moved = false;
    std::erase(_early, &collider);
    _teller.Leave(collider);
}

void PhysicsWorld::Attach(Collider& collider) {
    auto& parts = *collider._parts;
    parts.family = Transform::FamilyRevision();
    parts.layer = collider.Object().Layer();
    parts.scale = collider.GetTransform().Scale();
    parts.body = OwnerOf(collider);
    if (parts.body && !parts.body->_parts->rigid) _early.push_back(&collider);
    collider.MakeShape(parts, parts.scale);
    if (!parts.shape) return;
    parts.shape->setUserPointer(&collider);
    const bool solid = !collider.IsTrigger();
    if (parts.body) {
        auto& owner = *parts.body->_parts;
        parts.inBody = parts.body->GetTransform().GetPose().Inverse() * PoseOf(collider);
        (solid ? owner.children : owner.volumes).push_back(&collider);
        SitOnBody(collider);
        return;
    }
    parts.object = std::make_unique<btCollisionObject>();
    btCollisionObject& object = *parts.object;
    object.setCollisionShape(parts.shape.get());
    object.setWorldTransform(ToBullet(PoseOf(collider)));
    object.setUserPointer(&collider);
    object.setUserIndex(int(solid ? Stand::Fixed : Stand::Volume));
    object.setFriction(collider.Friction());
    object.setRestitution(collider.Bounce());
    object.setActivationState(ISLAND_SLEEPING);
    if (solid) {
        object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
        parts.coveredKnown = false;
    } else {
        object.setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT | btCollisionObject::CF_NO_CONTACT_RESPONSE);
    }
    _world->addCollisionObject(&object, -1, -1);
    if (solid) WakeNeighbours(object);
}

void PhysicsWorld::Detach(Collider& collider) {
    auto& parts = *collider._parts;
    if (parts.object) {
        if (StandOf(*parts.object) == Stand::Fixed) WakeNeighbours(*parts.object);
        if (parts.object->getUserIndex3() > 0) std::erase(_refresh, parts.object.get());
        _world->removeCollisionObject(parts.object.get());
        parts.object.reset();
    } else if (parts.body && !std::erase(parts.body->_parts->volumes, &collider) && std::erase(parts.body->_parts->children, &collider)) {
        auto& owner = *parts.body->_parts;
        owner.leftovers.push_back(std::move(parts.shape));
        owner.dirty = true;
        Changed(*parts.body);
    }
    parts.body = nullptr;
    parts.shape.reset();
    parts.mesh.reset();
    parts.edges.reset();
}

/// Schedules the search for the collider's new body. It has to wait, since the whole object may be about to be destroyed.
void PhysicsWorld::Reattach(Collider& collider) {
    collider._parts->family = Collider::Parts::Unknown;
    Moved(collider);
}

void PhysicsWorld::ShapeChanged(Collider& collider) {
    if (collider._parts->index < 0) return;
    Detach(collider);
    Attach(collider);
}

void PhysicsWorld::Moved(Collider& collider) {
    for (Collider* each = &collider; each; each = each->_parts->next) {
        if (each->_parts->moved || each->_parts->index < 0) continue;
        each->_parts->moved = true;
        _moved.push_back(each);
    }
}

void PhysicsWorld::Changed(Body& body) {
    if (body._parts->listed || !body._parts->rigid) return;
    body._parts->listed = true;
    _changed.push_back(&body);
}

void PhysicsWorld::Rebuild(Body& body) {
    auto& parts = *body._parts;
    parts.dirty = false;
    btRigidBody& rigid = *parts.rigid;
    WakeNeighbours(rigid);
    _world->removeRigidBody(&rigid);
    auto shape = std::make_unique<btCompoundShape>(parts.children.size() > 4);
    const Vec3 center = parts.scale * body.CenterOfMass();
    float friction = 0, bounce = 0;
    parts.layers = parts.allLayers = 0;
    for (const auto* colliders : {&parts.children, &parts.volumes})
        for (Collider* collider : *colliders) {
            collider->_parts->inMass = ToBullet(Pose{collider->_parts->inBody.position - center, collider->_parts->inBody.rotation});
            parts.allLayers |= 1u << collider->_parts->layer;
        }
    for (const Collider* collider : parts.children) {
        shape->addChildShape(collider->_parts->inMass, collider->_parts->shape.get());
        parts.layers |= 1u << collider->_parts->layer;
        friction = std::max(friction, collider->Friction());
        bounce = std::max(bounce, collider->Bounce());
    }
    rigid.setCollisionShape(shape.get());
    parts.shape = std::move(shape);
    parts.leftovers.clear();
    rigid.setFriction(friction);
    rigid.setRestitution(bounce);
    const btVector3 velocity = rigid.getLinearVelocity(), spin = rigid.getAngularVelocity();
    rigid.setCenterOfMassTransform(ToBullet(Pose{parts.current * center, parts.current.rotation}));
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform()); // otherwise a kinematic body would seem to come flying from the origin
    rigid.setLinearVelocity(velocity);
    rigid.setAngularVelocity(spin);
    body.ApplySettings();
    _world->addRigidBody(&rigid, -1, -1);
    UpdateBox(body);
    rigid.activate(true);
}

/// Updates the body after a collider was added to it, or moved on it.
void PhysicsWorld::SitOnBody(Collider& collider) {
    auto& parts = *collider._parts;
    auto& owner = *parts.body->_parts;
    if (!owner.rigid) return; // the body's own OnEnabled hasn't run yet
    if (!collider.IsTrigger()) owner.dirty = true;
    if (owner.dirty) return Changed(*parts.body);
    const Vec3 center = owner.scale * parts.body->CenterOfMass();
    parts.inMass = ToBullet(Pose{parts.inBody.position - center, parts.inBody.rotation});
    if (!(owner.allLayers >> parts.layer & 1)) Refresh(*owner.rigid);
    owner.allLayers |= 1u << parts.layer;
    UpdateBox(*parts.body);
}

void PhysicsWorld::WakeNeighbours(btCollisionObject& object) {
    struct Waker : btBroadphaseAabbCallback {
        bool isFixed;
        bool process(const btBroadphaseProxy* proxy) override {
            auto& other = *static_cast<btCollisionObject*>(proxy->m_clientObject);
            if (StandOf(other) == Stand::Body) other.activate(true);
            else if (isFixed && StandOf(other) == Stand::Fixed) static_cast<Collider*>(other.getUserPointer())->Inner().coveredKnown = false;
            return true;
        }
    } waker;
    waker.isFixed = StandOf(object) == Stand::Fixed;
    const auto [low, high] = SolidBox(object);
    const btVector3 margin(0.1f, 0.1f, 0.1f);
    _broadphase->aabbTest(low - margin, high + margin, waker);
}

// Layers and pairs

bool PhysicsWorld::Meet(uint32_t layers, uint32_t others) const {
    for (; layers; layers &= layers - 1)
        if (matrix[size_t(__builtin_ctz(layers))] & others) return true;
    return false;
}

uint32_t PhysicsWorld::LayersOf(const btCollisionObject& object) {
    if (StandOf(object) == Stand::Body) return static_cast<const Body*>(object.getUserPointer())->_parts->allLayers;
    return 1u << static_cast<const Collider*>(object.getUserPointer())->_parts->layer;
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
    for (Body* body : _bodies) {
        body->ApplySettings();
        body->_parts->rigid->activate(true);
    }
}

void PhysicsWorld::Refresh(btCollisionObject& object) {
    if (object.getUserIndex3() > 0) return;
    object.setUserIndex3(1);
    _refresh.push_back(&object);
}

std::pair<btVector3, btVector3> PhysicsWorld::SolidBox(const btCollisionObject& object) {
    if (StandOf(object) != Stand::Body) return {object.getBroadphaseHandle()->m_aabbMin, object.getBroadphaseHandle()->m_aabbMax};
    const auto& parts = *static_cast<const Body*>(object.getUserPointer())->_parts;
    return {parts.low, parts.high};
}

void PhysicsWorld::UpdateBox(const Body& body) {
    auto& parts = *body._parts;
    btRigidBody& rigid = *parts.rigid;
    const btVector3 margin(gContactBreakingThreshold, gContactBreakingThreshold, gContactBreakingThreshold);
    btVector3 low, high;
    rigid.getCollisionShape()->getAabb(rigid.getWorldTransform(), parts.low, parts.high);
    if (!body.IsKinematic()) { // includes the position predicted for the end of the step
        rigid.getCollisionShape()->getAabb(rigid.getInterpolationWorldTransform(), low, high);
        parts.low.setMin(low);
        parts.high.setMax(high);
    }
    parts.low -= margin;
    parts.high += margin;
    btVector3 allLow = parts.low, allHigh = parts.high;
    for (const Collider* volume : parts.volumes) {
        volume->_parts->shape->getAabb(rigid.getWorldTransform() * volume->_parts->inMass, low, high);
        allLow.setMin(low);
        allHigh.setMax(high);
    }
    _broadphase->setAabb(rigid.getBroadphaseHandle(), allLow, allHigh, _dispatcher.get());
}

void PhysicsWorld::UpdateBoxes() {
    for (const Body* body : _bodies)
        if (body->_parts->rigid->isActive()) UpdateBox(*body);
}

void PhysicsWorld::Near(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
    PhysicsWorld& world = Get();
    const auto& first = *static_cast<const btCollisionObject*>(pair.m_pProxy0->m_clientObject);
    const auto& second = *static_cast<const btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    if (TestAabbAgainstAabb2(pair.m_pProxy0->m_aabbMin, pair.m_pProxy0->m_aabbMax, pair.m_pProxy1->m_aabbMin, pair.m_pProxy1->m_aabbMax)) {
        world.NoteInside(first, second);
        world.NoteInside(second, first);
    }
    if (StandOf(first) == Stand::Volume || StandOf(second) == Stand::Volume) return;
    if (first.isStaticOrKinematicObject() && second.isStaticOrKinematicObject()) return;
    const auto [low, high] = SolidBox(first);
    const auto [otherLow, otherHigh] = SolidBox(second);
    if (TestAabbAgainstAabb2(low, high, otherLow, otherHigh)) dispatcher.defaultNearCallback(pair, dispatcher, info);
    else world._broadphase->getOverlappingPairCache()->cleanOverlappingPair(pair, &dispatcher);
}

/// Records what is inside the trigger volumes of `holder`. Only tests for overlap, at a fraction of the cost of full contacts.
void PhysicsWorld::NoteInside(const btCollisionObject& holder, const btCollisionObject& other) {
    const uint32_t layers = LayersOf(other);
    const auto mayMeet = [&](const Collider& volume) { return (matrix[size_t(volume._parts->layer)] & layers) != 0; };
    const auto note = [&](const Collider& volume, const btTransform& place) {
        EachShape(other, matrix[size_t(volume._parts->layer)], [&](const Collider& collider, const btTransform& otherPlace) {
            if (Touch(volume, place, collider, otherPlace)) _teller.NoteInside(volume, collider);
        });
    };
    if (StandOf(holder) == Stand::Volume) note(*static_cast<const Collider*>(holder.getUserPointer()), holder.getWorldTransform());
    if (StandOf(holder) != Stand::Body) return;
    for (const Collider* volume : static_cast<const Body*>(holder.getUserPointer())->_parts->volumes)
        if (mayMeet(*volume)) note(*volume, holder.getWorldTransform() * volume->_parts->inMass);
}
