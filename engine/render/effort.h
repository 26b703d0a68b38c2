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
        const bool isBehind = _passed > (isExact ? 1.01f : 1.2f) * _wanted;
        _behind = isBehind ? _behind + 1 : 0;
        // Where it isn't the pictures that take the time, fewer pixels wouldn't help. The rest of the processor's time goes to the desktop.
        const float much = !isExact ? 0.6f * _passed : (_behind > 3 ? 0.8f : 0.95f) * _wanted;
        const bool isLate = isBehind && _pictures > much;
        _pictures = _passed = 0;
        _count = 0;
        if (isLate && _step + 1 < std::size(Scales)) {
            if (_isTry) _patience = _calm < 30 ? std::min(_patience * 2, 120.0f) : Brief; // else it comes and goes all the time
            Change(+1);
        } else if (!isLate && _step > 0 && _calm > (_isTry ? Brief : _patience)) {
            Change(-1);
        }
    }

private:
    void Change(int steps) {
        _step += size_t(steps);
        _isTry = steps < 0;
        _calm = 0;
    }

    static constexpr int Frames = 20;
    static constexpr float Brief = 5; // seconds
    static constexpr float Scales[] = {1, 1, 0.85f, 0.7f, 0.6f};
    size_t _step;
    bool _isTry = false; // the last change gave something back
    int _count = 0;
    int _behind = 0; // so often in a row that many pictures came too late, whatever kept them
    float _wanted, _pictures = 0, _passed = 0, _patience = Brief;
    float _calm = 0; // seconds since the last change
};
