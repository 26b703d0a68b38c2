#pragma once

#include "engine/ui/pointers.h"
#include "engine/ui/text_widget.h"

/// Shows the current frame rate, and the average since the display was opened. Can be dragged.
class HUDFPS : public PointerTarget {
public:
    void OnPointerDown(Vec2 point) override { _finger = point; }
    void OnPointerDrag(Vec2 point) override;
    bool WantsDrag(Vec2) const override { return true; }

    FIELDS_OF(PointerTarget, frequency, nbDecimal, _label)

protected:
    void OnEnabled() override { Start(Measure()); }
    void OnFrame() override;

private:
    Routine Measure();
    void Sample();

    float frequency = 0.5f; ///< game seconds between samples
    int nbDecimal = 1;
    Ref<Text> _label;
    float accum = 0; // sum of the frame rates since the last sample
    int frames = 0;
    int iFPStotal = 0, _samples = 0;
    Vec2 _finger;
};
