#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact_notifier.h"

#include <btBulletDynamicsCommon.h>

#include <array>
#include <cstdint>
#include <vector>

// In the engine only this header, and the files of this folder that include it, depend on Bullet.

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(const Quat& q) { return {q.x, q.y, q.z, q.w}; }
inline btTransform ToBullet(const Pose& pose) { return btTransform(ToBullet(pose.rotation), ToBullet(pose.position)); }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quat FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }
inline Pose FromBullet(const btTransform& t) { return {FromBullet(t.getOrigin()), FromBullet(t.getRotation())}; }

/// What a Bullet collision object represents, stored as its user index. Its user pointer leads to the body or collider. Triggers on a
/// body have no collision object: they move with the body, whose bounding box includes them.
enum class ObjectKind { Body, Fixed, Trigger };
inline ObjectKind KindOf(const btCollisionObject& object) { return ObjectKind(object.getUserIndex()); }

struct Body::Impl {
    std::unique_ptr<btCompoundShape> shape;
    std::unique_ptr<btRigidBody> rigid; // only while the body is enabled
    std::vector<Collider*> children;    // solid colliders, in the order of `shape` unless `dirty`
    std::vector<Collider*> triggers;
    std::vector<std::unique_ptr<btCollisionShape>> retiredShapes; // shapes of removed children, as long as `shape` uses them
    uint32_t layers = 0, allLayers = 0;                           // layer masks: of the solid colliders, and of all colliders
    btVector3 low, high;                                          // axis-aligned bounding box of the solid shapes
    Vec3 scale = Vec3::One();
    Pose last, current;                                        // poses before and after the latest step
    Pose shown;                                                // as written to the transform: interpolated in frame hooks, otherwise `current`
    Vec3 force, torque, velocityChange, angularVelocityChange; // to be applied in the next step
    Vec3 explosionForce;                                       // the part of `force` that comes from explosions
    Vec3 lastVelocity, lastAngularVelocity;                    // at the start of the last step
    Collider* firstCollider = nullptr;                         // on the same object
    bool written = false;                                      // game code has written the transform
    bool displaced = false;                                    // moved along by a parent body
    bool dirty = false;                                        // `shape` has to be rebuilt
    bool isQueued = false;                                     // in the list of bodies to update

    void ClearForces() { force = explosionForce = torque = velocityChange = angularVelocityChange = lastVelocity = lastAngularVelocity = {}; }
};

struct Collider::Impl {
    int index = -1; // in the table of `ContactNotifier`; -1: disabled
    std::unique_ptr<btCollisionShape> shape;
    std::unique_ptr<btStridingMeshInterface> mesh;
    std::unique_ptr<btTriangleInfoMap> edges;  // used by `shape`, which doesn't own it
    std::unique_ptr<btCollisionObject> object; // only for static colliders, and triggers without a body
    Body* body = nullptr;
    Vec3 boxCenter;              // center of both `outerHalf` and `innerHalf`
    Vec3 outerHalf, innerHalf;   // half extents of a box around the shape and of one inside it; equal for a box
    Pose poseInBody;             // relative to its body
    btTransform transformInMass; // relative to the body's center of mass
    Vec3 scale;
    static constexpr uint32_t Unknown = ~0u;
    uint32_t hierarchyRevision = 0; // `Transform::HierarchyRevision` when `body` was looked up
    int layer = 0;
    Collider* next = nullptr; // next collider on the same object; only the first is notified of new poses
    bool moved = false;
    bool coveredFacesKnown = false;
    uint8_t coveredFaces = 0; // bits for the side faces of a static box that a neighbor covers: +x, -x, +z, -z

    bool IsBox() const { return outerHalf == innerHalf; }
};

class PhysicsWorld {
public:
    static PhysicsWorld& Get();

    // Bodies and colliders
    void Add(Body& body);
    void Remove(Body& body);
    void Add(Collider& collider);
    void Remove(Collider& collider);
    /// Marks a body for an update before the next step or query.
    void Changed(Body& body);
    void ShapeChanged(Collider& collider);
    void Moved(Collider& collider);
    /// Makes the next step look for the object's collision pairs again, since it may now collide with different objects.
    void Refresh(btCollisionObject& object);

    // Called by the main loop
    void BeforeStep();
    void Simulate();
    void BeforeFrame();
    void EndFrame();
    /// Moves bodies and colliders to where their transforms have been set. Called before every query.
    void SyncTransforms();
    /// Starts again with an empty world.
    void Restart();

    bool MayCollide(uint32_t layers, uint32_t others) const;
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
    void CreateWorld();
    static void OnNearPair(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
    void RecordOverlaps(const btCollisionObject& holder, const btCollisionObject& other);
    void UpdateBox(const Body& body);
    static std::pair<btVector3, btVector3> SolidBox(const btCollisionObject& object);
    static void ChooseWatcher(SceneObject& object);
    /// Returns the body that a collider belongs to: the nearest enabled one on its object or a parent, even if the body's OnEnabled
    /// hasn't run yet.
    static Body* OwnerOf(const Collider& collider);
    void Attach(Collider& collider);
    void Detach(Collider& collider);
    void Reattach(Collider& collider);
    void UpdatePoseInBody(Collider& collider);
    void Rebuild(Body& body);
    void WakeNeighbors(btCollisionObject& object);
    void ApplyBodyTransforms();
    void WritePose(Body& body, const Pose& pose);
    void MoveToTransform(Body& body);
    void MoveToTransform(Collider& collider);
    void UpdateLayers();
    static void ApplyForces(const Body& body, float seconds);

    std::unique_ptr<btDefaultCollisionConfiguration> _configuration;
    std::unique_ptr<btCollisionDispatcher> _dispatcher;
    std::unique_ptr<btDbvtBroadphase> _broadphase;
    std::unique_ptr<btSequentialImpulseConstraintSolver> _solver;
    std::unique_ptr<btDiscreteDynamicsWorld> _world;

    ContactNotifier _notifier;
    std::vector<Body*> _bodies, _changed;
    std::vector<Collider*> _moved;
    std::vector<Collider*> _awaitingBody; // colliders that were enabled before their body
    std::vector<btCollisionObject*> _toRefresh;
    uint32_t _layerRevision = 0;
    bool _isStepping = false; // from `BeforeStep` until the simulation is done
};
