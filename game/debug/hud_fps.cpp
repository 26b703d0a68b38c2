#include "game/debug/hud_fps.h"

#include "engine/core/text.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"

#include <algorithm>
#include <cstdio>

COMPONENT(HUDFPS)

void HUDFPS::OnPointerDrag(Vec2 point) {
    const Vec2 delta = point - _finger;
    _finger = point;
    Get<Widget>()->offset += Vec2{delta.x, -delta.y};
}

void HUDFPS::OnFrame() {
    if (Time::Delta() <= 0) return; // no time passes while the game is paused
    accum += Time::Scale() / (Time::Delta() * float(Frame::PerPicture()));
    ++frames;
}

Routine HUDFPS::Measure() {
    for (;; co_await Seconds(frequency))
        if (frames > 0) Sample();
}

void HUDFPS::Sample() {
    constexpr Color Green{0, 1, 0, 1}, Yellow{1, 0.92156863f, 0.015686275f, 1}, Red{1, 0, 0, 1};
    const float rate = accum / float(frames);
    accum = 0;
    frames = 0;
    iFPStotal += int(rate);
    ++_samples;
    char text[32];
    std::snprintf(text, sizeof text, "%.*f", std::clamp(nbDecimal, 0, 10), double(rate));
    _label->SetText(Format("{} FPS\n{} AVR", text, iFPStotal / _samples));
    _label->color = rate >= 50 ? Green : rate > 30 ? Yellow : Red;
}
