#include "game/arena/no_internet_arena_view.h"

#include "engine/render/renderer.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/camera_controller.h"
#include "game/shell/game.h"

COMPONENT(NoInternetArenaView)

void NoInternetArenaView::OnCreated() {
    _noInternetModal->onClickLeave.Add(*this, [this] {
        Hide();
        Game::LoadScene(Game::Scenes::Map);
    });
}
void NoInternetArenaView::OnDestroyed() {
    if (IsShowed()) Game::OnMusic(); // the match ended without `Hide`, which does this
}

void NoInternetArenaView::Show() {
    Panel::Show();
    const auto* match = AbstractLevelController::Running();
    if (const auto* camera = match ? match->CameraControllerSystem() : nullptr) _img->SetTarget(Renderer::RenderToTarget(*camera->Cam()));
    _noInternetModal->Show();
    Game::OffMusic();
}
void NoInternetArenaView::Hide() {
    if (!IsShowed()) return;
    Game::OnMusic();
    _noInternetModal->Hide();
    Panel::Hide();
}
