#include "engine/core/text.h"
#include "engine/render/program.h"
#include "engine/render/renderer.h"
#include "engine/ui/painter.h"

#include <epoxy/gl.h>

#include <cstddef>
#include <string>
#include <utility>

namespace {
constexpr const char* Vertex = R"(#version 300 es
precision highp float;
layout(location = 0) in vec2 corner;
layout(location = 1) in vec2 right;
layout(location = 2) in vec2 up;
layout(location = 3) in vec4 part;
layout(location = 4) in float share;
layout(location = 5) in vec4 clip;
layout(location = 6) in vec4 topColor;
layout(location = 7) in vec4 bottomColor;
layout(location = 8) in vec4 edge;
layout(location = 9) in vec4 kind;
uniform vec2 pictureSize;
out vec2 vPlace;
out vec2 vTurn;
out vec4 vColor;
flat out vec4 vPart;
flat out vec4 vClip;
flat out vec4 vEdge;
flat out vec4 vKind;
flat out float vShare;
void main() {
    vec2 at = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    vTurn = at * 2. - 1.;
    vColor = mix(bottomColor, topColor, at.y);
    vPart = part;
    vClip = clip;
    vEdge = edge;
    vKind = kind;
    vShare = share;
    // Boxes and teeth: pixels from the center, with a border of one pixel. Images and glyphs: texture coordinates.
    vPlace = kind.x == 1. || kind.x == 2. ? mix(part.xy, part.zw, at) : vTurn * (part.xy + 1.);
    gl_Position = vec4((corner + at.x * right + at.y * up) / pictureSize * 2. - 1., 0., 1.);
}
)";

constexpr const char* Fragment = R"(precision highp float;
in vec2 vPlace;
in vec2 vTurn;
in vec4 vColor;
flat in vec4 vPart;
flat in vec4 vClip;
flat in vec4 vEdge;
flat in vec4 vKind;
flat in float vShare;
uniform sampler2D picture; // or the glyph atlas
out vec4 result;

// Signed distance to a box, some of whose corners are rounded.
float box(vec2 p, vec2 half_, float radius) {
    int bit = (p.x > 0. ? 1 : 0) + (p.y > 0. ? 2 : 0);
    float r = (int(vKind.y) >> bit & 1) == 1 ? radius : 0.;
    vec2 q = abs(p) - half_ + r;
    return length(max(q, 0.)) + min(max(q.x, q.y), 0.) - r;
}

void main() {
    vec2 pixel = gl_FragCoord.xy;
    if (pixel.x < vClip.x || pixel.y < vClip.y || pixel.x > vClip.z || pixel.y > vClip.w) discard;
    vec4 color = vColor;
#ifdef ONLY
    const int kind = ONLY;
#else
    int kind = int(vKind.x);
#endif
    if (kind == 0) {
        float d = box(vPlace, vPart.xy, vPart.z);
        if (vPart.w > 0.) color = mix(color, vEdge, clamp(.5 + d + vPart.w, 0., 1.));
        color *= clamp(.5 - d, 0., 1.);
    } else if (kind == 1) {
        color *= texture(picture, vPlace).r;
    } else if (kind == 2) {
        color *= texture(picture, vPlace);
    } else if (kind == 3) {
        // Signed distance to a triangle with a cut-off tip: two sides and the base, then the cut.
        vec2 side = normalize(vec2(2. * vPart.y, vPart.x));
        float d = max(dot(vec2(abs(vPlace.x), vPlace.y - vPart.y), side), -vPart.y - vPlace.y);
        d = max(d, vPlace.y - vPart.y + vPart.z);
        color *= clamp(.5 - d, 0., 1.);
    } else {
        color *= clamp(.5 + box(pixel - vPart.xy, vPart.zw, vShare), 0., 1.);
    }
#ifndef ONLY
    if (vShare < 1.) {
        float turn = atan(vTurn.x, vTurn.y) / 6.2831853;
        if ((turn < 0. ? turn + 1. : turn) > vShare) discard;
    }
#endif
    result = color;
}
)";

constexpr const char* Filling = R"(precision highp float;
in vec4 vColor;
out vec4 result;
void main() { result = vColor; }
)";

struct Gl {
    GLuint programs[4] = {}; // indexed by Painter::Program
    GLuint array = 0, buffer = 0, atlas = 0;
    bool isWarm = false;
} gl;

struct VertexAttribute {
    int count;
    GLenum type;
    GLboolean isNormalized;
    size_t offset;
};

