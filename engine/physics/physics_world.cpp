#include "engine/physics/physics_world.h"

#include "engine/core/log.h"
#include "engine/physics/bumpers.h"
#include "engine/physics/hull_on_ground.h"
#include "engine/physics/internal_edges.h"
#include "engine/physics/overlap.h"
#include "engine/physics/physics.h"
#include "engine/scene/frame.h"
#include "engine/scene/layers.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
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
        if (KindOf(first) == ObjectKind::Fixed && KindOf(second) == ObjectKind::Fixed) return false;
        return PhysicsWorld::Get().MayCollide(PhysicsWorld::LayersOf(first), PhysicsWorld::LayersOf(second));
    }
};

class BulletWorld : public btDiscreteDynamicsWorld {
public:
    using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
    void updateAabbs() override { PhysicsWorld::Get().UpdateBoxes(); }
};

/// Decides by layer whether two single colliders may collide, since those of one body may be on different layers.
bool ChildrenMeet(const btCollisionShape* a, const btCollisionShape* b) {
    const auto* first = static_cast<const Collider*>(a->getUserPointer());
    const auto* second = static_cast<const Collider*>(b->getUserPointer());
    return !first || !second || Physics::LayersCollide(first->Object().Layer(), second->Object().Layer());
}

bool CorrectContact(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA, const btCollisionObjectWrapper* b, int partB,
                    int indexB) {
    return MeetBumpers(point, *a->getCollisionObject(), *b->getCollisionObject()) || FixInternalEdge(point, a, partA, indexA, b, partB, indexB);
}
}

PhysicsWorld& PhysicsWorld::Get() {
    static PhysicsWorld& world = *new PhysicsWorld(); // never destroyed, since statics of other files may still use it
    return world;
}

PhysicsWorld::PhysicsWorld() {
    gDbvtMargin = 0.25f; // an object that moves farther than this costs an update of Bullet's tree of boxes; cars move 0.2 units per step
    gContactAddedCallback = CorrectContact;
    gCompoundChildShapePairCallback = ChildrenMeet;
    gCompoundCompoundChildShapePairCallback = ChildrenMeet;
    gCalculateCombinedRestitutionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
        return std::max(a->getRestitution(), b->getRestitution());
    };
    CreateWorld();
    Frame::AddCallback(Frame::Stage::BeforeStep, [] { Get().BeforeStep(); });
    Frame::AddCallback(Frame::Stage::Simulate, [] { Get().Simulate(); });
    Frame::AddCallback(Frame::Stage::BeforeFrame, [] { Get().BeforeFrame(); });
    Frame::AddCallback(Frame::Stage::End, [] { Get().EndFrame(); });
    Frame::AddCallback(Frame::Stage::Reset, [] { Get().Restart(); });
}

void PhysicsWorld::CreateWorld() {
    static LayerFilter filter;
    matrix = LayerTable::CollisionMasks();
    gravity = StandardGravity;
    _configuration = std::make_unique<btDefaultCollisionConfiguration>();
    _dispatcher = std::make_unique<btCollisionDispatcher>(_configuration.get());
    _dispatcher->setNearCallback(OnNearPair);
    UseHullOnGround(*_dispatcher, *_configuration);
    _broadphase = std::make_unique<btDbvtBroadphase>();
    _broadphase->getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    _solver = std::make_unique<btSequentialImpulseConstraintSolver>();
    _world = std::make_unique<BulletWorld>(_dispatcher.get(), _broadphase.get(), _solver.get(), _configuration.get());
}

