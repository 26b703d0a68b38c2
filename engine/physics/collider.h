#pragma once

#include "engine/scene/scene_object.h"

#include <memory>
#include <vector>

class Body;

/// A solid shape, or a trigger that only reports what is inside. Belongs to the nearest body on its object or a parent; without one it
/// is static. When two colliders touch, their frictions are multiplied, and the larger restitution is used.
class Collider : public Component, private IPoseWatcher {
public:
    ~Collider() override;

    Vec3 Center() const { return _center; } ///< in local space
    bool IsTrigger() const { return _isTrigger; }
    void SetTrigger(bool trigger);
    float Friction() const { return _friction; }
    void SetFriction(float friction);
    float Bounce() const { return _bounce; }
    /// Null for a static collider.
    Body* AttachedBody() const;
    /// Returns the object of the collider's body, or the collider's own object if it has no body.
    SceneObject& Root() const;
    /// Its axis-aligned bounding box in the world.
    Bounds GetBounds() const;

    struct Impl;
    /// For use in engine/physics only.
    Impl& GetImpl() const { return *_impl; }

    FIELDS_OF(Component, _isTrigger, _friction, _bounce, _center)

protected:
    Collider();
    void OnEnabled() override;
    void OnDisabled() override;
    /// Rebuilds the shape. Call it after changing anything that it depends on.
    void ShapeChanged();

    bool _isTrigger = false;
    float _friction = 0.6f;
    float _bounce = 0;
    Vec3 _center; // in local space

private:
    friend class PhysicsWorld;

    void OnPoseWritten(bool byWatcher) override;
    /// Creates the Bullet shape of this kind of collider, scaled by the object's world scale.
    virtual void MakeShape(Impl& impl, Vec3 scale) const = 0;

    std::unique_ptr<Impl> _impl;
};

class BoxCollider : public Collider {
public:
    Vec3 Size() const { return _size; }
    void SetSize(Vec3 size);
    void SetCenter(Vec3 center);
    FIELDS_OF(Collider, _size)

private:
    void MakeShape(Impl& impl, Vec3 scale) const override;
    Vec3 _size = {1, 1, 1};
};

class SphereCollider : public Collider {
public:
    float Radius() const { return _radius; }
    void SetRadius(float radius);
    FIELDS_OF(Collider, _radius)

private:
    void MakeShape(Impl& impl, Vec3 scale) const override;
    float _radius = 0.5f;
};

/// A capsule along its local y axis; the height includes both caps.
class CapsuleCollider : public Collider {
public:
    void SetSize(float radius, float height);
    FIELDS_OF(Collider, _radius, _height)

private:
    void MakeShape(Impl& impl, Vec3 scale) const override;
    float _radius = 0.5f;
    float _height = 2;
};

/// The convex hull of some points.
class HullCollider : public Collider {
public:
    void SetPoints(std::vector<Vec3> points);
    FIELDS_OF(Collider, _points)

private:
    void MakeShape(Impl& impl, Vec3 scale) const override;
    std::vector<Vec3> _points;
};

/// A static triangle mesh, for ground that can't be built of boxes. Weld its vertices, and keep its triangles at 2 to 5 units.
class MeshCollider : public Collider {
public:
    void SetTriangles(std::vector<Vec3> vertices, std::vector<int> indices);
    /// Three vertices per triangle, in local space.
    std::vector<Vec3> Triangles() const;
    FIELDS_OF(Collider)

private:
    void MakeShape(Impl& impl, Vec3 scale) const override;
    std::vector<Vec3> _vertices;
    std::vector<int> _indices;
};
