#pragma once

#include "engine/scene/component.h"
#include "game/places/layout.h"

/// Brings cars back that a crowd has squeezed through a wall: they couldn't leave, nor be reached.
class WayBack : public Component {
public:
    std::vector<Layout::Wall> walls;
    FIELDS_OF(Component)

protected:
    void OnStep() override;

private:
    bool IsLost(Vec3 position) const;

    std::vector<int> _lost; ///< who was behind a wall at the last look
    int _steps = 0;
};
