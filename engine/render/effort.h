#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>

/// Adapts the image quality to the machine's speed. If frames are late, it drops anti-aliasing, then resolution; when there is time to
/// spare, it restores them.
class Effort {
public:
    Effort(size_t step = 0, int rate = 60) : _step(step), _wanted(Frames / float(std::clamp(rate, 24, 60))) {}

    bool IsSmooth() const { return _step == 0; }
    float Scale() const { return Scales[_step]; }

    /// Call after each frame, with times in seconds: `picture` is what drawing took, including any waiting, `frame` the whole frame,
    /// `own` the GPU time of the scene, 0 if unknown.
    void Judge(float picture, float frame, float own) {
        constexpr float Most = 0.05f; // seconds; limits the effect of a single hitch, such as loading
        const bool isExact = own > 0;
        _pictures += std::min(isExact ? own : picture, Most);
        _passed += std::min(frame, Most);
        _calm += frame;
        if (++_count < Frames) return;
        const bool isBehind = _passed > (isExact ? 1.01f : 1.2f) * _wanted;
        _behind = isBehind ? _behind + 1 : 0;
        // Fewer pixels only help if drawing takes most of the frame. It needn't take all of it, since the desktop uses the GPU, too.
        const float much = !isExact ? 0.6f * _passed : (_behind > 3 ? 0.8f : 0.95f) * _wanted;
        const bool isLate = isBehind && _pictures > much;
        _pictures = _passed = 0;
        _count = 0;
        if (isLate && _step + 1 < std::size(Scales)) {
            if (_isTry) _patience = _calm < 30 ? std::min(_patience * 2, 120.0f) : Brief; // failed upgrade: wait longer, or quality would flicker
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
    static constexpr float Brief = 5; // seconds; shortest wait before raising the quality
    static constexpr float Scales[] = {1, 1, 0.85f, 0.7f, 0.6f};
    size_t _step;
    bool _isTry = false; // the last change raised the quality
    int _count = 0;
    int _behind = 0; // consecutive batches of late frames, whatever the cause
    float _wanted, _pictures = 0, _passed = 0, _patience = Brief;
    float _calm = 0; // seconds since the last change
};
