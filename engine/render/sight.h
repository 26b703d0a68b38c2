#pragma once

#include "engine/render/atmosphere.h"

#include <vector>

class Camera;

/// All that the last picture of the scene was made of, to tell whether the next one would look the same.
class Sight {
public:
    /// True when the camera sees what it saw when this was false last: that was drawn. Asks for the list that was built for it.
    bool IsSame(const Camera& camera, bool shadows, bool ink);

private:
    std::vector<float> _drawn, _now; // both keep their memory
    Place _place;
};
