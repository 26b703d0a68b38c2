#pragma once

#include "engine/render/render_list.h"

#include <epoxy/gl.h>

#include <cstdint>
#include <functional>
#include <vector>

struct Place;

/// What the sun sees around the focus. Things that stand still are drawn into a copy that is kept, anew only when one of them has
/// changed or the focus has left the middle; what moves comes on top in each picture.
class ShadowMap {
public:
    /// So many texels lie across what gets shadows.
    explicit ShadowMap(int texels = 1024) : _texels(texels), _size(int(float(texels) * (1 + 2 * Margin))) {}

    void Aim(const Place& place, Vec3 focus);
    const Mat4& FromWorld() const { return _fromWorld; } ///< to -1 .. 1
    /// `draw` draws all copies of a batch as that matrix shows them.
    void Draw(const RenderList& list, const std::function<void(const Batch&)>& draw);

    /// The kept copy is lost.
    void Forget() { _standing = 0; }

    GLuint Texture() const { return _shown.texture; }
    /// The part that gets shadows, from 0 to 1.
    const Rect& Part() const { return _part; }

    /// By how much it reaches further on each side, so that the focus may move. As the next one a share of the place's width.
    static constexpr float Margin = 0.125f;
    /// Around the focus, on the ground: what stands there may be on the map.
    static constexpr float Reach = 0.5f + 2.75f * Margin;

private:
    struct Layer {
        GLuint texture = 0, frame = 0;
    };
    void Begin(Layer& layer, bool isEmpty) const;
    uint64_t SumOfStanding(const RenderList& list) const;
    void Touch(const RenderList& list);
    void Restore();

    int _texels, _size;
    Layer _kept, _shown;
    Quat _sun;
    Vec3 _middle; // as the sun sees it
    float _width = 0;
    Mat4 _fromWorld;
    Rect _part;
    uint64_t _standing = 0;        // tells what the kept copy shows; 0: nothing
    std::vector<uint8_t> _touched; // the squares of the map in which something moves
};
