#pragma once

#include "engine/scene/component.h"
#include "game/places/level_layout.h"

/// Puts cars back on the road after a crowd has pushed them through a wall, where they would be stuck and out of reach.
class WayBack : public Component {
public:
    std::vector<LevelLayout::Wall> walls;
    FIELDS_OF(Component)

protected:
    void OnStep() override;

private:
    bool IsLost(Vec3 position) const;

    std::vector<int> _lost; ///< ids of the cars that were behind a wall at the last check
    int _steps = 0;
};
