#pragma once

#include <epoxy/gl.h>

/// Creates a texture with linear filtering, clamped at its edges, and leaves it bound. `mipmaps` is the number of smaller versions, in
/// addition to the full size.
GLuint MakeTexture(GLenum format, int width, int height, int mipmaps = 0);

/// A framebuffer with color and depth.
struct Surface {
    GLuint framebuffer = 0, color = 0, depth = 0;
    int width = 0, height = 0;

    /// Resizes the framebuffer, without multisampling. `color` is then a texture, so that effects can read it.
    void Resize(int w, int h) { Resize(w, h, false); }
    void CopyTo(GLuint to, int toWidth, int toHeight) const;

    /// Starts drawing with four samples per pixel. Some GPUs resolve them on the chip and write only the result into `texture`; on
    /// others, `EndMultisampled` copies the result to the framebuffer of that texture.
    void BeginMultisampled(int w, int h, GLuint texture);
    void EndMultisampled(GLuint to) const;
    static inline bool resolvesOnChip = false;

private:
    void Resize(int w, int h, bool isMultisampled);
};
