#include "game/garage/exhibits.h"

#include "engine/core/workers.h"
#include "engine/render/model.h"
#include "engine/scene/scenes.h"

namespace Exhibits {
void Prepare(const std::string& path) {
    const SceneObject* art = path.empty() ? nullptr : Templates::Find(path);
    const Model* model = art ? art->GetInChildren<Model>() : nullptr;
    if (model) Workers::Run([wish = ModelWish{model->File(), ModelDetail::Fine}] { Models::Get(wish); });
}

SceneObject* Make(const std::string& path, Transform& parent) {
    SceneObject* art = path.empty() ? nullptr : Templates::Make(path, &parent);
    if (auto* model = art ? art->GetInChildren<Model>() : nullptr) model->SetDetail(ModelDetail::Fine);
    return art;
}

void BringToMiddle(SceneObject& art, bool fills) {
    const auto* model = art.GetInChildren<Model>();
    const auto data = model ? Models::Get({model->File(), ModelDetail::Fine}) : nullptr;
    if (!data) return;
    const Bounds bounds = data->GetBounds();
    const Vec3 size = bounds.Size();
    const float scale = 1 / std::max({size.x, size.y, size.z, fills ? 0.1f : 1.0f});
    art.GetTransform().SetLocalScale(Vec3::One() * scale);
    art.GetTransform().SetLocalPosition(bounds.Center() * -scale);
}
}
