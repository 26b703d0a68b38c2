#include "engine/render/model.h"

#include "engine/core/files.h"
#include "engine/core/hash.h"
#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/render/compound_mesh.h"

#include <algorithm>
#include <cstring>
#include <mutex>

COMPONENT(Model)

namespace {
template<class T> std::string_view BytesOf(const T* first, size_t count) { return {reinterpret_cast<const char*>(first), count * sizeof(T)}; }

/// A model's baked ambient occlusion in the user's cache folder, named by a hash of the shapes it was made from. The file has a
/// checksum, then one byte per vertex.
class OcclusionFile {
public:
    OcclusionFile(const std::vector<Shape>& shapes, const std::vector<MeshData*>& meshes, const ShapeDetail& detail, const OcclusionRule& rule) {
        static_assert(sizeof(Shape) == 18 * sizeof(float), "bytes between the members would make its hash random");
        constexpr int Version = 2; // increment this when BuildCompound or BakeOcclusion changes
        uint64_t hash = Hash(BytesOf(shapes.data(), shapes.size()), Version);
        for (const MeshData* mesh : meshes) {
            const size_t count = mesh->vertices.size();
            hash = Hash(BytesOf(&count, 1), hash);
            _vertexCount += count;
        }
        const float numbers[] = {detail.sides, detail.longest, detail.slanted, rule.reach, rule.strength, float(rule.hasGround)};
        _path = Files::Cache() / "shade" / std::to_string(Hash(BytesOf(numbers, std::size(numbers)), hash));
    }

    bool Read(const std::vector<MeshData*>& meshes) const {
        const auto bytes = Files::Read(_path);
        uint64_t checksum = 0;
        if (!bytes || bytes->size() != sizeof(checksum) + _vertexCount) return false;
        std::memcpy(&checksum, bytes->data(), sizeof(checksum));
        if (checksum != Hash(std::string_view(*bytes).substr(sizeof(checksum)))) return false;
        size_t next = sizeof(checksum);
        for (MeshData* mesh : meshes)
            for (MeshVertex& vertex : mesh->vertices) vertex.occlusion = uint8_t((*bytes)[next++]);
        return true;
    }

    void Write(const std::vector<MeshData*>& meshes) const {
        std::string occlusion;
        occlusion.reserve(_vertexCount);
        for (const MeshData* mesh : meshes)
            for (const MeshVertex& vertex : mesh->vertices) occlusion += char(vertex.occlusion);
        const uint64_t checksum = Hash(occlusion);
        occlusion.insert(0, BytesOf(&checksum, 1));
        Workers::Run([path = _path, occlusion = std::move(occlusion)] {
            static std::mutex one; // two threads may write the same file, for example if two cars have the same wheels
            const std::lock_guard lock(one);
            std::error_code error;
            std::filesystem::create_directories(path.parent_path(), error);
            Files::WriteUnsynced(path, occlusion);
        });
    }

private:
    std::filesystem::path _path;
    size_t _vertexCount = 0;
};

std::shared_ptr<const ModelData> Make(const ModelKey& key) {
    const ShapeFile file = ShapeFile::Read(key.file, key.paint);
    if (file.parts.empty()) return nullptr;
    // Occlusion is computed with all parts at rest. The ground doesn't darken wheels, since their height depends on the car.
    const std::vector<Shape> shapes = file.Shapes();
    const float slanted = key.detail < ModelDetail::Fine ? 0.035f : 0.012f; // bevel width of about two pixels at the usual distance
    const ShapeDetail detail{.sides = key.detail, .longest = 0.45f, .slanted = slanted};
    const OcclusionRule rule{0.55f, 1, !key.file.starts_with("wheel")};

    auto model = std::make_shared<ModelData>();
    std::vector<MeshData*> meshes;
    std::vector<std::vector<int>> owners; // the index of each vertex's shape
    size_t next = 0;
    for (const ShapeFile::Part& part : file.parts) {
        model->parts.push_back({part.name, part.hinge, {}, 1, nullptr});
        if (part.shapes.empty()) continue;
        auto mesh = std::make_shared<MeshData>();
        const std::span together(&shapes[next], part.shapes.size()); // other parts may move away, so they don't hide any triangles
        for (int& owner : owners.emplace_back(BuildCompound(together, detail, false, *mesh))) owner += int(next);
        next += together.size();
        const auto shadowMesh = MakeShadowMesh(together, 0.03f, 0.6f, false);
        for (MeshVertex& vertex : shadowMesh->vertices) vertex.position -= part.hinge;
        mesh->shadowMesh = shadowMesh;
        meshes.push_back(mesh.get());
        model->parts.back().mesh = std::move(mesh);
    }

    const OcclusionFile occlusion(shapes, meshes, detail, rule);
    if (!occlusion.Read(meshes)) {
        for (size_t i = 0; i < meshes.size(); ++i) BakeOcclusion(*meshes[i], shapes, owners[i], rule);
        occlusion.Write(meshes);
    }
    size_t mesh = 0;
    for (const ModelPart& part : model->parts) {
        if (!part.mesh) continue;
        MeshData& made = *meshes[mesh++];
        MergeFlat(made);
        for (MeshVertex& vertex : made.vertices) vertex.position -= part.hinge;
        Measure(made);
    }

    for (const ShapeFile::Placed& placed : file.placed) {
        const auto other = Models::Get({placed.file, key.detail, key.paint});
        if (!other) continue;
        for (const ModelPart& part : other->parts) {
            if (!part.mesh) continue;
            const std::string name = &part == &other->parts.front() ? placed.name : placed.name + "_" + part.name;
            const Quat rotation = placed.isTurned ? Quat::Euler(0, 180, 0) : Quat();
            model->parts.push_back({name, placed.position + rotation * part.hinge * placed.scale, rotation, placed.scale, part.mesh});
        }
    }
    return model;
}

std::mutex mutex;
std::vector<std::pair<ModelKey, std::shared_ptr<const ModelData>>> known;
}

