#pragma once

#include "engine/ui/pointers.h"
#include "engine/ui/text_widget.h"

/// Opens links in its text in the system's browser; https only. A link that starts with / is a page of the game's own site.
class OpenHyperlinks : public PointerTarget {
public:
    void OnPointerUp(Vec2 point, bool inside) override;
    FIELDS_OF(PointerTarget, pTextMeshPro)

private:
    Ref<Text> pTextMeshPro;
};
