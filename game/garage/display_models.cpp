#include "game/garage/display_models.h"

#include "engine/core/workers.h"
#include "engine/render/model.h"
#include "engine/scene/scenes.h"

namespace DisplayModels {
void Prepare(const std::string& path) {
    const SceneObject* art = path.empty() ? nullptr : Templates::Find(path);
    const Model* model = art ? art->GetInChildren<Model>() : nullptr;
    if (model) Workers::Run([key = ModelKey{model->File(), ModelDetail::Fine}] { Models::Get(key); });
}

SceneObject* Make(const std::string& path, Transform& parent) {
    SceneObject* art = path.empty() ? nullptr : Templates::Make(path, &parent);
    if (auto* model = art ? art->GetInChildren<Model>() : nullptr) model->SetDetail(ModelDetail::Fine);
    return art;
}

namespace {
std::optional<Bounds> BoundsOf(const SceneObject& art) {
    const auto* model = art.GetInChildren<Model>();
    const auto data = model ? Models::Get({model->File(), ModelDetail::Fine}) : nullptr;
    return data ? std::optional(data->GetBounds()) : std::nullopt;
}
float LongestSide(const Bounds& bounds) { return std::max({bounds.Size().x, bounds.Size().y, bounds.Size().z}); }
}

void MoveToCenter(SceneObject& art) {
    const auto bounds = BoundsOf(art);
    if (!bounds) return;
    const float scale = 1 / std::max(LongestSide(*bounds), 1.0f);
    art.GetTransform().SetLocalScale(Vec3::One() * scale);
    art.GetTransform().SetLocalPosition(bounds->Center() * -scale);
}

void FitHolder(SceneObject& art) {
    const auto bounds = BoundsOf(art);
    if (!bounds) return;
    art.GetTransform().SetLocalPosition(-bounds->Center());
    Transform& holder = *art.GetTransform().Parent();
    holder.SetLocalScale(holder.LocalScale() * (1 / std::max(LongestSide(*bounds), 0.1f)));
}
}
