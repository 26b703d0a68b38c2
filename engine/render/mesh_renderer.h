#pragma once

#include "engine/render/mesh_data.h"
#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"

/// Appearance of one instance of a mesh. `tint` multiplies the mesh's own colors.
struct MeshMaterial {
    Color tint = {1, 1, 1, 1};
    Color rim = {0, 0, 0, 1}; ///< light around the edges; alpha is its strength
    float flash = 0;          ///< how white an object flashes when hit, 0 to 1
    float glow = 0;           ///< added to the glow of the mesh
    Color ink = {0, 0, 0, 0}; ///< outline color; alpha 0: that of the environment

    bool operator==(const MeshMaterial&) const = default;
    FIELDS(tint, rim, flash, glow, ink)
};

/// Draws a mesh with its object's transform.
class MeshRenderer : public Component, public IAnimatable {
public:
    void SetMesh(Mesh mesh);
    const Mesh& GetMesh() const { return _mesh; }

    MeshMaterial material;
    bool hasInk = false; ///< draws an outline
    bool castsShadow = true;
    bool isSeen = true;   ///< false: only its shadow is visible
    bool isMover = false; ///< lit by `Place::movers`, the light for dynamic objects

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, material, hasInk, castsShadow, isSeen, isMover)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class RenderList;
    /// Call once per frame. Returns whether the object has stayed in place for the last 30 frames.
    bool IsStaticAt(const Mat4& transform);

    Mesh _mesh;
    Mat4 _lastTransform;
    int _staticFrames = 0; // frames without a change
    int _index = -1;       // index in `RenderList::meshes`
};
