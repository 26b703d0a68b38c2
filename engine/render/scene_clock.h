#pragma once

#include <epoxy/gl.h>

#include <utility>

/// What scenes cost the graphics processor itself. The time that a picture takes tells less: drivers also wait for the screen.
class SceneClock {
public:
    void Begin() {
        if (!isThere || !Read()) return; // it is still at an earlier one
        glBeginQuery(GL_TIME_ELAPSED_EXT, _query);
        _isRunning = true;
    }
    void End() {
        if (std::exchange(_isRunning, false)) glEndQuery(GL_TIME_ELAPSED_EXT);
    }
    /// Of the last known one; 0 while none is known. Some drivers have a clock that stands still, or stops answering.
    float Seconds() const { return _silence < 60 ? _seconds : 0; }

    bool isThere = false;

private:
    bool Read() {
        constexpr GLuint Least = 10'000; // nanoseconds; no scene takes less
        GLuint isDone = 0, nanoseconds = 0;
        if (!_query) return glGenQueries(1, &_query), true;
        ++_silence;
        glGetQueryObjectuiv(_query, GL_QUERY_RESULT_AVAILABLE, &isDone);
        if (!isDone) return false;
        glGetQueryObjectuiv(_query, GL_QUERY_RESULT, &nanoseconds);
        if (nanoseconds < Least) return true;
        _seconds = float(nanoseconds) * 1e-9f;
        _silence = 0;
        return true;
    }

    GLuint _query = 0;
    bool _isRunning = false;
    float _seconds = 0;
    int _silence = 0; // pictures since it said something
};
