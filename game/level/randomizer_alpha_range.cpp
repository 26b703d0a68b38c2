#include "game/level/randomizer_alpha_range.h"

#include "engine/core/random.h"
#include "engine/scene/animatable.h"
#include "engine/scene/time.h"

COMPONENT(RandomizerAlphaRange)

void RandomizerAlphaRange::OnFrame() {
    const float step = speedChange * Time::Delta();
    _current = std::clamp(_target, _current - step, _current + step);
    if (_current == _target) _target = Random::Range(minAlpha, maxAlpha);
    auto* shown = Get<IAnimatable>();
    AnimatedValue color;
    if (!shown || !shown->Animate(AnimatedProperty::Color, color)) return;
    AnimatedValue changed(color.Get().WithAlpha(_current));
    shown->Animate(AnimatedProperty::Color, changed);
}
