#pragma once

#include "engine/scene/scene_object.h"
#include "game/contracts/actors.h"
#include "game/foundation/smooth_way_mono.h"

/// Puts each train that joins the level on the level's track.
class CarTrainDriveHandler : public Component {
public:
    void OnNewActor(IActor& actor);

    Ref<SmoothWayMono> _smoothWayMono;
    FIELDS_OF(Component, _smoothWayMono)

protected:
    void OnCreated() override;
};
