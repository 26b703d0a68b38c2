#include "engine/core/log.h"
#include "engine/render/adaptive_quality.h"
#include "engine/render/camera.h"
#include "engine/render/frame_snapshot.h"
#include "engine/render/gpu_timer.h"
#include "engine/render/render_list.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_painter.h"
#include "engine/render/surface.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <optional>
#include <string_view>
#include <utility>

/// The OpenGL context with its window, visible or offscreen, and the frames drawn into it.
class Gpu {
public:
    static Gpu& Get() {
        static Gpu& gpu = *new Gpu();
        return gpu;
    }

    bool Start(SDL_Window* window) {
        _window = window;
        _context = SDL_GL_CreateContext(window);
        if (!_context) {
            Log::Error("There is no OpenGL ES 3.0 ({}): put LIBGL_ALWAYS_SOFTWARE=1 before the command to draw with the processor", SDL_GetError());
            return false;
        }
        SDL_GL_SetSwapInterval(1);
        // The shaders' output is sRGB already. Some drivers provide an sRGB window, which would convert it again.
        if (epoxy_has_gl_extension("GL_EXT_sRGB_write_control")) glDisable(GL_FRAMEBUFFER_SRGB_EXT);
        GLint samples = 0; // above 1 if the driver forces anti-aliasing on all windows, which rules out blitting to them
        glGetIntegerv(GL_SAMPLES, &samples);
        _mustPaint = samples > 1;
        const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
        _isSoftware = name.find("llvmpipe") != name.npos || name.find("softpipe") != name.npos || name.find("SwiftShader") != name.npos;
        painter.Start(_isSoftware, _isFullQuality);
        DrawSample();
        _gpuTimer.isSupported = !_isSoftware && epoxy_has_gl_extension("GL_EXT_disjoint_timer_query");
        const bool isOnVulkan = name.find("zink") != name.npos; // Zink can't resolve into a texture with mipmaps
        Surface::resolvesOnChip = !_isSoftware && !isOnVulkan && epoxy_has_gl_extension("GL_EXT_multisampled_render_to_texture");
        if (!_ownsWindow) {
            SDL_DisplayMode display{};
            SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window)), &display);
            _quality = _isSoftware ? ForSoftware() : AdaptiveQuality(0, display.refresh_rate > 0 ? display.refresh_rate : 60);
        }
        running = mustShow = true;
        return true;
    }

    void Stop() {
        if (!running) return;
        running = false;
        drawing = true;
        painter.Stop();
        SDL_GL_DeleteContext(_context);
        if (_ownsWindow) SDL_DestroyWindow(_window);
        _window = nullptr;
        _pictures = {};
        _multisampled = {};
        _targetSurface = {};
        _sample = {};
        _ownsWindow = _isFullQuality = false;
        _quality = {};
        _gpuTimer = {};
        _coveredSince = 0;
        _calmSince = 0;
        _isRefined = false;
        frameCallbacks.clear();
        width = height = 0;
    }

    /// Reads the window's size, which the player may have changed. Once per frame, so that layout and drawing agree.
    void Measure() {
        if (running) SDL_GL_GetDrawableSize(_window, &width, &height);
    }

    /// Draws a frame. In a player's window, also adapts the quality to the time it took; offscreen, the quality is fixed.
    void DrawInTime() {
        using Seconds = std::chrono::duration<float>;
        const auto begin = std::chrono::steady_clock::now();
        DrawFrame();
        const auto end = std::chrono::steady_clock::now();
        const float frame = Seconds(end - std::exchange(_lastShown, end)).count();
        if (_ownsWindow) return;
        if (_isUnchanged || _isRefined) _quality.Rest(frame);
        else _quality.Judge(Seconds(end - begin).count(), frame, _gpuTimer.Seconds());
    }

    /// Draws the scene's image. If `part` is given, the image has this size already, and the rest of it is kept.
    void DrawScene(const Camera& camera, int w, int h, const std::optional<Rect>& part = {}) {
        const bool isSmoothed = _isSoftware && !_isFullQuality; // much faster than anti-aliasing, so even slow computers keep smooth edges
        const bool isAntiAliased = !isSmoothed && _quality.IsAntiAliased();
        auto& [smooth, jagged] = _pictures[_isRefined];
        smooth.Resize(w, h);
        _gpuTimer.Begin();
        if (isAntiAliased) _multisampled.BeginMultisampled(w, h, smooth.color);
        if (isSmoothed) jagged.Resize(w, h);
        const Surface& drawn = isAntiAliased ? _multisampled : isSmoothed ? jagged : smooth;
        painter.Draw(camera, drawn.framebuffer, w, h, false, part);
        if (isAntiAliased) _multisampled.EndMultisampled(smooth.framebuffer);
        if (isSmoothed) painter.Smooth(jagged.color, smooth.framebuffer, w, h, part);
        _gpuTimer.End();
    }

    void DrawFrame() {
        if (!running) return;
        if (width <= 0 || height <= 0) return;
        Camera* camera = Camera::Main();
        const float fraction = _quality.Scale(scale);
        const int w = std::max(1, int(float(width) * fraction)), h = std::max(1, int(float(height) * fraction));
        _isUnchanged = IsUnchanged(camera, w, h);
        constexpr float Most = 0.6f; // of the window: drawing this much in full resolution takes little longer than all of it in the lowest one
        const bool isCalm = _isUnchanged || (_changedPart && _changedPart->width * _changedPart->height < Most * float(width * height));
        if (!isCalm) _calmSince = Time::RealNow();
        const bool isCaptureRequested = wantsPixels || !frameCallbacks.empty(), hasEffect = camera && camera->effect;
        const bool refines = camera && isCalm && !_isRefined && _isSoftware && !_ownsWindow && Time::RealNow() - _calmSince > 0.5;
        // Returns if the window shows this frame already. With an effect, every frame differs, since its grain moves.
        if (_isUnchanged && !refines && !mustShow && !hasEffect && !isCaptureRequested) return;
        mustShow = hasEffect;
        _isRefined = refines || (_isRefined && isCalm);
        if (camera) {
            if (refines) { // there is time now for full resolution: from here on, only what changes is drawn
                RenderList::Get().Build(*camera);
                _snapshot.IsSame(*camera, painter.hasShadows, painter.hasInk); // a covered scene may have changed since it was last drawn
                DrawScene(*camera, width, height);
            } else if (!_isUnchanged) {
                if (_isRefined) DrawScene(*camera, width, height, _changedPart);
                else DrawScene(*camera, w, h);
            }
            Finish(*camera);
        } else {
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
            glClearColor(0, 0, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, width, height);
        Renderer::onOverlay()();
        if (isCaptureRequested) ReadBack();
        SDL_GL_SwapWindow(_window);
        for (const auto& callback : std::exchange(frameCallbacks, {})) callback(picture, width, height);
        if (!_isUnchanged) painter.DropUnused();
    }

    void DrawTarget(const Camera& camera, RenderTarget& target) {
        if (!running) return;
        mustShow = true; // a widget may show this render target, so the window has to be redrawn
        target._losses = losses;
        if (!target._framebuffer) {
            const int mipmaps = target._hasMipmaps ? int(std::log2(std::max(target._width, target._height))) : 0;
            target._texture = MakeTexture(GL_RGBA8, target._width, target._height, mipmaps);
            glGenFramebuffers(1, &target._framebuffer);
            glBindFramebuffer(GL_FRAMEBUFFER, target._framebuffer);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target._texture, 0);
        }
        _targetSurface.BeginMultisampled(target._width, target._height, target._texture);
        RenderList::Get().Build(camera);
        painter.Draw(camera, _targetSurface.framebuffer, target._width, target._height, target._isTransparent);
        _targetSurface.EndMultisampled(target._framebuffer);
        if (target._hasMipmaps) {
            glBindTexture(GL_TEXTURE_2D, target._texture);
            glGenerateMipmap(GL_TEXTURE_2D);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }

    static void Free(RenderTarget& target) {
        if (!Get().running) return;
        if (target._framebuffer) glDeleteFramebuffers(1, &target._framebuffer);
        if (target._texture) glDeleteTextures(1, &target._texture);
    }

    void ReadBack() {
        picture.resize(size_t(width) * size_t(height) * 4);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.data());
        wantsPixels = false;
    }

    std::vector<uint8_t> Read(const RenderTarget& target) const {
        if (!running || !target._framebuffer) return {};
        const auto row = ptrdiff_t(target._width) * 4;
        std::vector<uint8_t> pixels(size_t(row) * size_t(target._height));
        glBindFramebuffer(GL_FRAMEBUFFER, target._framebuffer);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        glReadPixels(0, 0, target._width, target._height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        for (auto low = pixels.begin(), high = pixels.end() - row; low < high; low += row, high -= row) std::swap_ranges(low, low + row, high);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        return pixels;
    }

    void CheckForLostContents() {
        if (!running) return;
        std::array<uint8_t, 4> pixel{};
        glBindFramebuffer(GL_FRAMEBUFFER, _sample.framebuffer);
        glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
        if (pixel == std::array<uint8_t, 4>{0, 255, 255, 0}) return;
        DrawSample();
        ++losses;
        painter.ForgetShadows();
        _snapshot = {};
        isChanged = mustShow = true;
    }

    void SetPriority(Renderer::Priority priority) {
        if (std::exchange(_priority, priority) != priority && _isSoftware && !_ownsWindow) _quality = ForSoftware();
    }

    void OwnWindow(bool isFullQuality) {
        _ownsWindow = true;
        _isFullQuality = isFullQuality;
        _quality = AdaptiveQuality(isFullQuality ? 0 : 1);
    }

    ScenePainter painter;
    bool running = false, wantsPixels = false;
    bool isCovered = false, isChanged = false; // scene covered or changed since last frame
    bool mustShow = true;                      // the window's content is out of date
    bool drawing = true;
    float scale = 1;
    int losses = 0; // number of times that GPU memory was lost
    int width = 0, height = 0;
    std::vector<uint8_t> picture;
    std::vector<std::function<void(const std::vector<uint8_t>&, int, int)>> frameCallbacks; ///< waiting for the next frame's pixels

private:
    /// Returns the quality to start with when drawing in software. The more pictures per second it aims for, the coarser they get.
    AdaptiveQuality ForSoftware() const {
        using enum Renderer::Priority;
        return {size_t(_priority == Detail ? 2 : 3), _priority == Speed ? 60 : _priority == Balance ? 40 : 30, true};
    }

    /// Fills a small surface with a color that `CheckForLostContents` can recognize.
    void DrawSample() {
        _sample.Resize(16, 16);
        glBindFramebuffer(GL_FRAMEBUFFER, _sample.framebuffer);
        glClearColor(0, 1, 1, 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }

    /// Whether the last image of the scene can be reused: something has covered it for a second, or the camera's view hasn't changed.
    bool IsUnchanged(Camera* camera, int w, int h) {
        _changedPart.reset();
        if (!std::exchange(isCovered, false) && !wantsPixels) _coveredSince = Time::RealNow();
        if (std::exchange(_isEmpty, !camera) != !camera) mustShow = true;
        if (!camera) return true;
        const Surface& last = _pictures[_isRefined].smooth;
        const bool isSameSize = last.width == (_isRefined ? width : w) && last.height == (_isRefined ? height : h);
        const bool isSame = isSameSize && camera == _lastCamera;
        _lastCamera = camera;
        if (isSame && Time::RealNow() - _coveredSince > 1 && !std::exchange(isChanged, false)) return true;
        RenderList::Get().Build(*camera);
        if (_snapshot.IsSame(*camera, painter.hasShadows, painter.hasInk)) return isSameSize;
        if (_isSoftware && !_ownsWindow && isSameSize) _changedPart = _snapshot.ChangedPart(*camera);
        return false;
    }

    /// Copies the scene's image to the window, with the camera's effect.
    void Finish(const Camera& camera) {
        const Surface& scene = _pictures[_isRefined].smooth;
        if (camera.effect || _mustPaint) painter.Present(camera.effect.value_or(PostProcessing()), scene.color, width, height);
        else scene.CopyTo(0, width, height);
    }

    SDL_Window* _window = nullptr;
    SDL_GLContext _context = nullptr;
    bool _ownsWindow = false, _isFullQuality = false, _isSoftware = false;
    bool _mustPaint = false; // the window is multisampled: draw the image onto it instead of blitting
    AdaptiveQuality _quality;
    Renderer::Priority _priority = Renderer::Priority::Balance;
    GpuTimer _gpuTimer;
    FrameSnapshot _snapshot;
    bool _isUnchanged = false;
    double _calmSince = 0;            // real time since when the scene has changed little or not at all
    bool _isRefined = false;          // the scene's image has full resolution
    std::optional<Rect> _changedPart; // of the window; only known without a GPU
    double _coveredSince = 0;         // real time of the last frame in which nothing covered the scene
    Ref<Camera> _lastCamera;
    bool _isEmpty = false; // there is no camera
    std::chrono::steady_clock::time_point _lastShown;
    struct Picture {
        Surface smooth, jagged; // `jagged`: before its edges are smoothed
    };
    std::array<Picture, 2> _pictures; // the scene's image, [1] in full resolution; both are kept, since making new ones is slow
    Surface _multisampled, _targetSurface, _sample;
};

RenderTarget::RenderTarget(int width, int height, bool isTransparent, bool hasMipmaps)
    : _width(width), _height(height), _isTransparent(isTransparent), _hasMipmaps(hasMipmaps) {}
RenderTarget::~RenderTarget() { Gpu::Free(*this); }
bool RenderTarget::HasLostContents() const { return _texture && _losses != Gpu::Get().losses; }

namespace Renderer {
bool Start(SDL_Window* window) {
    if (!Gpu::Get().Start(window)) return false;
    Frame::AddCallback(Frame::Stage::Draw, [] {
        if (Gpu::Get().drawing || !Gpu::Get().frameCallbacks.empty()) Gpu::Get().DrawInTime();
    });
    Frame::AddCallback(Frame::Stage::Input, [] { Gpu::Get().Measure(); });
    Gpu::Get().Measure();
    return true;
}

void SetDrawing(bool drawing) { Gpu::Get().drawing = drawing; }

bool StartOffscreen(int width, int height, bool isFullQuality) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Log::Error("There is no way to draw without a display: {}", SDL_GetError());
        return false;
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, width, height, SDL_WINDOW_OPENGL);
    if (!window) {
        Log::Error("There is no way to draw without a display: {}", SDL_GetError());
        return false;
    }
    Gpu::Get().OwnWindow(isFullQuality);
    return Start(window);
}

