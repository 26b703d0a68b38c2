#pragma once

#include "engine/scene/scene_object.h"

/// Gives the labels of all buttons in its row the same font size: the one that the longest label needs.
class EvenLabels : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;

private:
    float _fontSize = 0; ///< as authored
};
