#include "engine/render/surface.h"

#include <algorithm>

namespace {
/// Returns the number of samples per pixel for anti-aliasing; 0 if the driver doesn't support multisampling. Without this check,
/// some virtual machines would draw nothing.
int Samples() {
    static const int samples = [] {
        GLint most = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        return most > 1 ? std::min(most, 4) : 0;
    }();
    return samples;
}
}

GLuint MakeTexture(GLenum format, int width, int height, int mipmaps) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1 + mipmaps, format, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps > 0 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

void Surface::Resize(int w, int h, bool isMultisampled) {
    if (framebuffer && width == w && height == h) return;
    const int samples = isMultisampled ? Samples() : 0;
    const bool ownsSamples = isMultisampled && !resolvesOnChip;
    if (!framebuffer) {
        glGenFramebuffers(1, &framebuffer);
        if (ownsSamples) glGenRenderbuffers(1, &color);
        glGenRenderbuffers(1, &depth);
    }
    width = w;
    height = h;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    if (ownsSamples) {
        glBindRenderbuffer(GL_RENDERBUFFER, color);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, w, h);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
    } else if (!isMultisampled) { // a texture can't be resized, so this makes a new one
        if (color) glDeleteTextures(1, &color);
        color = MakeTexture(GL_RGBA8, w, h);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
    }
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    if (isMultisampled && !ownsSamples) glRenderbufferStorageMultisampleEXT(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, w, h);
    else glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, w, h);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
}

void Surface::CopyTo(GLuint to, int toWidth, int toHeight) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, width, height, 0, 0, toWidth, toHeight, GL_COLOR_BUFFER_BIT, width == toWidth ? GL_NEAREST : GL_LINEAR);
}

void Surface::BeginMultisampled(int w, int h, GLuint texture) {
    Resize(w, h, true);
    if (!resolvesOnChip) return;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2DMultisampleEXT(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0, Samples());
}

void Surface::EndMultisampled(GLuint to) const {
    if (resolvesOnChip) return;
    CopyTo(to, width, height);
    constexpr GLenum attachment = GL_COLOR_ATTACHMENT0; // the four samples per pixel needn't be written back to memory
    glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &attachment);
}