void Stop() { Gpu::Get().Stop(); }
bool IsRunning() { return Gpu::Get().running; }
int Width() { return Gpu::Get().width ? Gpu::Get().width : 1920; }
int Height() { return Gpu::Get().height ? Gpu::Get().height : 1080; }
void SetScale(float scale, Priority priority) {
    Gpu::Get().scale = std::clamp(scale, 0.1f, 1.0f);
    Gpu::Get().SetPriority(priority);
}
float Scale() { return Gpu::Get().scale; }
void SetShadows(bool shadows) {
    Gpu::Get().painter.hasShadows = shadows;
    Gpu::Get().isChanged = true;
}
void SetInk(bool ink) {
    Gpu::Get().painter.hasInk = ink;
    Gpu::Get().isChanged = true;
}
void ReportCovered() { Gpu::Get().isCovered = true; }
void RequestRedraw() { Gpu::Get().mustShow = true; }
void CheckForLostContents() { Gpu::Get().CheckForLostContents(); }
void SetGlyphAtlas(unsigned (*texture)()) { Gpu::Get().painter.glyphAtlas = texture; }

Event<>& onOverlay() {
    static Event<> event;
    return event;
}

void CaptureNextFrame(std::function<void(const std::vector<uint8_t>& pixels, int width, int height)> callback) {
    if (IsRunning()) Gpu::Get().frameCallbacks.push_back(std::move(callback));
    else callback({}, 0, 0);
}

std::vector<uint8_t> ReadPixels(int& width, int& height) {
    Gpu& gpu = Gpu::Get();
    width = height = 0;
    if (!gpu.running) return {};
    gpu.wantsPixels = true;
    gpu.DrawFrame();
    width = gpu.width;
    height = gpu.height;
    return ToRows(gpu.picture, width, height);
}

std::vector<uint8_t> ReadPixels(const RenderTarget& target, int& width, int& height) {
    width = target.Width();
    height = target.Height();
    return Gpu::Get().Read(target);
}

Counts LastCounts() { return RenderList::Get().Count(Gpu::Get().painter.hasShadows, Gpu::Get().painter.hasInk); }
void Prepare(const Camera& camera) { RenderList::Get().Build(camera); }
void DrawNow(Camera& camera) {
    if (camera.Target()) Gpu::Get().DrawTarget(camera, *camera.Target());
}

std::shared_ptr<RenderTarget> RenderToTarget(const Camera& camera) {
    auto picture = std::make_shared<RenderTarget>(Width(), Height(), false);
    Gpu::Get().DrawTarget(camera, *picture);
    return picture;
}
}
