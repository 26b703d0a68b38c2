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

/// A picture that a camera draws into, to be shown by widgets.
class RenderTarget {
public:
    /// Clear ground when `isClear`, else the sky. One that `shrinks` keeps smaller copies, to be shown at any size.
    RenderTarget(int width, int height, bool isClear = true, bool shrinks = false);
    ~RenderTarget();

    int Width() const { return _width; }
    int Height() const { return _height; }
    unsigned Texture() const { return _texture; } ///< of the graphics library; 0 before it was drawn
    bool IsLost() const;                          ///< what was drawn: see `LookForLosses`

private:
    friend class Gpu;
    int _width, _height;
    bool _isClear, _shrinks;
    unsigned _texture = 0, _frame = 0;
    int _losses = 0; // before it was drawn
};

/// Draws the scene once a frame. Without a start everything works, only nothing is drawn.
namespace Renderer {
/// In a window made for OpenGL ES 3.0. False when there is no such context.
bool Start(SDL_Window* window);
/// Without a window, for pictures and tests. Whole ones have smooth edges and soft shadows, however long that takes; the others are
/// what a player without a graphics processor sees.
bool StartOffscreen(int width, int height, bool isWhole = true);
void Stop();
bool IsRunning();
/// While it is off the scene goes on unseen: whoever only wants one picture waits less.
void SetDrawing(bool drawing);

int Width();
int Height();
/// Share of the pixels' width and height that the 3D picture has, 0.1 to 1.
void SetScale(float scale);
float Scale();
void SetShadows(bool shadows);
/// The lines around what moves.
void SetInk(bool ink);
/// Said in each frame in which something dark lies over the whole 3D picture: after a second it stands still and costs nothing.
void TellCovered();
/// Said when what lies over the 3D picture has changed, or the window has lost what it showed. Where nobody says it and the scene
/// stands still, too, nothing is drawn.
void TellChanged();
/// To be asked once the computer has slept or shown a text console: some drivers keep nothing that was drawn meanwhile. Then the next
/// picture is whole again, and whoever has drawn into a target has to do so anew.
void LookForLosses();
/// Who has the picture of all letters gives its texture, with all letters that were asked for.
void SetLetters(unsigned (*texture)());

/// Raised with the context current, after the 3D picture and before it is shown; the canvas draws then.
Event<>& onOverlay();

/// Hands over the next picture just as it is shown: RGBA, bottom row first. Empty at once when nothing is drawn.
void TakeShown(std::function<void(const std::vector<uint8_t>& pixels, int width, int height)> taker);
/// The same, into a PNG file. A log line tells when nothing is drawn or the file can't be written.
void SaveShown(const std::filesystem::path& file);
/// What is to be seen right now, as PNG: between frames the last picture, within one something half done. False when nothing was
/// drawn or the file can't be written.
bool SavePicture(const std::filesystem::path& file);
std::vector<uint8_t> ReadPicture(int& width, int& height);                             ///< RGB, top row first
std::vector<uint8_t> ReadPicture(const RenderTarget& target, int& width, int& height); ///< RGBA; empty before it was drawn
/// Such rows of what was handed over as it was shown.
std::vector<uint8_t> ToRows(const std::vector<uint8_t>& shown, int width, int height);
/// The file that such a picture makes; empty when it can't be. For any thread.
std::string ToPng(const std::vector<uint8_t>& rows, int width, int height);

struct Counts {
    int drawCalls = 0;
    int triangles = 0; ///< those drawn for shadows and ink as well
    int shapes = 0;
};
/// Of the last prepared picture, drawn or not.
Counts LastCounts();
/// Finds what the camera sees and sorts it for drawing: all work of a frame but the calls of the graphics library.
void Prepare(const Camera& camera);
/// Draws at once into the camera's target, outside the frame.
void DrawNow(Camera& camera);
/// What the camera sees now, as large as the screen, to be kept and shown by a `ModelView`.
std::shared_ptr<RenderTarget> TakePicture(const Camera& camera);
}
