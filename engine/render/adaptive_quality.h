#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>

/// Adapts the image quality to the machine's speed. If frames are late, it drops anti-aliasing, then resolution; when there is time to
/// spare, it restores them.
class AdaptiveQuality {
public:
    AdaptiveQuality(size_t level = 0, int rate = 60, bool isSoftware = false)
        : _level(level), _isSoftware(isSoftware), _targetTime(Frames / float(std::clamp(rate, 24, 60))) {}

    bool IsAntiAliased() const { return _level == 0; }
    /// Returns the resolution to draw at, given the one that was chosen. Both are fractions of the window's width and height.
    float Scale(float chosen = 1) const {
        constexpr float Coarse = 0.45f; // the last step stops here, so it only affects high resolutions, such as the map's
        if (_isSoftware) return std::max(chosen * SoftwareScales[_level], std::min(chosen, Coarse)); // fewer pixels would save next to nothing
        return std::max(chosen * Scales[_level], std::min(chosen * Scales[std::size(Scales) - 2], Coarse));
    }

    /// Call after each frame, with times in seconds: `drawTime` is what drawing took, including any waiting, `frameTime` the whole frame,
    /// `gpuTime` the GPU time of the scene, 0 if unknown.
    void Judge(float drawTime, float frameTime, float gpuTime) {
        constexpr float Most = 0.05f; // seconds; limits the effect of a single hitch, such as loading
        const bool isExact = gpuTime > 0;
        _drawTime += std::min(isExact ? gpuTime : drawTime, Most);
        _elapsed += std::min(frameTime, Most);
        _sinceChange += frameTime;
        if (++_count < Frames) return;
        const bool isBehind = _elapsed > (isExact ? 1.01f : 1.2f) * _targetTime;
        _lateBatches = isBehind ? _lateBatches + 1 : 0;
        // Fewer pixels only help if drawing takes most of the frame's time. It can't take all of it: the desktop uses the GPU, too.
        const float limit = !isExact ? 0.6f * _elapsed : (_lateBatches > 3 ? 0.8f : 0.95f) * _targetTime;
        const bool isLate = isBehind && _drawTime > limit;
        // With this much time to spare, the next level hardly fails: an earlier failure was due to a hitch or other programs.
        const float wait = _isSoftware && _elapsed < 0.8f * _targetTime ? std::min(_wait, 20.0f) : _wait;
        _drawTime = _elapsed = 0;
        _count = 0;
        if (isLate && _level + 1 < std::size(Scales)) {
            if (_hasRaised)
                _wait = _sinceChange < 30 ? std::min(_wait * 2, 120.0f) : ShortestWait; // failed upgrade: wait longer, or quality would flicker
            Change(+1);
        } else if (!isLate && _level > 0 && _sinceChange > (_hasRaised ? ShortestWait : wait)) {
            Change(-1);
        }
    }

    /// Call instead after a frame that reused the last image of the scene.
    void Rest(float frameTime) {
        if (_isSoftware) _sinceChange += frameTime;
    }

private:
    void Change(int levels) {
        _level += size_t(levels);
        _hasRaised = levels < 0;
        _sinceChange = 0;
    }

    static constexpr int Frames = 20;        // frames per batch; the quality is judged after each batch
    static constexpr float ShortestWait = 5; // seconds before raising the quality
    static constexpr float Scales[] = {1, 1, 0.85f, 0.7f, 0.6f, 0.5f};
    static constexpr float SoftwareScales[] = {1, 0.85f, 0.7f, 0.65f, 0.6f, 0.5f};
    size_t _level;
    bool _isSoftware;
    bool _hasRaised = false; // the last change raised the quality
    int _count = 0;
    int _lateBatches = 0; // consecutive batches of late frames, whatever the cause
    float _targetTime, _drawTime = 0, _elapsed = 0, _wait = ShortestWait;
    float _sinceChange = 0; // seconds since the last change
};
