#include "engine/render/model.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/workers.h"

#include <algorithm>
#include <array>
#include <map>
#include <mutex>

COMPONENT(Model)

namespace {
using Colors = std::map<std::string, Color, std::less<>>;

/// The words of one line, read from left to right.
class Line {
public:
    explicit Line(std::string_view text) {
        text = text.substr(0, text.find('|'));
        while (!(text = Trim(text)).empty()) {
            const auto end = text.find_first_of(" \t");
            _words.push_back(text.substr(0, end));
            text = end == std::string_view::npos ? std::string_view{} : text.substr(end);
        }
    }
    bool IsEmpty() const { return _next >= _words.size(); }
    std::string_view Word() {
        if (IsEmpty()) throw std::runtime_error("the line ends too early");
        return _words[_next++];
    }
    std::string_view Peek() const { return IsEmpty() ? std::string_view{} : _words[_next]; }
    float Number() { return Number(Word()); }
    Vec3 Vector() {
        const float x = Number(), y = Number(), z = Number();
        return {x, y, z};
    }
    /// Three numbers in one word.
    Vec3 Triple() {
        std::string_view word = Word();
        float n[3] = {};
        for (float& number : n) {
            const auto comma = word.find(',');
            number = Number(word.substr(0, comma));
            word = comma == std::string_view::npos ? std::string_view("0") : word.substr(comma + 1);
        }
        return {n[0], n[1], n[2]};
    }

private:
    static float Number(std::string_view word) {
        std::string text(word); // ".5" and "-.5" are numbers here
        if (text.starts_with('.')) text = "0" + text;
        if (text.starts_with("-.")) text = "-0" + text.substr(1);
        const auto number = ParseFloat(text);
        if (!number) throw std::runtime_error("\"" + std::string(word) + "\" is no number");
        return *number;
    }
    std::vector<std::string_view> _words;
    size_t _next = 0;
};

/// One part as it is written.
struct Sketch {
    std::string name;
    Vec3 hinge;
    std::vector<Shape> shapes; // from the hinge
    std::string mirror;
};
struct Placed {
    std::string name, file;
    Vec3 position;
    float scale;
    bool turned;
};

std::optional<Shape::Kind> KindOf(std::string_view word) {
    static constexpr std::pair<std::string_view, Shape::Kind> kinds[] = {{"box", Shape::Kind::Box},           {"wedge", Shape::Kind::Wedge},
                                                                         {"cylinder", Shape::Kind::Cylinder}, {"cone", Shape::Kind::Cone},
                                                                         {"sphere", Shape::Kind::Sphere},     {"capsule", Shape::Kind::Capsule}};
    for (const auto& [name, kind] : kinds)
        if (name == word) return kind;
    return std::nullopt;
}

Shape Mirrored(Shape shape, Vec3 angles) {
    shape.position.x = -shape.position.x;
    shape.rotation = Quat::Euler(angles.x, -angles.y, -angles.z);
    return shape;
}
/// The same for a rotation that isn't known as angles any more.
Shape Mirrored(Shape shape) {
    shape.position.x = -shape.position.x;
    shape.rotation = {shape.rotation.x, -shape.rotation.y, -shape.rotation.z, shape.rotation.w};
    return shape;
}

const Colors& Palette() {
    static const Colors palette = [] {
        Colors colors;
        const auto text = Files::Read(Files::Assets() / "shapes" / "palette.txt");
        std::string_view rest = text ? std::string_view(*text) : std::string_view{};
        while (!rest.empty()) {
            const auto end = rest.find('\n');
            Line line(rest.substr(0, end));
            rest = end == std::string_view::npos ? std::string_view{} : rest.substr(end + 1);
            Color color;
            while (!line.IsEmpty()) {
                const std::string name(line.Word());
                if (!line.IsEmpty() && ParseValue(color, line.Word())) colors[name] = color;
                else Log::Error("shapes/palette.txt: {} has no colour", name);
            }
        }
        return colors;
    }();
    return palette;
}

struct FileContent {
    std::vector<Sketch> parts;
    std::vector<Placed> placed;
};

FileContent ReadText(const std::string& file, const std::string& text, const std::optional<Color>& paint) {
    FileContent content;
    content.parts.push_back({"body", {}, {}, {}});
    Colors own;
    if (paint) {
        own["paint"] = *paint;
        own["paint2"] = {paint->r * 0.7f, paint->g * 0.7f, paint->b * 0.7f, 1};
    }
    const auto color = [&](std::string_view name) {
        if (const auto found = own.find(name); found != own.end()) return found->second;
        if (const auto found = Palette().find(name); found != Palette().end()) return found->second;
        Color read;
        if (ParseValue(read, name)) return read;
        throw std::runtime_error("there is no colour \"" + std::string(name) + "\"");
    };
    int number = 0;
    for (std::string_view rest = text; !rest.empty();) {
        const auto end = rest.find('\n');
        Line line(rest.substr(0, end));
        rest = end == std::string_view::npos ? std::string_view{} : rest.substr(end + 1);
        ++number;
        if (line.IsEmpty()) continue;
        try {
            const std::string_view word = line.Word();
            if (word == "part") {
                Sketch part{std::string(line.Word()), {}, {}, {}};
                part.hinge = line.Vector();
                if (line.Peek() == "mirror") {
                    line.Word();
                    part.mirror = line.Word();
                }
                content.parts.push_back(std::move(part));
            } else if (word == "color") {
                const std::string name(line.Word());
                if (!paint || name != "paint") own[name] = color(line.Word());
            } else if (word == "wheels") {
                const std::string wheel(line.Word());
                const bool isFirst = std::ranges::none_of(content.placed, [](const Placed& placed) { return placed.name == "wheel_front_r"; });
                for (const char* side : isFirst ? std::array{"front", "back"} : std::array{"third", "fourth"}) {
                    const Vec3 place = line.Vector();
                    const float scale = !line.IsEmpty() && line.Peek().starts_with('x') ? ParseFloat(line.Word().substr(1)).value_or(1) : 1;
                    content.placed.push_back({std::string("wheel_") + side + "_r", wheel, place, scale, false});
                    content.placed.push_back({std::string("wheel_") + side + "_l", wheel, {-place.x, place.y, place.z}, scale, true});
                }
            } else if (word == "put") {
                const std::string other(line.Word());
                const Vec3 place = line.Vector();
                content.placed.push_back({other, other, place, line.IsEmpty() ? 1 : line.Number(), false});
            } else if (const auto kind = KindOf(word)) {
                Shape shape;
                shape.kind = *kind;
                shape.position = line.Vector();
                shape.size = line.Vector();
                shape.color = color(line.Word());
                Vec3 angles, step;
                bool hasMirror = false;
                int copies = 1;
                while (!line.IsEmpty()) {
                    const std::string_view what = line.Word();
                    if (what == "r") angles = line.Triple();
                    else if (what == "b") shape.bevel = line.Number();
                    else if (what == "g") shape.gloss = line.Number();
                    else if (what == "e") shape.glow = line.Number();
                    else if (what == "m") hasMirror = true;
                    else if (what == "n") {
                        copies = int(line.Number());
                        step = line.Triple();
                    } else throw std::runtime_error("\"" + std::string(what) + "\" means nothing here");
                }
                for (int i = 0; i < std::clamp(copies, 1, 100); ++i) {
                    Shape copy = shape;
                    copy.position += step * float(i);
                    copy.rotation = Quat::Euler(angles);
                    content.parts.back().shapes.push_back(copy);
                    if (hasMirror) content.parts.back().shapes.push_back(Mirrored(copy, angles));
                }
            } else {
                throw std::runtime_error("there is no shape \"" + std::string(word) + "\"");
            }
        } catch (const std::exception& error) {
            Log::Error("shapes/{}.txt:{}: {}", file, number, error.what());
        }
    }
    for (size_t i = 0, count = content.parts.size(); i < count; ++i) {
        if (content.parts[i].mirror.empty()) continue;
        Sketch image{content.parts[i].mirror, content.parts[i].hinge, {}, {}};
        image.hinge.x = -image.hinge.x;
        for (const Shape& shape : content.parts[i].shapes) image.shapes.push_back(Mirrored(shape));
        content.parts.push_back(std::move(image));
    }
    return content;
}

FileContent ReadFile(const std::string& file, const std::optional<Color>& paint) {
    if (const auto text = Files::Read(Files::Assets() / "shapes" / (file + ".txt"))) return ReadText(file, *text, paint);
    Log::Error("There is no shape file \"{}\"", file);
    return {};
}

std::vector<Shape> WithoutParts(const FileContent& content) {
    std::vector<Shape> shapes;
    for (const Sketch& part : content.parts)
        for (Shape shape : part.shapes) {
            shape.position += part.hinge;
            shapes.push_back(shape);
        }
    return shapes;
}

std::shared_ptr<const ModelData> Make(const ModelWish& wish) {
    const FileContent content = ReadFile(wish.file, wish.paint);
    if (content.parts.empty()) return nullptr;
    auto model = std::make_shared<ModelData>();
    // Shade is reckoned with all parts at rest.
    std::vector<Shape> all;
    for (const Sketch& part : content.parts)
        for (Shape shape : part.shapes) {
            shape.position += part.hinge;
            all.push_back(shape);
        }
    const bool isWheel = content.placed.empty() && content.parts.size() == 1 && all.size() < 6 && wish.file.find("wheel") != std::string::npos;
    int next = 0;
    for (const Sketch& part : content.parts) {
        auto mesh = std::make_shared<MeshData>();
        std::vector<int> own;
        for (size_t i = 0; i < part.shapes.size(); ++i, ++next) {
            BuildShape(all[size_t(next)], {wish.detail, 0.45f}, *mesh);
            own.resize(mesh->vertices.size(), next);
        }
        BakeOcclusion(*mesh, all, own, {0.55f, 1, !isWheel});
        for (MeshVertex& vertex : mesh->vertices) vertex.position -= part.hinge;
        if (!mesh->vertices.empty()) mesh->bounds = {mesh->vertices[0].position, mesh->vertices[0].position};
        for (const MeshVertex& vertex : mesh->vertices) mesh->bounds.Add(vertex.position);
        model->parts.push_back({part.name, part.hinge, {}, 1, part.shapes.empty() ? nullptr : std::move(mesh)});
    }
    for (const Placed& placed : content.placed) {
        const auto other = Models::Get({placed.file, wish.detail, wish.paint});
        if (!other) continue;
        for (const ModelPart& part : other->parts)
            if (part.mesh)
                model->parts.push_back({placed.name, placed.position + part.hinge * placed.scale, placed.turned ? Quat::Euler(0, 180, 0) : Quat{}, placed.scale, part.mesh});
    }
    return model;
}

std::mutex mutex;
std::vector<std::pair<ModelWish, std::shared_ptr<const ModelData>>> known;
}

