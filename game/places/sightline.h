#pragma once

#include "engine/scene/scene_object.h"

#include <vector>

/// Cuts an opening into roofs and rocks that hide the camera's subject.
class Sightline : public Component {
public:
    /// A box that may hide the subject; `half` is its half extents.
    struct Occluder {
        Pose pose;
        Vec3 half;
        bool isSmall = false; ///< too thin or low to hide the center of a car
    };
    std::vector<Occluder> occluders;

    /// Returns whether an occluder, enlarged by `margin` on all sides, is between the two points. Small ones are ignored unless `withSmall` is set.
    bool IsHidden(Vec3 subject, Vec3 eye, float margin = 0, bool withSmall = false) const;

    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;
};
