#pragma once

#include "engine/scene/scene_object.h"

/// Writes the labels of the buttons on its row in one size: as small as the longest of them needs it.
class EvenLabels : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;

private:
    float _fontSize = 0; ///< as authored
};
