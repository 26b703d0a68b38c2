#pragma once

#include "engine/scene/scene_object.h"

#include <string>

/// Gives the labels of all buttons or tiles in its row the same font size: the one that the longest label needs.
class EvenLabels : public Component {
public:
    FIELDS_OF(Component, _label)

protected:
    void OnLateFrame() override;

private:
    std::string _label = "Label"; ///< name of the text in each button
    float _fontSize = 0;          ///< as authored
};
