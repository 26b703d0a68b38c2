#pragma once

#include "engine/render/marks.h"
#include "engine/render/mesh_renderer.h"

#include <span>
#include <vector>

class Camera;

/// One copy of a mesh as the graphics processor takes it.
struct Instance {
    float rows[12];
    float tint[4];
    float rim[4];  // and flash
    float misc[4]; // light set, glow, ink, unused
};

struct Batch {
    const MeshData* mesh;
    int first, count;
    bool hasInk, castsShadow;
};

struct RibbonVertex {
    Vec3 position;
    float color[4]; // premultiplied; opacity 0 adds
};

struct MarkInstance {
    float center[3], right[3], up[3], color[4], shape[2];
};

/// Everything that a camera sees, sorted for drawing. Keeps its memory from frame to frame.
class RenderList {
public:
    static RenderList& Get();

    void Build(const Camera& camera);
    /// Adds a copy of a mesh for this picture only; particles do.
    void Add(const Mesh& mesh, const Mat4& place, const MeshLook& look, bool hasInk, bool isMover);
    void Add(const Mark& mark);

    std::span<const Instance> Instances() const { return _instances; }
    std::span<const Batch> Batches() const { return _batches; }
    std::span<const MarkInstance> Marks() const { return _marks; }
    /// How many of them lie below ribbons: those of order 0 or less.
    size_t MarksBelow() const { return _marksBelow; }
    std::span<const RibbonVertex> Ribbons() const { return _ribbons; } // triangles

    // Who takes part
    std::vector<MeshRenderer*> meshes;
    std::vector<GroundMark*> groundMarks;
    std::vector<Trail*> trails;
    std::vector<LineRenderer*> lines;
    /// Called while a picture is put together, to add what isn't a component of its own.
    std::vector<void (*)(RenderList&, const Camera&)> contributors;

private:
    friend class MeshRenderer;
    struct Visible {
        const MeshData* mesh;
        uint32_t flags;
        uint32_t index;
    };

    void Put(const MeshData* mesh, const Mat4& place, const MeshLook& look, bool hasInk, bool castsShadow, bool isMover);
    void AddRibbon(std::span<const Vec3> points, float width, const Color& color, float length, bool adds, bool isFlat, Vec3 eye);

    Vec3 _eye, _right, _up;
    float _planes[6][4] = {};
    float _shadowReach = 0;
    Vec3 _focus;
    std::vector<Visible> _visible;
    std::vector<Instance> _unsorted, _instances;
    std::vector<Batch> _batches;
    std::vector<std::pair<int, MarkInstance>> _markOrder;
    std::vector<MarkInstance> _marks;
    size_t _marksBelow = 0;
    std::vector<RibbonVertex> _ribbons;
};
