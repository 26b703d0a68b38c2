#include "engine/render/program.h"

#include "engine/core/log.h"

#include <epoxy/gl.h>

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
