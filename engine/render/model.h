#pragma once

#include "engine/render/mesh_renderer.h"
#include "engine/render/shape_file.h"
#include "engine/scene/scene_object.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

/// A part of a model that moves independently of the others, such as a wheel. Described in a shape file: engine/render/shape_file.h.
struct ModelPart {
    std::string name; ///< the first part is called "body"
    Vec3 hinge;
    Quat rotation; ///< 180 degrees for wheels on the left
    float scale = 1;
    Mesh mesh;
};

struct ModelData {
    std::vector<ModelPart> parts;
    Bounds GetBounds() const; ///< bounds of all parts at rest
};

/// How finely the round shapes of a model are divided.
namespace ModelDetail {
constexpr float Usual = 0.8f;
constexpr float Fine = 1.4f; ///< for close-ups, where wheels and eyes would look angular
}

struct ModelKey {
    std::string file;
    float detail = ModelDetail::Usual;
    std::optional<Color> paint;

    bool operator==(const ModelKey&) const = default;
};

namespace Models {
/// Builds a model on first use, then caches it. Takes about 5 ms for a car, less if its ambient occlusion is in the user's cache
/// folder. Returns null if there is no such file.
std::shared_ptr<const ModelData> Get(const ModelKey& key);
/// Builds several models in parallel, on all threads.
void Prepare(const std::vector<ModelKey>& keys);
/// Clears the cache: every model is rebuilt on its next use.
void Forget();
/// Returns all shapes of a file, not divided into parts, for scenery that is merged into larger meshes.
std::vector<Shape> ReadShapes(const std::string& file, std::optional<Color> paint = {});
/// Like `ReadShapes`, but parses the given lines instead of a file; `name` is for error messages.
std::vector<Shape> ParseShapes(const std::string& name, const std::string& lines);
/// Returns a color of the palette, or one written #RRGGBB; magenta, with an error in the log, for anything else.
Color PaletteColor(const std::string& name);
}

/// Shows a model, with one child object per part, named like the part.
class Model : public Component {
public:
    void SetFile(std::string file);
    const std::string& File() const { return _file; }
    void SetPaint(const Color& paint);
    /// Rebuilds the model; call `Models::Prepare` first to avoid a delay.
    void SetDetail(float detail);
    /// Sets the material of all parts, for example to let the model flash when hit.
    void SetMaterial(const MeshMaterial& material);
    const MeshMaterial& Material() const { return _material; }
    Transform* Part(std::string_view name) const;

    FIELDS_OF(Component, _file, _detail, _paint, _material, _hasInk, _isMover, _castsShadow)

protected:
    void OnCreated() override;

private:
    void Build();
    void ApplyLook(MeshRenderer& renderer) const;

    std::string _file;
    float _detail = ModelDetail::Usual;
    std::optional<Color> _paint;
    MeshMaterial _material{.rim = Color::Hex(0x646E7B)}; // only dynamic objects have rim light
    bool _hasInk = true;
    bool _isMover = true;
    bool _castsShadow = true;
    bool _isBuilt = false;
};
