#pragma once

#include "engine/core/event.h"
#include "engine/core/math.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

struct SDL_Window;
class Camera;

/// A texture that a camera draws into, to be shown by widgets.
class RenderTarget {
public:
    /// The background is the sky, unless `isTransparent`. With `hasMipmaps`, it can be shown at any size.
    RenderTarget(int width, int height, bool isTransparent = true, bool hasMipmaps = false);
    ~RenderTarget();

    int Width() const { return _width; }
    int Height() const { return _height; }
    unsigned Texture() const { return _texture; } ///< OpenGL texture; 0 until something has been drawn
    bool HasLostContents() const;                 ///< the driver has lost what was drawn into the texture: see `CheckForLostContents`

private:
    friend class Gpu;
    int _width, _height;
    bool _isTransparent, _hasMipmaps;
    unsigned _texture = 0, _framebuffer = 0;
    int _losses = 0; // `Gpu::losses` at the time this was drawn
};

/// Draws the scene once per frame. If it isn't started, all functions still work, but nothing is drawn.
namespace Renderer {
/// Draws into a window made for OpenGL ES 3.0. Returns false if there is no such context.
bool Start(SDL_Window* window);
/// Draws without a window, for screenshots and tests. If `isFullQuality`, uses anti-aliasing and soft shadows, however slow they are.
/// Otherwise there is no anti-aliasing; without a GPU, edges are smoothed and shadows hard, as they are in a window.
bool StartOffscreen(int width, int height, bool isFullQuality = true);
void Stop();
bool IsRunning();
/// While off, only frames requested by `CaptureNextFrame` are drawn. Saves time while no other frames are needed.
void SetDrawing(bool drawing);

int Width();
int Height();
/// What to spend the time on when drawing without a GPU.
enum class Priority {
    Speed, ///< more frames per second, at a lower resolution
    Balance,
    Detail, ///< a higher resolution, with fewer frames per second
};
/// Resolution of the 3D image, as a fraction of the window's width and height, 0.1 to 1. It is lowered further while drawing is too slow.
void SetScale(float scale, Priority priority = Priority::Balance);
float Scale();
void SetShadows(bool shadows);
/// Turns the outlines around dynamic objects on or off.
void SetInk(bool ink);
/// Call in each frame in which something dark covers the whole 3D image: after a second, the image freezes to save time.
void ReportCovered();
/// Call when anything over the 3D image has changed, or the window has lost its content. Without this call, nothing is drawn while the
/// scene stays the same.
void RequestRedraw();
/// Call after the computer has slept or shown a text console: some drivers then lose everything drawn before. If so, the next frame is
/// redrawn completely, and `HasLostContents` is true for each render target until its owner draws it again.
void CheckForLostContents();
/// Sets the function that returns the texture of the glyph atlas, with all requested glyphs in it.
void SetGlyphAtlas(unsigned (*texture)());

/// Fired with the OpenGL context current, after the 3D image and before the frame is shown. The canvas draws then.
Event<>& onOverlay();

/// Calls `callback` with the next frame as it is shown: RGBA, bottom row first. If the renderer isn't running, calls it immediately,
/// without pixels.
void CaptureNextFrame(std::function<void(const std::vector<uint8_t>& pixels, int width, int height)> callback);
/// Saves the next frame as a PNG file, as it is shown. Errors are logged.
void SaveNextFrame(const std::filesystem::path& file);
/// Draws the current state immediately and saves it as a PNG file. In the middle of a frame, some objects may not be updated yet.
/// Returns false if nothing was drawn or the file can't be written.
bool SaveCurrentFrame(const std::filesystem::path& file);
/// Draws the current state immediately and returns its pixels: RGB, top row first.
std::vector<uint8_t> ReadPixels(int& width, int& height);
/// Returns the pixels of a render target: RGBA, top row first. Empty until something has been drawn into it.
std::vector<uint8_t> ReadPixels(const RenderTarget& target, int& width, int& height);
/// Converts the pixels from `CaptureNextFrame` to RGB, top row first.
std::vector<uint8_t> ToRows(const std::vector<uint8_t>& shown, int width, int height);
/// Encodes RGB pixels, top row first, as a PNG file; empty on failure. Can be called on any thread.
std::string ToPng(const std::vector<uint8_t>& rows, int width, int height);

struct Counts {
    int drawCalls = 0;
    int triangles = 0; ///< including those for shadows and outlines
    int shapes = 0;    ///< visible mesh instances
};
/// Returns the counts of the last prepared frame, drawn or not.
Counts LastCounts();
/// Finds what the camera sees and sorts it for drawing: all the work of a frame except the OpenGL calls.
void Prepare(const Camera& camera);
/// Draws into the camera's render target immediately, outside the usual frame.
void DrawNow(Camera& camera);
/// Draws what the camera sees into a new texture of the window's size, to be shown by a `ModelView`.
std::shared_ptr<RenderTarget> RenderToTarget(const Camera& camera);
}