void Start() {
    const std::string version = "#version 300 es\n";
    gl.programs[int(Painter::Program::Fill)] = LinkProgram(Vertex, version + Filling);
    gl.programs[int(Painter::Program::Box)] = LinkProgram(Vertex, version + Format("#define ONLY {}\n", int(PaintQuad::Box)) + Fragment);
    gl.programs[int(Painter::Program::Picture)] = LinkProgram(Vertex, version + Format("#define ONLY {}\n", int(PaintQuad::Picture)) + Fragment);
    gl.programs[int(Painter::Program::Others)] = LinkProgram(Vertex, version + Fragment);
    glGenVertexArrays(1, &gl.array);
    glGenBuffers(1, &gl.buffer);
    gl.isWarm = false;
    glGenTextures(1, &gl.atlas);
    glBindTexture(GL_TEXTURE_2D, gl.atlas);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_R8, Fonts::AtlasSize, Fonts::AtlasSize);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
}

void UploadGlyphs(bool all) {
    Fonts::Rows rows = Fonts::TakeChangedRows();
    if (all) rows = {0, Fonts::AtlasSize - 1};
    if (rows.first > rows.last) return;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.first, Fonts::AtlasSize, rows.last - rows.first + 1, GL_RED, GL_UNSIGNED_BYTE,
                    Fonts::Atlas().data() + size_t(rows.first) * Fonts::AtlasSize);
}

/// Makes the vertex attributes start at a draw call's first rectangle, as OpenGL ES 3.0 has no base instance.
void PointAt(int first) {
    static constexpr VertexAttribute Attributes[] = {{2, GL_FLOAT, 0, offsetof(PaintQuad, corner)},
                                                     {2, GL_FLOAT, 0, offsetof(PaintQuad, right)},
                                                     {2, GL_FLOAT, 0, offsetof(PaintQuad, up)},
                                                     {4, GL_FLOAT, 0, offsetof(PaintQuad, part)},
                                                     {1, GL_FLOAT, 0, offsetof(PaintQuad, fraction)},
                                                     {4, GL_SHORT, 0, offsetof(PaintQuad, clip)},
                                                     {4, GL_UNSIGNED_BYTE, 1, offsetof(PaintQuad, topColor)},
                                                     {4, GL_UNSIGNED_BYTE, 1, offsetof(PaintQuad, bottomColor)},
                                                     {4, GL_UNSIGNED_BYTE, 1, offsetof(PaintQuad, edge)},
                                                     {4, GL_UNSIGNED_BYTE, 0, offsetof(PaintQuad, kind)}};
    GLuint location = 0;
    for (const VertexAttribute& attribute : Attributes) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, attribute.count, attribute.type, attribute.isNormalized, sizeof(PaintQuad),
                              reinterpret_cast<const void*>(size_t(first) * sizeof(PaintQuad) + attribute.offset));
        glVertexAttribDivisor(location++, 1);
    }
}
}

unsigned GlyphAtlasTexture() {
    const bool isNew = !gl.programs[0] || !glIsProgram(gl.programs[0]); // a new OpenGL context doesn't have the old one's programs
    if (isNew) Start();
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, gl.atlas);
    UploadGlyphs(isNew);
    return gl.atlas;
}

/// Draws nothing with each shader program. Some drivers compile a program when it is first used, which would disturb a fight.
static void WarmUp() {
    if (std::exchange(gl.isWarm, true)) return;
    WarmUpVertexArray(0);
    PointAt(0);
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 0, 0);
    for (const GLuint program : gl.programs) {
        glUseProgram(program);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, 1);
    }
    glDisable(GL_SCISSOR_TEST);
}

void SendPaint(const Painter& painter) {
    if (painter.Calls().empty()) return;
    const GLuint atlas = GlyphAtlasTexture();
    for (const GLuint program : gl.programs) {
        glUseProgram(program);
        glUniform2f(glGetUniformLocation(program, "pictureSize"), float(Renderer::Width()), float(Renderer::Height()));
    }
    glBindVertexArray(gl.array);
    glBindBuffer(GL_ARRAY_BUFFER, gl.buffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(painter.Quads().size() * sizeof(PaintQuad)), painter.Quads().data(), GL_STREAM_DRAW);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    WarmUp();
    for (const Painter::Call& call : painter.Calls()) {
        glUseProgram(gl.programs[int(call.program)]);
        glBindTexture(GL_TEXTURE_2D, call.texture ? call.texture : atlas);
        PointAt(call.first);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, call.count);
    }
    glDisable(GL_BLEND);
}
