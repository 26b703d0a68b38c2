#pragma once

#include "engine/scene/scene_object.h"

#include <vector>

/// Opens roofs and rocks that hide the camera's subject.
class Sightline : public Component {
public:
    /// What may stand before it: a box that fills one of these.
    struct Bulk {
        Pose pose;
        Vec3 half;
    };
    std::vector<Bulk> bulks;

    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;

private:
    bool IsHidden(Vec3 subject, Vec3 eye, float size) const;
};
