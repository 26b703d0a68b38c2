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
    std::unordered_map<std::string, GLint> locations;

    GLint Location(const char* name) {
        const auto found = locations.find(name);
        if (found != locations.end()) return found->second;
        return locations[name] = glGetUniformLocation(id, name);
    }
    void Set(const char* name, float value) { glUniform1f(Location(name), value); }
    void Set(const char* name, Vec2 value) { glUniform2f(Location(name), value.x, value.y); }
    void Set(const char* name, Vec3 value) { glUniform3f(Location(name), value.x, value.y, value.z); }
    void Set(const char* name, const Mat4& value) { glUniformMatrix4fv(Location(name), 1, GL_FALSE, value.m); }
    void Set(const char* name, const Vec3* values, int count) { glUniform3fv(Location(name), count, &values->x); }
};

/// Prepares a new vertex array whose attribute pointers will change between draw calls. After a few such changes, some drivers switch
/// the array to another layout and recompile every shader program, which would cause a hitch in the middle of a fight. This function
/// makes them switch early. Pass the `location` of one of these attributes, and set its pointer again afterward. The array, its buffer
/// and a program must be bound.
void WarmUpVertexArray(unsigned location);
