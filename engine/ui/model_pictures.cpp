#include "engine/ui/model_pictures.h"

#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace ModelPictures {
namespace {
constexpr int Size = 256, LargeSize = 768;
constexpr int PerFrame = 3;
constexpr float FromFront = 35; // extra degrees that an avatar is turned toward the camera

struct Picture {
    std::string name;
    View view;
    ModelKey key;
    std::shared_ptr<RenderTarget> target;
    bool isMade = false, isDrawn = false;
};

std::vector<std::shared_ptr<Picture>>& All() {
    static auto& pictures = *new std::vector<std::shared_ptr<Picture>>();
    return pictures;
}

/// Moves the camera back along its view until the whole model is visible.
void Fit(Transform& eye, const Transform& object, const ModelData& model, float fieldOfView) {
    const Quat look = eye.LocalRotation();
    std::vector<Vec3> points; // rotated into camera space
    for (const ModelPart& part : model.parts) {
        if (!part.mesh) continue; // a group without a mesh of its own
        for (const MeshVertex& vertex : part.mesh->vertices)
            points.push_back(look.Inverse() * (object.LocalRotation() * (part.hinge + part.rotation * (vertex.position * part.scale))));
    }
    if (points.empty()) return;
    Bounds bounds{points.front(), points.front()};
    for (const Vec3 point : points) bounds.Add(point);
    const float tangent = std::tan(fieldOfView / 2 * DegToRad) * 0.97f;
    float distance = 0;
    for (const Vec3 point : points) {
        const Vec3 offset = point - bounds.Center();
        distance = std::max(distance, std::max(std::abs(offset.x), std::abs(offset.y)) / tangent - offset.z);
    }
    eye.SetLocalPosition(look * (bounds.Center() - Vec3{0, 0, distance}));
}

void Draw(Picture& picture) {
    picture.isDrawn = true;
    const auto data = Models::Get(picture.key);
    SceneObject* studio = data ? Templates::Make("ui/studio") : nullptr;
    auto* model = studio ? studio->GetInChildren<Model>() : nullptr;
    auto* camera = studio ? studio->GetInChildren<Camera>() : nullptr;
    if (model && camera) {
        Transform& object = model->GetTransform();
        if (picture.view == View::Front) object.SetLocalRotation(Quat::Euler(0, FromFront, 0) * object.LocalRotation());
        model->SetDetail(picture.key.detail);
        model->SetFile(picture.key.file);
        if (picture.key.paint) model->SetPaint(*picture.key.paint);
        camera->SetTarget(picture.target); // before `Fit`, since the field of view depends on the target
        Fit(camera->GetTransform(), object, *data, camera->FieldOfView());
        camera->SetLayerMask(1u << model->Object().Layer());
        studio->SetActive(true);
        Renderer::DrawNow(*camera);
    }
    if (studio) studio->Destroy();
}

void DrawPending() {
    int left = PerFrame;
    for (const auto& picture : All())
        if (picture->isMade && (!picture->isDrawn || picture->target->HasLostContents()) && left-- > 0) Draw(*picture);
}
}

std::shared_ptr<RenderTarget> Get(std::string_view name, View view, bool isLarge) {
    Frame::AddCallback(Frame::Stage::Draw, DrawPending);
    Frame::AddCallback(Frame::Stage::Reset, [] { All().clear(); }); // the next renderer may not have these targets
    const int size = isLarge ? LargeSize : Size;
    const auto found =
        std::ranges::find_if(All(), [&](const auto& each) { return each->view == view && each->name == name && each->target->Width() == size; });
    if (found != All().end()) return (*found)->target;

    auto picture = std::make_shared<Picture>(Picture{std::string(name), view, {}, std::make_shared<RenderTarget>(size, size, true, true)});
    const auto sign = name.find('#');
    picture->key.file = Trim(name.substr(0, sign));
    if (isLarge) picture->key.detail = ModelDetail::Fine;
    if (Color paint; sign != std::string_view::npos && ParseValue(paint, name.substr(sign))) picture->key.paint = paint;
    All().push_back(picture);
    if (Renderer::IsRunning()) Workers::Run([key = picture->key] { Models::Get(key); }, [picture] { picture->isMade = true; });
    return picture->target;
}
}