namespace Models {
std::shared_ptr<const ModelData> Get(const ModelWish& wish) {
    {
        const std::lock_guard lock(mutex);
        for (const auto& [done, model] : known)
            if (done == wish) return model;
    }
    auto model = Make(wish);
    const std::lock_guard lock(mutex);
    known.emplace_back(wish, model);
    return model;
}

void Prepare(const std::vector<ModelWish>& wishes) {
    Palette();
    Workers::ForEach(int(wishes.size()), [&](int i) { Get(wishes[size_t(i)]); });
}

std::vector<Shape> ReadShapes(const std::string& file, std::optional<Color> paint) { return WithoutParts(ReadFile(file, paint)); }
std::vector<Shape> ParseShapes(const std::string& name, const std::string& lines) { return WithoutParts(ReadText(name, lines, {})); }

Color PaletteColor(const std::string& name) {
    const auto found = Palette().find(name);
    if (found != Palette().end()) return found->second;
    Color color;
    if (ParseValue(color, name)) return color;
    Log::Error("shapes/palette.txt has no colour \"{}\"", name);
    return Color::Hex(0xFF00FF);
}
}

void Model::OnCreated() { Build(); }

void Model::Build() {
    if (_file.empty()) return;
    const auto model = Models::Get({_file, _detail, _paint});
    if (!model) return;
    _isBuilt = true;
    Transform& parent = GetTransform();
    for (const ModelPart& part : model->parts) {
        // A file may have placed things on a part before it is there.
        Transform* place = Part(part.name);
        if (!place) {
            place = &SceneObject::Create(part.name, &parent).GetTransform();
            place->SetLocalPosition(part.hinge);
            place->SetLocalRotation(part.turn);
            place->SetLocalScale({part.scale, part.scale, part.scale});
        }
        place->Object().SetLayer(Object().Layer());
        auto* renderer = place->Get<MeshRenderer>();
        if (!renderer) renderer = &place->Object().Add<MeshRenderer>();
        renderer->SetMesh(part.mesh);
        renderer->look = _look;
        renderer->hasInk = _hasInk;
        renderer->isMover = _isMover;
        renderer->castsShadow = _castsShadow;
    }
}

void Model::SetFile(std::string file) {
    if (file == _file && _isBuilt) return;
    if (_isBuilt) GetTransform().DestroyChildren();
    _file = std::move(file);
    Build();
}

void Model::SetPaint(const Color& paint) {
    _paint = paint;
    if (_isBuilt) Build();
}

void Model::SetLook(const MeshLook& look) {
    if (look == _look) return;
    _look = look;
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
        if (auto* renderer = GetTransform().Child(i).Get<MeshRenderer>()) renderer->look = look;
}

Transform* Model::Part(std::string_view name) const {
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
        if (GetTransform().Child(i).Name() == name) return &GetTransform().Child(i);
    return nullptr;
}
