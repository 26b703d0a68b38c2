#pragma once

#include "engine/scene/scene_object.h"
#include "game/contracts/actors.h"
#include "game/foundation/smooth_way_mono.h"

/// Stands in a level with a track and puts each train that joins the level on it.
class CarTrainDriveHandler : public Component {
public:
    void OnNewActor(IActor& actor);

    Ref<SmoothWayMono> _smoothWayMono;
    FIELDS_OF(Component, _smoothWayMono)

protected:
    void OnCreated() override;
};
