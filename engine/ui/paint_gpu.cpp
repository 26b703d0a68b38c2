#include "engine/core/log.h"
#include "engine/render/renderer.h"
#include "engine/ui/painter.h"

#include <epoxy/gl.h>

#include <cstddef>

namespace {
constexpr const char* Vertex = R"(#version 300 es
precision highp float;
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 place;
layout(location = 2) in vec2 halfSize;
layout(location = 3) in vec2 shape;
layout(location = 4) in vec4 color;
uniform vec2 pictureSize;
out vec2 vPlace;
flat out vec2 vHalf;
flat out vec2 vShape;
out vec4 vColor;
void main() {
    vPlace = place;
    vHalf = halfSize;
    vShape = shape;
    vColor = color;
    gl_Position = vec4(position / pictureSize * 2. - 1., 0., 1.);
}
)";

constexpr const char* Fragment = R"(#version 300 es
precision highp float;
in vec2 vPlace;
flat in vec2 vHalf;
flat in vec2 vShape;
in vec4 vColor;
uniform sampler2D letters;
uniform sampler2D picture;
out vec4 result;
void main() {
    float a = 1.;
    vec4 texel = vec4(1.);
    if (vShape.y < .5) {
        vec2 q = abs(vPlace) - vHalf + vShape.x;
        float d = length(max(q, 0.)) + min(max(q.x, q.y), 0.) - vShape.x;
        a = clamp(.5 - d / max(fwidth(d), 1e-5), 0., 1.);
    } else if (vShape.y < 1.5) {
        a = texture(letters, vPlace).r;
    } else if (vShape.y < 2.5) {
        texel = texture(picture, vPlace);
    } else {
        vec2 p = vPlace / vHalf;
        float d = length(p), turn = atan(p.x, p.y) / 6.2831853;
        a = clamp((1. - d) / max(fwidth(d), 1e-5), 0., 1.) * step(turn < 0. ? turn + 1. : turn, vShape.x);
    }
    result = vColor * texel * a;
}
)";

struct Gl {
    GLuint program = 0, array = 0, buffer = 0, atlas = 0;
    GLint pictureSize = 0;
    int revision = 0;
} gl;

GLuint Compile(GLenum kind, const char* text) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint ok = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &ok);
    if (!ok) {
        char log[1000];
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        Log::Error("The canvas can't be drawn: {}", log);
    }
    return shader;
}

void Start() {
    gl.program = glCreateProgram();
    glAttachShader(gl.program, Compile(GL_VERTEX_SHADER, Vertex));
    glAttachShader(gl.program, Compile(GL_FRAGMENT_SHADER, Fragment));
    glLinkProgram(gl.program);
    glUseProgram(gl.program);
    gl.pictureSize = glGetUniformLocation(gl.program, "pictureSize");
    glUniform1i(glGetUniformLocation(gl.program, "letters"), 0);
    glUniform1i(glGetUniformLocation(gl.program, "picture"), 1);
    glGenVertexArrays(1, &gl.array);
    glBindVertexArray(gl.array);
    glGenBuffers(1, &gl.buffer);
    glBindBuffer(GL_ARRAY_BUFFER, gl.buffer);
    const std::pair<int, size_t> parts[] = {{2, offsetof(PaintVertex, position)}, {2, offsetof(PaintVertex, place)}, {2, offsetof(PaintVertex, half)},
                                            {2, offsetof(PaintVertex, shape)},    {4, offsetof(PaintVertex, color)}};
    for (GLuint i = 0; i < 5; ++i) {
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, parts[i].first, GL_FLOAT, GL_FALSE, sizeof(PaintVertex), reinterpret_cast<const void*>(parts[i].second));
    }
    glGenTextures(1, &gl.atlas);
    glBindTexture(GL_TEXTURE_2D, gl.atlas);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_R8, Fonts::AtlasSize, Fonts::AtlasSize);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    gl.revision = 0;
}
}

void SendPaint(const Painter& painter) {
    if (painter.Calls().empty()) return;
    if (!gl.program || !glIsProgram(gl.program)) Start(); // a new context knows nothing of the old one's
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, gl.atlas);
    if (gl.revision != Fonts::Revision()) {
        gl.revision = Fonts::Revision();
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, Fonts::AtlasSize, Fonts::AtlasSize, GL_RED, GL_UNSIGNED_BYTE, Fonts::Atlas().data());
    }
    glUseProgram(gl.program);
    glUniform2f(gl.pictureSize, float(Renderer::Width()), float(Renderer::Height()));
    glBindVertexArray(gl.array);
    glBindBuffer(GL_ARRAY_BUFFER, gl.buffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(painter.Vertices().size() * sizeof(PaintVertex)), painter.Vertices().data(), GL_STREAM_DRAW);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glActiveTexture(GL_TEXTURE1);
    for (const Painter::Call& call : painter.Calls()) {
        if (call.count == 0) continue;
        if (call.clip[2] >= 0) {
            glEnable(GL_SCISSOR_TEST);
            glScissor(GLint(call.clip[0]), GLint(call.clip[1]), GLsizei(std::ceil(call.clip[2])), GLsizei(std::ceil(call.clip[3])));
        } else {
            glDisable(GL_SCISSOR_TEST);
        }
        glBindTexture(GL_TEXTURE_2D, call.texture ? call.texture : gl.atlas);
        glDrawArrays(GL_TRIANGLES, call.first, call.count);
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
    glActiveTexture(GL_TEXTURE0);
}