namespace Models {
std::shared_ptr<const ModelData> Get(const ModelKey& key) {
    {
        const std::lock_guard lock(mutex);
        for (const auto& [done, model] : known)
            if (done == key) return model;
    }
    auto model = Make(key);
    const std::lock_guard lock(mutex);
    known.emplace_back(key, model);
    return model;
}

void Forget() {
    const std::lock_guard lock(mutex);
    known.clear();
}

void Prepare(const std::vector<ModelKey>& keys) {
    Workers::ForEach(int(keys.size()), [&](int i) { Get(keys[size_t(i)]); });
}

std::vector<Shape> ReadShapes(const std::string& file, std::optional<Color> paint) { return ShapeFile::Read(file, paint).Shapes(); }
std::vector<Shape> ParseShapes(const std::string& name, const std::string& lines) { return ShapeFile::Parse(name, lines).Shapes(); }

Color PaletteColor(const std::string& name) {
    if (const auto known = ShapeFile::PaletteColor(name)) return *known;
    Color color;
    if (ParseValue(color, name)) return color;
    Log::Error("shapes/palette.txt has no color \"{}\"", name);
    return Color::Hex(0xFF00FF);
}
}

Bounds ModelData::GetBounds() const {
    std::vector<Vec3> corners;
    for (const ModelPart& part : parts)
        if (part.mesh)
            for (const Vec3 corner : {part.mesh->bounds.min, part.mesh->bounds.max})
                corners.push_back(part.hinge + part.rotation * corner * part.scale);
    if (corners.empty()) return {};
    Bounds bounds{corners.front(), corners.front()};
    for (const Vec3 corner : corners) bounds.Add(corner);
    return bounds;
}

void Model::OnCreated() { Build(); }

void Model::Build() {
    if (_file.empty()) return;
    const auto model = Models::Get({_file, _detail, _paint});
    if (!model) return;
    _isBuilt = true;
    Transform& parent = GetTransform();
    for (const ModelPart& part : model->parts) {
        // The child may exist already: from an earlier build, or made by a template to attach objects to it.
        Transform* child = Part(part.name);
        if (!child) {
            child = &SceneObject::Create(part.name, &parent).GetTransform();
            child->SetLocalPosition(part.hinge);
            child->SetLocalRotation(part.rotation);
            child->SetLocalScale({part.scale, part.scale, part.scale});
        }
        child->Object().SetLayer(Object().Layer());
        auto* renderer = child->Get<MeshRenderer>();
        if (!renderer) renderer = &child->Object().Add<MeshRenderer>();
        renderer->SetMesh(part.mesh);
        ApplyLook(*renderer);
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

void Model::SetDetail(float detail) {
    if (detail == _detail) return;
    _detail = detail;
    if (_isBuilt) Build();
}

void Model::SetMaterial(const MeshMaterial& material) {
    if (material == _material) return;
    _material = material;
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
        if (auto* renderer = GetTransform().Child(i).Get<MeshRenderer>()) ApplyLook(*renderer);
}

void Model::ApplyLook(MeshRenderer& renderer) const {
    renderer.material = _material;
    if (!_isMover) renderer.material.rim = {0, 0, 0, 1};
}

Transform* Model::Part(std::string_view name) const {
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
        if (GetTransform().Child(i).Name() == name) return &GetTransform().Child(i);
    return nullptr;
}
