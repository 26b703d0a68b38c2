#pragma once

#include "engine/physics/hull_on_ground.h"
#include "engine/physics/physics_world.h"

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

/// Computes the force and spin that drive a car toward a target.
inline void Steer(const Pose& pose, Vec3 target, Vec3& force, Vec3& spin) {
    const Vec3 forward = pose.rotation * Vec3::Forward();
    spin = {0, std::clamp(SignedAngle(forward.Flat(), (target - pose.position).Flat(), Vec3::Up()) * 0.1f, -2.0f, 2.0f), 0};
    force = forward * 700;
}

inline int CountContacts(btDiscreteDynamicsWorld& world) {
    int count = 0;
    for (int i = 0; i < world.getDispatcher()->getNumManifolds(); ++i)
        count += world.getDispatcher()->getManifoldByIndexInternal(i)->getNumContacts();
    return count;
}

/// A copy of the engine's solid objects in a plain Bullet world, without the engine around it.
class PlainBullet {
public:
    explicit PlainBullet(const std::vector<Body*>& cars) {
        UseHullOnGround(_dispatcher, _configuration);
        auto& objects = PhysicsWorld::Get().Bullet().getCollisionObjectArray();
        for (int i = 0; i < objects.size(); ++i)
            if (KindOf(*objects[i]) != ObjectKind::Trigger) Copy(*objects[i]);
        _dispatcher.setNearCallback([](btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
            const btBroadphaseProxy &a = *pair.m_pProxy0, &b = *pair.m_pProxy1;
            if (TestAabbAgainstAabb2(a.m_aabbMin, a.m_aabbMax, b.m_aabbMin, b.m_aabbMax)) dispatcher.defaultNearCallback(pair, dispatcher, info);
            else pairs->cleanOverlappingPair(pair, &dispatcher);
        });
        for (const Body* car : cars) _bodies.push_back(_copies.at(car->GetImpl().rigid.get()));
        _world.setForceUpdateAllAabbs(false);
        pairs = _broadphase.getOverlappingPairCache();
        _world.getDispatchInfo().m_deterministicOverlappingPairs = true;
    }
    ~PlainBullet() {
        for (auto& object : _objects) _world.removeCollisionObject(object.get());
    }

    btDiscreteDynamicsWorld& World() { return _world; }
    Pose PoseOf(size_t car) const {
        const Pose mass = FromBullet(_bodies[car]->getWorldTransform());
        return {mass * -Vec3{0, 0.15f, 0}, mass.rotation};
    }
    void Drive(size_t car, Vec3 target) {
        Vec3 force, spin;
        Steer(PoseOf(car), target, force, spin);
        _bodies[car]->setAngularVelocity(ToBullet(spin));
        _bodies[car]->applyCentralForce(ToBullet(force));
    }
    /// Copies all transforms and velocities from the engine's world.
    void Follow() {
        for (const auto& [original, copy] : _copies) {
            copy->setWorldTransform(original->getWorldTransform());
            copy->setInterpolationWorldTransform(original->getWorldTransform());
            copy->setLinearVelocity(original->getLinearVelocity());
            copy->setAngularVelocity(original->getAngularVelocity());
        }
    }
    void Step(float seconds) {
        for (btRigidBody* body : _bodies) {
            body->setLinearVelocity(body->getLinearVelocity() * (1 - 2 * seconds));
            body->setAngularVelocity(body->getAngularVelocity() * (1 - 3 * seconds));
        }
        _world.stepSimulation(seconds, 0);
    }

private:
    void Copy(btCollisionObject& original) {
        if (const auto* car = btRigidBody::upcast(&original)) {
            btVector3 inertia;
            original.getCollisionShape()->calculateLocalInertia(20, inertia);
            auto body = std::make_unique<btRigidBody>(20, nullptr, original.getCollisionShape(), inertia);
            body->setFlags(car->getFlags());
            body->setWorldTransform(car->getWorldTransform());
            body->updateInertiaTensor();
            body->setGravity(car->getGravity());
            body->forceActivationState(DISABLE_DEACTIVATION);
            _world.addRigidBody(body.get(), -1, -1);
            _copies[car] = body.get();
            _objects.push_back(std::move(body));
        } else {
            _objects.push_back(std::make_unique<btCollisionObject>());
            _objects.back()->setCollisionShape(original.getCollisionShape());
            _objects.back()->setWorldTransform(original.getWorldTransform());
            _objects.back()->setCollisionFlags(original.getCollisionFlags());
            _objects.back()->setActivationState(ISLAND_SLEEPING);
            _world.addCollisionObject(_objects.back().get()); // by default, Bullet doesn't pair static objects with each other
        }
        _objects.back()->setFriction(original.getFriction());
        _objects.back()->setRestitution(original.getRestitution());
        _objects.back()->setUserPointer(original.getUserPointer());
        _objects.back()->setUserIndex(original.getUserIndex());
    }

    static inline btOverlappingPairCache* pairs;
    btDefaultCollisionConfiguration _configuration;
    btCollisionDispatcher _dispatcher{&_configuration};
    btDbvtBroadphase _broadphase;
    btSequentialImpulseConstraintSolver _solver;
    btDiscreteDynamicsWorld _world{&_dispatcher, &_broadphase, &_solver, &_configuration};
    std::vector<std::unique_ptr<btCollisionObject>> _objects;
    std::map<const btRigidBody*, btRigidBody*> _copies;
    std::vector<btRigidBody*> _bodies; // in the order of the constructor's `cars`
};
