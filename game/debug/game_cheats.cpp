#include "game/debug/game_cheats.h"

#include "game/contracts/service_hooks.h"
#include "game/debug/cheats.h"
#include "game/debug/debug_facade.h"
#include "game/debug/modal_window.h"
#include "game/shell/game.h"

COMPONENT(GameCheats)

namespace {
const Subscription atStart = ServiceHooks::Get().onStartServices.AddForever(GameCheats::Wire);
}

void GameCheats::Wire() {
    static Ref<GameCheats> menu;
    if (menu) return;
    SceneObject& object = SceneObject::Create("_cheats");
    Scenes::MakePersistent(object);
    menu = &object.Add<GameCheats>();
    DebugFacade::CustomAction([] { menu->Show(); });
}

void GameCheats::Show() {
    if (!Game::Instance().IsAvailableGameCheats()) return;
    auto& modal = ModalWindow::instance();
    if (modal.HasWindow(cheatsWindowID)) return modal.Show(cheatsWindowID, true);
    std::vector<ButtonInfo> buttons;
    for (const Cheat& cheat : AllCheats()) buttons.push_back({cheat.name, cheat.act});
    cheatsWindowID = modal.Show("Some game cheats", buttons);
    modal.SetDialogLinesCount(cheatsWindowID, 7);
}
