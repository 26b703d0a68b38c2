#pragma once

#include "engine/core/math.h"

#include <epoxy/gl.h>

#include <string>
#include <unordered_map>

/// Compiles and links a shader program. Errors are logged.
unsigned LinkProgram(const std::string& vertex, const std::string& fragment);

/// A shader program that caches its uniform locations. Must be in use while uniforms are set.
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

/// Prepares a new vertex array whose attribute pointers will change between draw calls. After a few such changes, some drivers switch
/// the array to another layout and recompile every shader program, which would be a hitch in mid-fight: this provokes the switch
/// early. `place` is the location of one of those attributes, to be set again afterwards. The array, its buffer and a program must be
/// bound.
void SettleArray(unsigned place);