void PhysicsWorld::Restart() {
    if (_world->getNumCollisionObjects() > 0) { // something outlived its scene
        Log::Error("Physics can't restart while it has {} collision objects", _world->getNumCollisionObjects());
        return;
    }
    _world.reset();
    _solver.reset();
    _broadphase.reset();
    _dispatcher.reset();
    CreateWorld();
    _notifier = {};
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
void PhysicsWorld::ChooseWatcher(SceneObject& object) {
    Collider *first = nullptr, *last = nullptr;
    Body* body = nullptr;
    for (const auto& component : object.Components()) {
        if (!component->IsRunning()) continue;
        if (auto* collider = dynamic_cast<Collider*>(component.get())) {
            (last ? last->_impl->next : first) = collider;
            collider->_impl->next = nullptr;
            last = collider;
        } else if (!body) {
            body = dynamic_cast<Body*>(component.get());
        }
    }
    if (body) body->_impl->firstCollider = first;
    if (body) object.GetTransform().SetWatcher(body);
    else object.GetTransform().SetWatcher(first);
}

void PhysicsWorld::Add(Body& body) {
    auto& impl = *body._impl;
    ChooseWatcher(body.Object());
    impl.last = impl.current = impl.shown = body.GetTransform().GetPose();
    impl.written = impl.displaced = false;
    impl.shape = std::make_unique<btCompoundShape>(false);
    impl.rigid = std::make_unique<btRigidBody>(btRigidBody::btRigidBodyConstructionInfo(1, nullptr, impl.shape.get()));
    impl.rigid->setUserPointer(&body);
    impl.rigid->setUserIndex(int(ObjectKind::Body));
    impl.low = impl.high = ToBullet(impl.current.position);
    impl.rigid->setLinearVelocity(ToBullet(impl.lastVelocity));
    impl.rigid->setAngularVelocity(ToBullet(impl.lastAngularVelocity));
    _bodies.push_back(&body);
    _world->addRigidBody(impl.rigid.get(), -1, -1);
    impl.dirty = true;
    Changed(body);
    // Colliders that were static, or belonged to a parent body, now belong to this one.
    body.Object().Walk([&](SceneObject& object) {
        for (const auto& component : object.Components())
            if (auto* collider = dynamic_cast<Collider*>(component.get()))
                if (collider->_impl->index >= 0 && collider->_impl->body != OwnerOf(*collider)) Reattach(*collider);
        return true;
    });
}

void PhysicsWorld::Remove(Body& body) {
    auto& impl = *body._impl;
    if (!impl.rigid) return;
    ChooseWatcher(body.Object());
    WakeNeighbors(*impl.rigid);
    if (impl.rigid->getUserIndex3() > 0) std::erase(_toRefresh, impl.rigid.get());
    _world->removeRigidBody(impl.rigid.get());
    std::erase(_bodies, &body);
    if (impl.isQueued) std::erase(_changed, &body);
    impl.isQueued = false;
    for (Collider* collider : _notifier.Colliders()) {
        if (!collider || collider->_impl->body != &body) continue;
        collider->_impl->body = nullptr;
        Reattach(*collider);
    }
    impl.children.clear();
    impl.triggers.clear();
    impl.rigid.reset();
    impl.shape.reset();
    impl.retiredShapes.clear();
}

void PhysicsWorld::Add(Collider& collider) {
    ChooseWatcher(collider.Object());
    _notifier.Enter(collider);
    Attach(collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    auto& impl = *collider._impl;
    ChooseWatcher(collider.Object());
    Detach(collider);
    if (impl.moved) std::erase(_moved, &collider);
    impl.moved = false;
    std::erase(_awaitingBody, &collider);
    _notifier.Leave(collider);
}

void PhysicsWorld::Attach(Collider& collider) {
    auto& impl = *collider._impl;
    impl.hierarchyRevision = Transform::HierarchyRevision();
    impl.layer = collider.Object().Layer();
    impl.scale = collider.GetTransform().Scale();
    impl.body = OwnerOf(collider);
    if (impl.body && !impl.body->_impl->rigid) _awaitingBody.push_back(&collider);
    collider.MakeShape(impl, impl.scale);
    if (!impl.shape) return;
    impl.shape->setUserPointer(&collider);
    const bool solid = !collider.IsTrigger();
    if (impl.body) {
        auto& owner = *impl.body->_impl;
        impl.poseInBody = impl.body->GetTransform().GetPose().Inverse() * PoseOf(collider);
        (solid ? owner.children : owner.triggers).push_back(&collider);
        UpdatePoseInBody(collider);
        return;
    }
    impl.object = std::make_unique<btCollisionObject>();
    btCollisionObject& object = *impl.object;
    object.setCollisionShape(impl.shape.get());
    object.setWorldTransform(ToBullet(PoseOf(collider)));
    object.setUserPointer(&collider);
    object.setUserIndex(int(solid ? ObjectKind::Fixed : ObjectKind::Trigger));
    object.setFriction(collider.Friction());
    object.setRestitution(collider.Bounce());
    object.setActivationState(ISLAND_SLEEPING);
    if (solid) {
        object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
        impl.coveredFacesKnown = false;
    } else {
        object.setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT | btCollisionObject::CF_NO_CONTACT_RESPONSE);
    }
    _world->addCollisionObject(&object, -1, -1);
    if (solid) WakeNeighbors(object);
}

void PhysicsWorld::Detach(Collider& collider) {
    auto& impl = *collider._impl;
    if (impl.object) {
        if (KindOf(*impl.object) == ObjectKind::Fixed) WakeNeighbors(*impl.object);
        if (impl.object->getUserIndex3() > 0) std::erase(_toRefresh, impl.object.get());
        _world->removeCollisionObject(impl.object.get());
        impl.object.reset();
    } else if (impl.body && !std::erase(impl.body->_impl->triggers, &collider) && std::erase(impl.body->_impl->children, &collider)) {
        auto& owner = *impl.body->_impl;
        owner.retiredShapes.push_back(std::move(impl.shape));
        owner.dirty = true;
        Changed(*impl.body);
    }
    impl.body = nullptr;
    impl.shape.reset();
    impl.mesh.reset();
    impl.edges.reset();
}

/// Schedules the search for the collider's new body. It has to wait, since the whole object may be about to be destroyed.
void PhysicsWorld::Reattach(Collider& collider) {
    collider._impl->hierarchyRevision = Collider::Impl::Unknown;
    Moved(collider);
}

void PhysicsWorld::ShapeChanged(Collider& collider) {
    if (collider._impl->index < 0) return;
    Detach(collider);
    Attach(collider);
}

void PhysicsWorld::Moved(Collider& collider) {
    for (Collider* each = &collider; each; each = each->_impl->next) {
        if (each->_impl->moved || each->_impl->index < 0) continue;
        each->_impl->moved = true;
        _moved.push_back(each);
    }
}

void PhysicsWorld::Changed(Body& body) {
    if (body._impl->isQueued || !body._impl->rigid) return;
    body._impl->isQueued = true;
    _changed.push_back(&body);
}

void PhysicsWorld::Rebuild(Body& body) {
    auto& impl = *body._impl;
    impl.dirty = false;
    btRigidBody& rigid = *impl.rigid;
    WakeNeighbors(rigid);
    _world->removeRigidBody(&rigid);
    auto shape = std::make_unique<btCompoundShape>(impl.children.size() > 4);
    const Vec3 center = impl.scale * body.CenterOfMass();
    float friction = 0, bounce = 0;
    impl.layers = impl.allLayers = 0;
    for (const auto* colliders : {&impl.children, &impl.triggers})
        for (Collider* collider : *colliders) {
            collider->_impl->transformInMass = ToBullet(Pose{collider->_impl->poseInBody.position - center, collider->_impl->poseInBody.rotation});
            impl.allLayers |= 1u << collider->_impl->layer;
        }
    for (const Collider* collider : impl.children) {
        shape->addChildShape(collider->_impl->transformInMass, collider->_impl->shape.get());
        impl.layers |= 1u << collider->_impl->layer;
        friction = std::max(friction, collider->Friction());
        bounce = std::max(bounce, collider->Bounce());
    }
    rigid.setCollisionShape(shape.get());
    impl.shape = std::move(shape);
    impl.retiredShapes.clear();
    rigid.setFriction(friction);
    rigid.setRestitution(bounce);
    const btVector3 velocity = rigid.getLinearVelocity(), spin = rigid.getAngularVelocity();
    rigid.setCenterOfMassTransform(ToBullet(Pose{impl.current * center, impl.current.rotation}));
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform()); // otherwise a kinematic body would seem to come flying from the origin
    rigid.setLinearVelocity(velocity);
    rigid.setAngularVelocity(spin);
    body.ApplySettings();
    _world->addRigidBody(&rigid, -1, -1);
    UpdateBox(body);
    rigid.activate(true);
}

