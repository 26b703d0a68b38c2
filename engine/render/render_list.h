#pragma once

#include "engine/render/marks.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/renderer.h"

#include <array>
#include <span>
#include <vector>

class Camera;

/// One instance of a mesh, in the layout that the shaders read.
struct Instance {
    float rows[12];
    float tint[4];
    float rim[4];  // rim light, flash
    float misc[4]; // index of the light set, glow, outline color; for sorting only: distance from the camera to the instance's far end
};

/// Instances of one mesh that are drawn together: first those in view, then those that only cast a shadow.
struct Batch {
    const MeshData* mesh;
    int first;
    int visibleCount, count;
    bool hasInk, castsShadow;
    bool isStatic;                  ///< its shadow can be cached
    int triangles, shadowTriangles; ///< per instance; stored for `Count`, since the mesh may be destroyed by then
    float sortDepth;                ///< distance from the camera to the far end of the nearest instance
};

struct RibbonVertex {
    Vec3 position;
    float color[4]; // premultiplied; alpha 0 blends additively
};

struct MarkInstance {
    float center[3], right[3], up[3], color[4], shape[2];
    float part[4]; // for glyphs: rectangle in the glyph atlas
};

/// Everything that a camera sees, sorted for drawing. Reuses its memory from frame to frame.
class RenderList {
public:
    static RenderList& Get();

    void Build(const Camera& camera);
    /// How an instance of a mesh is drawn.
    struct Role {
        bool hasInk = false, castsShadow = false;
        bool isMover = false;  ///< lit as a dynamic object
        bool isSeen = true;    ///< false: only its shadow is visible
        bool isStatic = false; ///< its shadow can be cached
    };
    /// Adds an instance of a mesh for this frame only, for example a particle.
    void Add(const MeshData& mesh, const Mat4& transform, const MeshMaterial& material, Role role);
    void Add(const Mark& mark);
    /// Adds a glyph of a text; `part` is its left, lower, right and upper edge in the glyph atlas. Sorted by `order`, together with
    /// the flat shapes (`Mark`).
    void AddGlyph(Vec3 center, Vec3 right, Vec3 up, const Color& color, const std::array<float, 4>& part, int order);
    /// Adds a ribbon along points, the newest last. Fades out over `length` units behind the newest point; 0: doesn't fade.
    void AddRibbon(std::span<const Vec3> points, float width, const Color& color, float length, bool adds, bool isFlat);
    void AddBeam(std::span<const Vec3> points, const LineRenderer& line);

    std::span<const Instance> Instances() const { return _instances; }
    std::span<const Batch> Batches() const { return _batches; }
    std::span<const MarkInstance> Marks() const { return _marks; }
    /// Number of marks (flat shapes and glyphs) that are drawn below ribbons: those of order 0 or less.
    size_t MarksBelow() const { return _marksBelow; }
    std::span<const RibbonVertex> Ribbons() const { return _ribbons; } // three vertices per triangle
    /// The meshes of the camera's subject, to outline it where something covers it. Empty while no moving object covers its center.
    std::span<const Batch> Subject() const { return _subject; }
    /// Returns the number of draw calls, triangles and shapes.
    Renderer::Counts Count(bool shadows, bool ink) const;

    // Enabled components
    std::vector<MeshRenderer*> meshes;
    std::vector<GroundMark*> groundMarks;
    std::vector<Trail*> trails;
    std::vector<LineRenderer*> lines;

    using Contributor = void (*)(RenderList&, const Camera&);
    /// Registers a function that `Build` calls, to add shapes that have no component of their own. Registering it again has no effect.
    void AddContributor(Contributor contributor);

private:
    void SetView(const Camera& camera);
    void PutMark(Vec3 center, Vec3 right, Vec3 up, const Color& color, bool adds, Vec2 shape, int order);
    void AddMarks(uint32_t layers);
    void AddTrail(const Trail& trail);
    void Sort();
    void SortBatches();
    void AddSubject();
    bool MayCover(const MeshRenderer& renderer) const;

    std::vector<Contributor> _contributors;
    Vec3 _eye, _right, _up, _focus;
    float _planes[6][4] = {};
    float _shadowReach = 0, _staticReach = 0;     // distances from `_focus` within which dynamic and static objects cast shadows
    const Transform* _subjectTransform = nullptr; // the camera's subject
    Vec3 _towardsCamera;                          // from the subject to the camera
    bool _isCovered = false;                      // by a moving object
    std::vector<uint64_t> _order, _markOrder;     // sort keys, with indices into the unsorted lists below
    std::vector<const MeshData*> _unsortedMeshes;
    std::vector<Instance> _unsorted, _instances;
    std::vector<Batch> _batches, _subject;
    std::vector<const MeshRenderer*> _parts; // the subject's meshes
    std::vector<MarkInstance> _unsortedMarks, _marks;
    size_t _marksBelow = 0;
    std::vector<RibbonVertex> _ribbons;
    std::vector<Vec3> _points;
};
