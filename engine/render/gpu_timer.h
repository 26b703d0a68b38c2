#pragma once

#include <epoxy/gl.h>

#include <utility>

/// Measures the GPU time that the scene takes. Wall-clock time says less, since drivers also wait for the display.
class GpuTimer {
public:
    void Begin() {
        if (!isSupported || !Read()) return; // an earlier measurement isn't finished
        glBeginQuery(GL_TIME_ELAPSED_EXT, _query);
        _isRunning = true;
    }
    void End() {
        if (std::exchange(_isRunning, false)) glEndQuery(GL_TIME_ELAPSED_EXT);
    }
    /// The last result; 0 if there is none, or no new one for 60 frames: on some drivers the timer stands still or stops responding.
    float Seconds() const { return _framesSinceResult < 60 ? _seconds : 0; }

    bool isSupported = false;

private:
    bool Read() {
        constexpr GLuint Least = 10'000; // nanoseconds; no scene takes less, so lower results are wrong
        GLuint isDone = 0, nanoseconds = 0;
        if (!_query) return glGenQueries(1, &_query), true;
        ++_framesSinceResult;
        glGetQueryObjectuiv(_query, GL_QUERY_RESULT_AVAILABLE, &isDone);
        if (!isDone) return false;
        glGetQueryObjectuiv(_query, GL_QUERY_RESULT, &nanoseconds);
        if (nanoseconds < Least) return true;
        _seconds = float(nanoseconds) * 1e-9f;
        _framesSinceResult = 0;
        return true;
    }

    GLuint _query = 0;
    bool _isRunning = false;
    float _seconds = 0;
    int _framesSinceResult = 0; // frames since the last result
};
