#pragma once

#include "engine/render/gpu_meshes.h"
#include "engine/render/program.h"
#include "engine/render/render_list.h"
#include "engine/render/shadow_map.h"

#include <string>

struct Heavens;
struct PictureEffect;

/// Draws what a camera sees, as the render list has it, with the programs and buffers of one context.
class ScenePainter {
public:
    /// With the context current. Without a graphics processor it draws with less light, unless the picture has to be whole.
    void Start(bool isSoftware, bool isWhole);
    /// The context is gone, and all that lay in it.
    void Stop();

    /// Into that frame. The list was built for that camera. Clear ground when `isClear`, else the sky.
    void Draw(const Camera& camera, GLuint frame, int width, int height, bool isClear);
    /// Brings a finished picture to the screen.
    void ShowWith(const PictureEffect& effect, GLuint picture, int width, int height);
    /// What was drawn for later pictures is lost.
    void ForgetShadows();
    /// After each picture.
    void DropUnused() { _meshes.DropUnused(); }

    bool hasShadows = true, hasInk = true;
    unsigned (*letters)() = nullptr; ///< the texture of all letters

private:
    /// What all programs need to know of one picture.
    struct View {
        const Camera& camera;
        const Place& place;
        ShadowMap& shadows;
        Vec3 focus;
        Mat4 clip;
        float line; ///< half as wide as the ink, in the camera's distance
        int width, height;
        bool isShaded;
    };
    static Program Make(const char* vertex, const std::string& fragment);
    void MakeMarks();
    void MakeRibbons();

    // In this order
    View Aim(const Camera& camera, int width, int height);
    void DrawShadows(const View& view, const RenderList& list);
    void DrawSolids(const View& view, const RenderList& list);
    void DrawInk(const View& view, const RenderList& list);
    void DrawSky(const View& view);
    void DrawSeeThrough(const View& view, const RenderList& list);

    void SetLight(Program& program, const View& view);
    void SetOpening(Program& program, const View& view);
    void SetHeavens(const Camera& camera, const Heavens& heavens, float sunYaw);
    void DrawBatch(const Batch& batch, const MeshData& data, int copies);
    void DrawOutline(std::span<const Batch> subject, const View& view);
    void DrawRibbons(std::span<const RibbonVertex> corners);
    void DrawMarks(const RenderList& list, bool below);
    void WarmUp(const RenderList& list, const View& view);

    bool _isSoftware = false, _isWarm = false;
    unsigned _calls = 0;
    Program _solid[2], _opened[2], _ground[2], _water[2]; // without and with shadows
    Program _ink, _depth, _mark, _ribbon, _sky, _heavens, _effect;
    GLuint _instances = 0, _nothing = 0, _markArray = 0, _marks = 0, _ribbonArray = 0, _ribbons = 0;
    ShadowMap _shadowMaps[2][2]; // of the screen and of targets, coarse and fine
    GpuMeshes _meshes;
};
