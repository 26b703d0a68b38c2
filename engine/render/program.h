#pragma once

#include "engine/core/math.h"

#include <epoxy/gl.h>

#include <string>
#include <unordered_map>

/// A program of the graphics library from its two shaders, each a whole text. What doesn't compile or link is logged.
unsigned LinkProgram(const std::string& vertex, const std::string& fragment);

/// One that remembers where its inputs lie. It has to be in use when they are set.
struct Program {
    GLuint id = 0;
    std::unordered_map<std::string, GLint> places;

    GLint Place(const char* name) {
        const auto found = places.find(name);
        if (found != places.end()) return found->second;
        return places[name] = glGetUniformLocation(id, name);
    }
    void Set(const char* name, float value) { glUniform1f(Place(name), value); }
    void Set(const char* name, Vec2 value) { glUniform2f(Place(name), value.x, value.y); }
    void Set(const char* name, Vec3 value) { glUniform3f(Place(name), value.x, value.y, value.z); }
    void Set(const char* name, const Mat4& value) { glUniformMatrix4fv(Place(name), 1, GL_FALSE, value.m); }
    void Set(const char* name, const Vec3* values, int count) { glUniform3fv(Place(name), count, &values->x); }
};

/// For a new vertex array whose inputs will move from draw to draw. Some machines lay such an array out anew after a few draws and then
/// compile each program again, which would hold up a fight; this brings them there before the first. `place` is one of those inputs, to
/// be set afterwards. The array, its buffer and a program are bound.
void SettleArray(unsigned place);
