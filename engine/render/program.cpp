#include "engine/render/program.h"

#include "engine/core/log.h"

#include <epoxy/gl.h>

#include <cstddef>
#include <utility>

unsigned LinkProgram(const std::string& vertex, const std::string& fragment) {
    const GLuint program = glCreateProgram();
    GLint ok = 0;
    char log[2000];
    for (const auto& [kind, text] : {std::pair(GL_VERTEX_SHADER, &vertex), std::pair(GL_FRAGMENT_SHADER, &fragment)}) {
        const GLuint shader = glCreateShader(GLenum(kind));
        const char* pointer = text->c_str();
        glShaderSource(shader, 1, &pointer, nullptr);
        glCompileShader(shader);
        glGetShaderiv(shader, GL_COMPILE_STATUS, &ok);
        if (!ok) {
            glGetShaderInfoLog(shader, sizeof log, nullptr, log);
            Log::Error("A shader doesn't compile: {}", log);
        }
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    glGetProgramiv(program, GL_LINK_STATUS, &ok);
    if (!ok) {
        glGetProgramInfoLog(program, sizeof log, nullptr, log);
        Log::Error("A shader doesn't link: {}", log);
    }
    return program;
}

void WarmUpVertexArray(unsigned location) {
    glEnableVertexAttribArray(location);
    for (size_t i = 0; i < 8; ++i) { // some drivers switch the vertex array's layout after its pointer has changed five times
        glVertexAttribPointer(location, 1, GL_FLOAT, GL_FALSE, 0, reinterpret_cast<const void*>(i * sizeof(float)));
        glDrawArraysInstanced(GL_TRIANGLES, 0, 3, 0); // zero instances: draws nothing
    }
}
