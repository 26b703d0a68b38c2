#pragma once

#include "engine/render/atmosphere.h"

#include <vector>

class Camera;

/// Snapshot of everything that the last frame of the scene showed, to find out whether the next would look the same.
class FrameSnapshot {
public:
    /// Returns whether the camera sees the same as when the scene was last drawn; if not, it has to be drawn again. The render list
    /// must have been built for this camera.
    bool IsSame(const Camera& camera, bool shadows, bool ink);

private:
    std::vector<float> _drawn, _now; // swapped, to reuse their memory
    Place _place;
};
