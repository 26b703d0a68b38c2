#pragma once

#include "engine/render/marks.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/renderer.h"

#include <array>
#include <span>
#include <vector>

class Camera;

/// One copy of a mesh as the graphics processor takes it.
struct Instance {
    float rows[12];
    float tint[4];
    float rim[4];  // and flash
    float misc[4]; // light set, glow, colour of the ink; how far from the camera it ends, for sorting only
};

/// Copies of one mesh that are drawn together. First those that the camera sees, then those that only throw a shadow.
struct Batch {
    const MeshData* mesh;
    int first;
    int seen, all;
    bool hasInk, castsShadow;
    bool stands;                    ///< so that its shadow may be kept
    int triangles, shadowTriangles; ///< of one copy, for who counts them when the mesh may be gone
    float end;                      ///< how far from the camera the nearest copy ends
};

struct RibbonVertex {
    Vec3 position;
    float color[4]; // premultiplied; opacity 0 adds
};

struct MarkInstance {
    float center[3], right[3], up[3], color[4], shape[2];
    float part[4]; // of a letter: of the picture of all letters
};

/// Everything that a camera sees, sorted for drawing. Keeps its memory from frame to frame.
class RenderList {
public:
    static RenderList& Get();

    void Build(const Camera& camera);
    /// What a copy of a mesh does in the picture.
    struct Role {
        bool hasInk = false, castsShadow = false;
        bool isMover = false; ///< takes the light for what moves
        bool isSeen = true;   ///< else only its shadow is
        bool stands = false;  ///< so that its shadow may be kept
    };
    /// Adds a copy of a mesh for this picture only; particles do.
    void Add(const MeshData& mesh, const Mat4& place, const MeshLook& look, Role role);
    void Add(const Mark& mark);
    /// `part` is left, lower, right and upper edge on the picture of all letters. Moves up by `order` with the marks.
    void AddLetter(Vec3 center, Vec3 right, Vec3 up, const Color& color, const std::array<float, 4>& part, int order);
    /// A band along the points, the newest last, that fades over `length` units if that is above 0.
    void AddRibbon(std::span<const Vec3> points, float width, const Color& color, float length, bool adds, bool isFlat);
    void AddBeam(std::span<const Vec3> points, const LineRenderer& line);

    std::span<const Instance> Instances() const { return _instances; }
    std::span<const Batch> Batches() const { return _batches; }
    std::span<const MarkInstance> Marks() const { return _marks; }
    /// How many of them lie below ribbons: those of order 0 or less.
    size_t MarksBelow() const { return _marksBelow; }
    std::span<const RibbonVertex> Ribbons() const { return _ribbons; } // triangles
    /// The camera's subject once more, while something may cover it.
    std::span<const Batch> Subject() const { return _subject; }
    /// What it takes to draw all that.
    Renderer::Counts Count(bool shadows, bool ink) const;

    // Who takes part
    std::vector<MeshRenderer*> meshes;
    std::vector<GroundMark*> groundMarks;
    std::vector<Trail*> trails;
    std::vector<LineRenderer*> lines;

    using Contributor = void (*)(RenderList&, const Camera&);
    /// Calls it while a picture is put together, to add what isn't a component of its own. Asking again changes nothing.
    void Join(Contributor contributor);

private:
    void LookThrough(const Camera& camera);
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
    float _shadowReach = 0, _keptReach = 0; // of what moves, and of what stands
    const Transform* _about = nullptr;      // the subject
    Vec3 _toEye;                            // from there
    bool _isCovered = false;
    std::vector<uint64_t> _order, _markOrder; // what to sort, and where it stands in the lists below
    std::vector<const MeshData*> _unsortedMeshes;
    std::vector<Instance> _unsorted, _instances;
    std::vector<Batch> _batches, _subject;
    std::vector<const MeshRenderer*> _parts; // of the subject
    std::vector<MarkInstance> _unsortedMarks, _marks;
    size_t _marksBelow = 0;
    std::vector<RibbonVertex> _ribbons;
    std::vector<Vec3> _points;
};
