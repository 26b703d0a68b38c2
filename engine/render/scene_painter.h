#pragma once

#include "engine/render/gpu_meshes.h"
#include "engine/render/program.h"
#include "engine/render/render_list.h"
#include "engine/render/shadow_map.h"

#include <optional>
#include <string>

struct Heavens;
struct PostProcessing;

/// Draws the render list of a camera, with the shader programs and buffers of one OpenGL context.
class ScenePainter {
public:
    /// Needs a current context. When drawing in software, shadows are simplified unless `isFullQuality`.
    void Start(bool isSoftware, bool isFullQuality);
    /// Call when the OpenGL context is deleted, along with everything in it.
    void Stop();

    /// Draws into `framebuffer`. The render list must have been built for this camera. The background is the sky, unless
    /// `isTransparent`. If `part` is given, in pixels, the rest of the framebuffer is kept.
    void Draw(const Camera& camera, GLuint framebuffer, int width, int height, bool isTransparent, const std::optional<Rect>& part = {});
    /// Draws an image, or only `part` of it, into a framebuffer of the same size, with smoother edges.
    void Smooth(GLuint picture, GLuint framebuffer, int width, int height, const std::optional<Rect>& part = {});
    /// Draws a finished image onto the window, with an effect.
    void Present(const PostProcessing& effect, GLuint picture, int width, int height);
    /// Call when the driver has lost the cached shadows.
    void ForgetShadows();
    /// Call after each frame that was drawn: frees the GPU memory of meshes that haven't been drawn for a while.
    void DropUnused() { _meshes.DropUnused(); }

    bool hasShadows = true, hasInk = true;
    unsigned (*glyphAtlas)() = nullptr; ///< returns the texture of the glyph atlas

private:
    /// Data of a frame that all shader programs need.
    struct View {
        const Camera& camera;
        const Place& place;
        ShadowMap& shadows;
        Vec3 focus;
        Mat4 clip;
        float line; ///< outline width per unit of distance from the camera
        int width, height;
        bool isShaded;
    };
    static Program Make(const char* vertex, const std::string& fragment);
    void MakeMarks();
    void MakeRibbons();

    // Steps of `Draw`, in this order
    View Aim(const Camera& camera, int width, int height);
    void DrawShadows(const View& view, const RenderList& list);
    void DrawSolids(const View& view, const RenderList& list);
    void DrawInk(const View& view, const RenderList& list);
    void DrawSky(const View& view);
    void DrawTransparent(const View& view, const RenderList& list);

    void SetLight(Program& program, const View& view);
    void SetCutaway(Program& program, const View& view);
    void SetHeavens(const Camera& camera, const Heavens& heavens, float sunYaw);
    void DrawBatch(const Batch& batch, const MeshData& data, int instanceCount);
    void DrawOutline(std::span<const Batch> subject, const View& view);
    void DrawRibbons(std::span<const RibbonVertex> vertices);
    void DrawMarks(const RenderList& list, bool below);
    void WarmUp(const RenderList& list, const View& view);
    static void Clip(const std::optional<Rect>& part);
    void BeginCopy(const Program& program, GLuint picture, GLuint framebuffer, int width, int height);

    bool _isSoftware = false, _isWarm = false;
    unsigned _calls = 0;
    Program _solid[2], _cutaway[2], _ground[2], _water[2]; // without and with shadows
    Program _ink, _depth, _mark, _ribbon, _sky, _heavens, _smooth, _effect;
    GLuint _instances = 0, _emptyArray = 0, _markArray = 0, _marks = 0, _ribbonArray = 0, _ribbons = 0;
    ShadowMap _shadowMaps[2][2]; // first index: for the window, for render targets; second: coarse, fine
    GpuMeshes _meshes;
};