/// Updates the body after a collider was added to it, or moved on it.
void PhysicsWorld::UpdatePoseInBody(Collider& collider) {
    auto& impl = *collider._impl;
    auto& owner = *impl.body->_impl;
    if (!owner.rigid) return; // the body's own OnEnabled hasn't run yet
    if (!collider.IsTrigger()) owner.dirty = true;
    if (owner.dirty) return Changed(*impl.body);
    const Vec3 center = owner.scale * impl.body->CenterOfMass();
    impl.transformInMass = ToBullet(Pose{impl.poseInBody.position - center, impl.poseInBody.rotation});
    if (!(owner.allLayers >> impl.layer & 1)) Refresh(*owner.rigid);
    owner.allLayers |= 1u << impl.layer;
    UpdateBox(*impl.body);
}

void PhysicsWorld::WakeNeighbors(btCollisionObject& object) {
    struct Waker : btBroadphaseAabbCallback {
        bool isFixed;
        bool process(const btBroadphaseProxy* proxy) override {
            auto& other = *static_cast<btCollisionObject*>(proxy->m_clientObject);
            if (KindOf(other) == ObjectKind::Body) other.activate(true);
            else if (isFixed && KindOf(other) == ObjectKind::Fixed)
                static_cast<Collider*>(other.getUserPointer())->GetImpl().coveredFacesKnown = false;
            return true;
        }
    } waker;
    waker.isFixed = KindOf(object) == ObjectKind::Fixed;
    const auto [low, high] = SolidBox(object);
    const btVector3 margin(0.1f, 0.1f, 0.1f);
    _broadphase->aabbTest(low - margin, high + margin, waker);
}

// Which objects may collide, and which are close to each other

