#include "game/ui/count_animation.h"

#include "engine/scene/time.h"
#include "engine/sound/sound.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {
int countings = 0; // number of instances that are counting now

void Tick(float progress) {
    constexpr double Pause = 0.06; // seconds between two ticks
    static double last = 0;
    const double now = Time::RealNow();
    if (std::abs(now - last) < Pause) return;
    last = now;
    Sound::PlayOnce("event:/UI/count_tick", "progress", progress);
}
}

CountAnimation::CountAnimation(int from, int to) : _from(from), _to(to), _playsSound(from != to) { countings += _playsSound; }
CountAnimation::~CountAnimation() { countings -= _playsSound; }

bool CountAnimation::Next(int& number) {
    if (_isOver) return false;
    number = _from + int(_progress * float(_to - _from));
    _isOver = _progress >= 1;
    if (_playsSound && !_isOver) Tick(_progress);
    if (_isOver && std::exchange(_playsSound, false) && --countings == 0) Sound::PlayOnce("event:/UI/count_end");
    _progress = std::min(1.0f, _progress + Time::Delta());
    return true;
}
