#pragma once

#include "engine/render/atmosphere.h"

#include <optional>
#include <vector>

class Camera;
struct Batch;

/// Snapshot of everything that the last frame of the scene showed, to find out whether the next would look the same.
class FrameSnapshot {
public:
    /// Returns whether the camera sees the same as when the scene was last drawn; if not, it has to be drawn again. The render list
    /// must have been built for this camera.
    bool IsSame(const Camera& camera, bool shadows, bool ink);

    /// Call after `IsSame` has returned false. If only objects have moved or changed color, returns the part of the window that shows
    /// them and their shadows, before and now, in pixels. Empty if anything else has changed.
    std::optional<Rect> ChangedPart(const Camera& camera) const;

private:
    std::vector<float> _drawn, _now;    // swapped, to reuse their memory
    std::vector<const Batch*> _batches; // of the last frame; used only while the render list holds it
    size_t _objects = 0;                // index of the first object's instance data in the snapshot
    Place _place;
    bool _isSamePlace = false; // the environment hasn't changed, and nothing in it is animated
};
