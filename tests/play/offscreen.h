#pragma once

#include "engine/render/renderer.h"

#include <gtest/gtest.h>

#include <vector>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

/// Renders with OpenGL, without a display, as long as this object exists.
class Offscreen {
public:
    Offscreen(int width, int height, bool isFullQuality = true) { EXPECT_TRUE(Renderer::StartOffscreen(width, height, isFullQuality)); }
    ~Offscreen() { Renderer::Stop(); }
    Offscreen(const Offscreen&) = delete;
    Offscreen& operator=(const Offscreen&) = delete;

private:
#ifdef __SANITIZE_ADDRESS__
    __lsan::ScopedDisabler _driversLoseMemory;
#endif
};

/// Draws the current frame and holds its pixels.
class Pixels {
public:
    Pixels() : _bytes(Renderer::ReadPixels(_width, _height)) {}

    /// Returns the color as 0xRRGGBB. The origin is the lower left corner.
    uint32_t At(int x, int y) const {
        const uint8_t* pixel = &_bytes.at((size_t(_height - 1 - y) * size_t(_width) + size_t(x)) * 3);
        return uint32_t(pixel[0]) << 16 | uint32_t(pixel[1]) << 8 | pixel[2];
    }

private:
    int _width = 0, _height = 0;
    std::vector<uint8_t> _bytes;
};
