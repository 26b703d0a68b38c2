#pragma once

#include "engine/render/mesh_data.h"
#include "engine/scene/animatable.h"
#include "engine/scene/scene_object.h"

/// How one copy of a mesh differs from the others. Colours multiply what the mesh has.
struct MeshLook {
    Color tint = {1, 1, 1, 1};
    Color rim = {0, 0, 0, 1}; ///< light around the edges of what moves, times its opacity
    float flash = 0;          ///< 0 to 1 towards white: something was hit
    float glow = 0;           ///< added to the glow of the mesh
    Color ink = {0, 0, 0, 0}; ///< of the line around it; without opacity it is the place's

    bool operator==(const MeshLook&) const = default;
    FIELDS(tint, rim, flash, glow, ink)
};

/// Draws a mesh where its object is.
class MeshRenderer : public Component, public IAnimatable {
public:
    void SetMesh(Mesh mesh);
    const Mesh& GetMesh() const { return _mesh; }

    MeshLook look;
    bool hasInk = false; ///< the line around it
    bool castsShadow = true;
    bool isSeen = true;   ///< else only its shadow is
    bool isMover = false; ///< takes the light for what moves

    bool Animate(AnimatedProperty property, AnimatedValue& value) override;

    FIELDS_OF(Component, look, hasInk, castsShadow, isSeen, isMover)

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class RenderList;
    /// Asked once a picture: whether it was there in the last ones as well.
    bool StandsAt(const Mat4& place);

    Mesh _mesh;
    Mat4 _stood;       // where it was in the last picture
    int _stoodFor = 0; // pictures
    int _place = -1;   // in the list of all
};