bool PhysicsWorld::MayCollide(uint32_t layers, uint32_t others) const {
    for (; layers; layers &= layers - 1)
        if (matrix[size_t(__builtin_ctz(layers))] & others) return true;
    return false;
}

uint32_t PhysicsWorld::LayersOf(const btCollisionObject& object) {
    if (KindOf(object) == ObjectKind::Body) return static_cast<const Body*>(object.getUserPointer())->_impl->allLayers;
    return 1u << static_cast<const Collider*>(object.getUserPointer())->_impl->layer;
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
        body->_impl->rigid->activate(true);
    }
}

void PhysicsWorld::Refresh(btCollisionObject& object) {
    if (object.getUserIndex3() > 0) return;
    object.setUserIndex3(1);
    _toRefresh.push_back(&object);
}

std::pair<btVector3, btVector3> PhysicsWorld::SolidBox(const btCollisionObject& object) {
    if (KindOf(object) != ObjectKind::Body) return {object.getBroadphaseHandle()->m_aabbMin, object.getBroadphaseHandle()->m_aabbMax};
    const auto& impl = *static_cast<const Body*>(object.getUserPointer())->_impl;
    return {impl.low, impl.high};
}

void PhysicsWorld::UpdateBox(const Body& body) {
    auto& impl = *body._impl;
    btRigidBody& rigid = *impl.rigid;
    const btVector3 margin(gContactBreakingThreshold, gContactBreakingThreshold, gContactBreakingThreshold);
    btVector3 low, high;
    rigid.getCollisionShape()->getAabb(rigid.getWorldTransform(), impl.low, impl.high);
    if (!body.IsKinematic()) { // includes the position predicted for the end of the step
        rigid.getCollisionShape()->getAabb(rigid.getInterpolationWorldTransform(), low, high);
        impl.low.setMin(low);
        impl.high.setMax(high);
    }
    impl.low -= margin;
    impl.high += margin;
    btVector3 allLow = impl.low, allHigh = impl.high;
    for (const Collider* trigger : impl.triggers) {
        trigger->_impl->shape->getAabb(rigid.getWorldTransform() * trigger->_impl->transformInMass, low, high);
        allLow.setMin(low);
        allHigh.setMax(high);
    }
    _broadphase->setAabb(rigid.getBroadphaseHandle(), allLow, allHigh, _dispatcher.get());
}

void PhysicsWorld::UpdateBoxes() {
    for (const Body* body : _bodies)
        if (body->_impl->rigid->isActive()) UpdateBox(*body);
}

void PhysicsWorld::OnNearPair(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
    PhysicsWorld& world = Get();
    const auto& first = *static_cast<const btCollisionObject*>(pair.m_pProxy0->m_clientObject);
    const auto& second = *static_cast<const btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    if (TestAabbAgainstAabb2(pair.m_pProxy0->m_aabbMin, pair.m_pProxy0->m_aabbMax, pair.m_pProxy1->m_aabbMin, pair.m_pProxy1->m_aabbMax)) {
        world.RecordOverlaps(first, second);
        world.RecordOverlaps(second, first);
    }
    if (KindOf(first) == ObjectKind::Trigger || KindOf(second) == ObjectKind::Trigger) return;
    if (first.isStaticOrKinematicObject() && second.isStaticOrKinematicObject()) return;
    const auto [low, high] = SolidBox(first);
    const auto [otherLow, otherHigh] = SolidBox(second);
    if (TestAabbAgainstAabb2(low, high, otherLow, otherHigh)) dispatcher.defaultNearCallback(pair, dispatcher, info);
    else world._broadphase->getOverlappingPairCache()->cleanOverlappingPair(pair, &dispatcher);
}

/// Records what is inside the triggers of `holder`. Only tests for overlap, at a fraction of the cost of full contacts.
void PhysicsWorld::RecordOverlaps(const btCollisionObject& holder, const btCollisionObject& other) {
    const uint32_t layers = LayersOf(other);
    const auto mayMeet = [&](const Collider& trigger) { return (matrix[size_t(trigger._impl->layer)] & layers) != 0; };
    const auto record = [&](const Collider& trigger, const btTransform& transform) {
        EachShape(other, matrix[size_t(trigger._impl->layer)], [&](const Collider& collider, const btTransform& otherTransform) {
            if (Overlap(trigger, transform, collider, otherTransform)) _notifier.RecordOverlap(trigger, collider);
        });
    };
    if (KindOf(holder) == ObjectKind::Trigger) record(*static_cast<const Collider*>(holder.getUserPointer()), holder.getWorldTransform());
    if (KindOf(holder) != ObjectKind::Body) return;
    for (const Collider* trigger : static_cast<const Body*>(holder.getUserPointer())->_impl->triggers)
        if (mayMeet(*trigger)) record(*trigger, holder.getWorldTransform() * trigger->_impl->transformInMass);
}
