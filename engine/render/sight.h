#pragma once

#include "engine/render/atmosphere.h"

#include <string>

class Camera;

/// All that the last picture of the scene was made of, to tell whether the next one would be the same.
class Sight {
public:
    /// True when the camera sees what it saw at the last call. Asks for the list that was built for it.
    bool IsSame(const Camera& camera, bool shadows, bool ink);

private:
    std::string _last, _now; // bytes; both keep their memory
    Place _place;
};
