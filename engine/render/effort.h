#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>

/// What the machine can draw in time. When pictures come too late they lose their smooth edges, then some of their pixels; when
/// there is time again, they get them back.
class Effort {
public:
    Effort(size_t step = 0, int rate = 60) : _step(step), _wanted(Frames / float(std::clamp(rate, 24, 60))) {}

    bool IsSmooth() const { return _step == 0; }
    float Scale() const { return Scales[_step]; }

    /// The seconds that the last picture took, with all that kept it waiting, the whole frame, and what the scene took of the graphics
    /// processor's own time; 0 where that isn't known.
    void Judge(float picture, float frame, float own) {
        constexpr float Most = 0.05f; // a single load is no reason
        const bool isExact = own > 0;
        _pictures += std::min(isExact ? own : picture, Most);
        _passed += std::min(frame, Most);
        _calm += frame;
        if (++_count < Frames) return;
        // Where it isn't the pictures that take the time, fewer pixels wouldn't help.
        const bool isLate =
            isExact ? _passed > 1.01f * _wanted && _pictures > 0.95f * _wanted : _passed > 1.2f * _wanted && _pictures > 0.6f * _passed;
        _pictures = _passed = 0;
        _count = 0;
        if (isLate && _step + 1 < std::size(Scales)) {
            if (_calm < 3) _patience = std::min(_patience * 2, 120.0f); // the last try was too much
            ++_step;
            _calm = 0;
        } else if (!isLate && _step > 0 && _calm > _patience) {
            --_step;
            _calm = 0;
        }
    }

private:
    static constexpr int Frames = 20;
    static constexpr float Scales[] = {1, 1, 0.85f, 0.7f, 0.6f};
    size_t _step;
    int _count = 0;
    float _wanted, _pictures = 0, _passed = 0, _calm = 0, _patience = 5;
};
