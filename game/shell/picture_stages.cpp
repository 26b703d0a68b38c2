#include "game/shell/picture_stages.h"

#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/ui/visuals.h"
#include "game/contracts/layers.h"

namespace {
constexpr int Width = 1920, Height = 900;

struct Picture {
    SceneObject* stage;
    std::shared_ptr<RenderTarget> target;
};
std::vector<Picture> wanted;

void Draw() {
    for (const Picture& picture : std::exchange(wanted, {})) {
        SceneObject& stage = Templates::Copy(*picture.stage);
        if (auto* camera = stage.GetInChildren<Camera>()) {
            camera->SetTarget(picture.target);
            camera->SetLayerMask(1u << Layers::Picture);
            stage.SetActive(true);
            Renderer::DrawNow(*camera);
        }
        stage.Destroy();
    }
}

}

void PictureStages::Register() {
    Frame::AddCallback(Frame::Stage::Draw, Draw);
    Image::SetSource([](const std::string& name) -> std::shared_ptr<RenderTarget> {
        SceneObject* stage = name.starts_with("picture:") ? Templates::Find("pictures/" + name.substr(8)) : nullptr;
        if (!stage) return nullptr;
        auto target = std::make_shared<RenderTarget>(Width, Height, false);
        if (Renderer::IsRunning()) wanted.push_back({stage, target});
        return target;
    });
}
