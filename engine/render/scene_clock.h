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
    float Seconds() const { return _seconds; }

    bool isThere = false;

private:
    bool Read() {
        GLuint isDone = 0, nanoseconds = 0;
        if (!_query) return glGenQueries(1, &_query), true;
        glGetQueryObjectuiv(_query, GL_QUERY_RESULT_AVAILABLE, &isDone);
        if (!isDone) return false;
        glGetQueryObjectuiv(_query, GL_QUERY_RESULT, &nanoseconds);
        _seconds = float(nanoseconds) * 1e-9f;
        return true;
    }

    GLuint _query = 0;
    bool _isRunning = false;
    float _seconds = 0; // of the last known one
};
