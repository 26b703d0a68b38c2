#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <btBulletDynamicsCommon.h>

#include <array>
#include <cstdint>
#include <vector>

// The only headers that know the physics library are this one and its users in this folder.

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(const Quat& q) { return {q.x, q.y, q.z, q.w}; }
inline btTransform ToBullet(const Pose& pose) { return btTransform(ToBullet(pose.rotation), ToBullet(pose.position)); }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quat FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }
inline Pose FromBullet(const btTransform& t) { return {FromBullet(t.getOrigin()), FromBullet(t.getRotation())}; }

/// What a collision object of the library stands for.
enum class Stand { Body, Fixed, Volume };

struct Body::Parts {
    explicit Parts(Body& owner) : owner(owner) {}

    Body& owner;
    std::unique_ptr<btCompoundShape> shape;
    std::unique_ptr<btRigidBody> rigid;
    std::vector<Collider*> children; // in the order of the shape's
    uint32_t layers = 0;             // bits of the children's layers
    Pose last, current;              // at the last two steps, of the object
    Pose shown;                      // what the frame hooks saw
    Vec3 force, torque, push, spin;  // until the next step
    Vec3 lastVelocity, lastSpin;
    bool written = false;   // somebody put the object elsewhere
    bool displaced = false; // a body above took it along
    bool dirty = true;      // the shape is to be made anew
};

struct Collider::Parts {
    explicit Parts(Collider& owner) : owner(owner) {}

    Collider& owner;
    int index = 0; // in the world's table
    std::unique_ptr<btCollisionShape> shape;
    std::unique_ptr<btStridingMeshInterface> mesh;
    std::unique_ptr<btTriangleInfoMap> edges; // must outlive the shape
    Vec3 half;                                // of a box, else 0
    std::unique_ptr<btCollisionObject> object; // of a volume or of what stands still
    Body* body = nullptr;
    Pose inBody; // where it sits on its body
    Vec3 scale;
    uint32_t family = 0;
    int layer = 0;
    bool moved = false;
    uint8_t covered = 0; // side faces of a fixed box that a neighbour hides: +x, -x, +z, -z

    Pose ShapePose() const;
};

class PhysicsWorld {
public:
    static PhysicsWorld& Get();

    // Who takes part
    void Add(Body& body);
    void Remove(Body& body);
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void ShapeChanged(Collider& collider);
    void Moved(Collider& collider) {
        if (collider._parts->moved) return;
        collider._parts->moved = true;
        _moved.push_back(&collider);
    }
    void Refresh(btCollisionObject& object);
    void WakeNeighbours(btCollisionObject& object);

    // The frame
    void BeforeStep();
    void Simulate();
    void BeforeFrame();
    /// Brings everything to where its transform was written; queries begin with it.
    void Follow();

    bool Meet(uint32_t layers, uint32_t others) const;
    void SetCollide(int layer, int other, bool collide);
    void SetGravity(Vec3 gravity);

    btDiscreteDynamicsWorld& Bullet() { return *_world; }
    static Collider& ColliderOf(const btCollisionObject& object, int child);
    static uint32_t LayersOf(const btCollisionObject& object);
    static bool Touch(const btConvexShape& a, const btTransform& at, const btCollisionShape& b, const btTransform& bt);

    std::array<uint32_t, 32> matrix;
    Vec3 gravity = {0, -9.81f, 0};

private:
    using Pair = uint64_t; // two places in the table, the smaller first

    PhysicsWorld();
    static void Near(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
    static bool OnContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* a, int partA, int indexA,
                               const btCollisionObjectWrapper* b, int partB, int indexB);
    void Attach(Collider& collider);
    void Detach(Collider& collider);
    void Rebuild(Body& body);
    void FollowBody(Body& body);
    void MarkCovered();
    void NoteTouch(const btCollisionObject& volume, const btCollisionObject& other);
    void ForgetPairs(int index);
    void TellVolumes();
    void TellContacts();

    struct Touching {
        Pair pair;
        int first, count; // in _points
        Vec3 normal;      // towards the first of the pair
        float impulse;
        Vec3 velocity;    // of the second, seen from the first
    };

    std::unique_ptr<btDefaultCollisionConfiguration> _configuration;
    std::unique_ptr<btCollisionDispatcher> _dispatcher;
    std::unique_ptr<btDbvtBroadphase> _broadphase;
    std::unique_ptr<btSequentialImpulseConstraintSolver> _solver;
    std::unique_ptr<btDiscreteDynamicsWorld> _world;

    std::vector<Collider*> _table; // null where one is gone
    std::vector<int> _free;
    std::vector<Body*> _bodies;
    std::vector<Collider*> _moved;
    std::vector<btCollisionObject*> _refresh;
    bool _fixedChanged = false;
    std::vector<Pair> _inside, _insideBefore;
    std::vector<Touching> _touching;
    std::vector<Pair> _touchingBefore, _telling;
    std::vector<Vec3> _points;
};
