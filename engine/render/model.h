#pragma once

#include "engine/render/mesh_renderer.h"
#include "engine/render/shape_file.h"
#include "engine/scene/scene_object.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

/// A part of a thing made of shapes that moves by itself. The file says how it looks: engine/render/shape_file.h.
struct ModelPart {
    std::string name; ///< the first one is "body"
    Vec3 hinge;
    Quat turn; ///< wheels of the left side are turned round
    float scale = 1;
    Mesh mesh;
};

struct ModelData {
    std::vector<ModelPart> parts;
    Bounds GetBounds() const; ///< of all parts at rest
};

/// How finely the shapes of a model are cut.
namespace ModelDetail {
constexpr float Usual = 0.8f;
constexpr float Fine = 1.4f; ///< where it is seen from near, or there would be corners on wheels and eyes
}

struct ModelWish {
    std::string file;
    float detail = ModelDetail::Usual;
    std::optional<Color> paint;

    bool operator==(const ModelWish&) const = default;
};

namespace Models {
/// Made once a wish and kept; some 5 ms for a car, and less when its shade lies in the user's cache folder. Null when there is
/// no such file.
std::shared_ptr<const ModelData> Get(const ModelWish& wish);
/// Makes several at the same time, on all threads.
void Prepare(const std::vector<ModelWish>& wishes);
/// Makes everything anew when it is next wished for.
void Forget();
/// The shapes of a file without parts, for scenery that is merged.
std::vector<Shape> ReadShapes(const std::string& file, std::optional<Color> paint = {});
/// The same of lines that stand elsewhere; `name` is for complaints.
std::vector<Shape> ParseShapes(const std::string& name, const std::string& lines);
/// A colour of the palette; magenta and a log line when there is none.
Color PaletteColor(const std::string& name);
}

/// Shows a model: one child object a part, called like it.
class Model : public Component {
public:
    void SetFile(std::string file);
    const std::string& File() const { return _file; }
    void SetPaint(const Color& paint);
    /// `Models::Prepare` spares the wait.
    void SetDetail(float detail);
    /// All its parts at once: a flash when hit, for example.
    void SetLook(const MeshLook& look);
    const MeshLook& Look() const { return _look; }
    Transform* Part(std::string_view name) const;

    FIELDS_OF(Component, _file, _detail, _paint, _look, _hasInk, _isMover, _castsShadow)

protected:
    void OnCreated() override;

private:
    void Build();
    void Dress(MeshRenderer& renderer) const;

    std::string _file;
    float _detail = ModelDetail::Usual;
    std::optional<Color> _paint;
    MeshLook _look{.rim = Color::Hex(0x646E7B)}; // the rim shows on what moves
    bool _hasInk = true;
    bool _isMover = true;
    bool _castsShadow = true;
    bool _isBuilt = false;
};
