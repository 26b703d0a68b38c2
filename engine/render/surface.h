#pragma once

#include <epoxy/gl.h>

/// A texture that is smoothed when it is stretched and ends at its rim. It stays bound.
GLuint MakeTexture(GLenum format, int width, int height, int copies = 0);

/// What is drawn into: colour and depth.
struct Surface {
    GLuint frame = 0, color = 0, depth = 0;
    int width = 0, height = 0;

    /// One sample a pixel; `color` is a texture, since effects read it.
    void Resize(int w, int h) { Resize(w, h, false); }
    void CopyTo(GLuint to, int toWidth, int toHeight) const;

    /// Four samples a pixel, of which only the finished picture counts: phones keep them on their chip and write just that into
    /// `texture`, others copy it to the frame that holds it.
    void BeginSmooth(int w, int h, GLuint texture);
    void EndSmooth(GLuint to) const;
    static inline bool resolvesItself = false; ///< on such a phone

private:
    void Resize(int w, int h, bool isSmooth);
};
