#pragma once

#include "engine/render/render_list.h"

#include <epoxy/gl.h>

#include <cstdint>
#include <functional>
#include <vector>

struct Place;

/// The sun's shadow map of the area around a focus, usually `Atmosphere::Focus`. Static objects are drawn into a cached map, which is
/// redrawn only if one of them changes or the focus has moved too far; dynamic objects are added in each frame.
class ShadowMap {
public:
    /// `texels` is the resolution across the area that has shadows.
    explicit ShadowMap(int texels = 1024) : _texels(texels), _size(int(float(texels) * (1 + 2 * Margin))) {}

    void Aim(const Place& place, Vec3 focus);
    const Mat4& FromWorld() const { return _fromWorld; } ///< from world space to clip space, -1 to 1
    /// Updates the map. `draw` has to draw all instances of a batch, transformed by `FromWorld`.
    void Draw(const RenderList& list, const std::function<void(const Batch&)>& draw);

    /// Call when the cached map has been lost.
    void Forget() { _staticChecksum = 0; }

    GLuint Texture() const { return _shown.texture; }
    /// The part of the map in use, in texture coordinates.
    const Rect& Part() const { return _part; }

    /// How far the map extends beyond the shadowed area on each side, so that the focus can move; a fraction of
    /// `Place::shadowWidth`.
    static constexpr float Margin = 0.125f;
    /// Maximum distance, along the ground, from the focus to static objects on the shadow map; a fraction of `Place::shadowWidth`.
    static constexpr float Reach = 0.5f + 2.75f * Margin;

private:
    struct Layer {
        GLuint texture = 0, framebuffer = 0;
    };
    void Begin(Layer& layer, bool isEmpty) const;
    uint64_t StaticChecksum(const RenderList& list) const;
    void MarkCovered(const RenderList& list);
    void Restore();

    int _texels, _size;
    Layer _cached, _shown;
    Quat _sun;
    Vec3 _center; // in the sun's local space
    float _width = 0;
    Mat4 _fromWorld;
    Rect _part;
    uint64_t _staticChecksum = 0;  // checksum of the objects on the cached map; 0: the map is empty or lost
    std::vector<uint8_t> _covered; // for each square of the map, whether a dynamic object covers it
};
