#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact_teller.h"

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

/// What a collision object of the library stands for: its user index. The user pointer leads to the body or collider. Volumes on
/// a body have none of their own: they go along with its body, and their boxes are part of its box.
enum class Stand { Body, Fixed, Volume };
inline Stand StandOf(const btCollisionObject& object) { return Stand(object.getUserIndex()); }

struct Body::Parts {
    std::unique_ptr<btCompoundShape> shape;
    std::unique_ptr<btRigidBody> rigid; // while it takes part
    std::vector<Collider*> children;    // the solid ones, in the order of the shape's as soon as that is up to date
    std::vector<Collider*> volumes;
    std::vector<std::unique_ptr<btCollisionShape>> leftovers; // of children that went, while the shape still has them
    uint32_t layers = 0, allLayers = 0;                       // bits of the solid ones and of all
    btVector3 low, high;                                      // the upright box around the solid ones
    Vec3 scale = Vec3::One();
    Pose last, current;             // at the last two steps
    Pose shown;                     // where the transform was put: between the two in frame hooks, else the current one
    Vec3 force, torque, push, spin; // until the next step
    Vec3 blast;                     // what of the force came from explosions
    Vec3 lastVelocity, lastSpin;    // as the last step began
    Collider* beside = nullptr;     // the first on the same object
    bool written = false;           // somebody put the object elsewhere
    bool displaced = false;         // a body above took it along
    bool dirty = false;             // the shape is to be made anew
    bool listed = false;            // among those to be brought up to date

    void Rest() { force = blast = torque = push = spin = lastVelocity = lastSpin = {}; }
};

struct Collider::Parts {
    int index = -1; // in the table of all that take part
    std::unique_ptr<btCollisionShape> shape;
    std::unique_ptr<btStridingMeshInterface> mesh;
    std::unique_ptr<btTriangleInfoMap> edges;  // must outlive the shape
    std::unique_ptr<btCollisionObject> object; // of a volume or of what stands still
    Body* body = nullptr;
    Vec3 middle;        // of the two boxes below
    Vec3 outer, inner;  // half sizes of a box around the shape and of one inside it; the same for a box
    Pose inBody;        // where it sits on its body
    btTransform inMass; // the same from the body's centre of mass
    Vec3 scale;
    static constexpr uint32_t Unknown = ~0u;
    uint32_t family = 0; // the revision of all families when its body was looked up
    int layer = 0;
    Collider* next = nullptr; // on the same object; the first is told of new poses
    bool moved = false;
    bool coveredKnown = false;
    uint8_t covered = 0; // side faces of a fixed box that a neighbour hides: +x, -x, +z, -z

    bool IsBox() const { return outer == inner; }
};

class PhysicsWorld {
public:
    static PhysicsWorld& Get();

    // Who takes part
    void Add(Body& body);
    void Remove(Body& body);
    void Add(Collider& collider);
    void Remove(Collider& collider);
    /// Something about the body has to be brought up to date before the next step or question.
    void Changed(Body& body);
    void ShapeChanged(Collider& collider);
    void Moved(Collider& collider);
    /// Pairs with this one are found anew before the next step: it may meet others now.
    void Refresh(btCollisionObject& object);

    // The frame
    void BeforeStep();
    void Simulate();
    void BeforeFrame();
    void EndFrame();
    /// Brings everything to where its transform was written; questions begin with it.
    void Follow();
    /// An empty world, as at the start of the program.
    void Restart();

    bool Meet(uint32_t layers, uint32_t others) const;
    void SetCollide(int layer, int other, bool collide);
    void SetGravity(Vec3 gravity);

    btDiscreteDynamicsWorld& Bullet() { return *_world; }
    void UpdateBoxes();
    static uint32_t LayersOf(const btCollisionObject& object);
    static Pose PoseOf(const Collider& collider);

    std::array<uint32_t, 32> matrix;
    Vec3 gravity;

private:
    PhysicsWorld();
    void Open();
    static void Near(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
    void NoteInside(const btCollisionObject& holder, const btCollisionObject& other);
    void UpdateBox(const Body& body);
    static std::pair<btVector3, btVector3> SolidBox(const btCollisionObject& object);
    static void Watch(SceneObject& object);
    /// The body that a collider belongs to: the nearest one above that takes part, or is about to.
    static Body* OwnerOf(const Collider& collider);
    void Attach(Collider& collider);
    void Detach(Collider& collider);
    void Reattach(Collider& collider);
    void SitOnBody(Collider& collider);
    void Rebuild(Body& body);
    void WakeNeighbours(btCollisionObject& object);
    void PlaceBodies();
    void Show(Body& body, const Pose& pose);
    void Place(Body& body);
    void Place(Collider& collider);
    void FollowLayers();
    static void Push(const Body& body, float seconds);

    std::unique_ptr<btDefaultCollisionConfiguration> _configuration;
    std::unique_ptr<btCollisionDispatcher> _dispatcher;
    std::unique_ptr<btDbvtBroadphase> _broadphase;
    std::unique_ptr<btSequentialImpulseConstraintSolver> _solver;
    std::unique_ptr<btDiscreteDynamicsWorld> _world;

    ContactTeller _teller;
    std::vector<Body*> _bodies, _changed;
    std::vector<Collider*> _moved;
    std::vector<Collider*> _early; // came in this frame before the body that they sit on
    std::vector<btCollisionObject*> _refresh;
    uint32_t _layerRevision = 0;
    bool _isStepping = false; // between the start of a step and its simulation
};
