#pragma once

#include "game/tutorial/scene_tutorial.h"

/// Leads a new player to the first level.
class MapTutorial : public AbstractSceneTutorial {
public:
    FIELDS_OF(AbstractSceneTutorial)

protected:
    void OnFirstFrame() override;
};
