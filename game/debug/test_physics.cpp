#include "game/debug/test_physics.h"

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/scene/scenes.h"
#include "game/actors/car_player.h"
#include "game/debug/debug_facade.h"
#include "game/debug/game_cheats.h"
#include "game/level/abstract_level_controller.h"
#include "game/weapons/gun_rotate_platform.h"

#include <algorithm>

COMPONENT(testPhisic)
COMPONENT(ShootOnButton_forTESTs)

void testPhisic::OnEnabled() {
    Input::SetMultiTouch(true);
    GameCheats::Wire();
    DebugFacade::instance().ShowFPS(true);
    btn1->onClick.Add(*this, &testPhisic::AddColliders);
    btn2->onClick.Add(*this, &testPhisic::AddObjects);
    btn3->onClick.Add(*this, &testPhisic::Clear);
}

/// Creates a copy of the box. The copies stand in rows, so that they can be told apart.
SceneObject& testPhisic::Copy() {
    constexpr int InARow = 25;
    constexpr float Room = 2;
    const int count = int(listcolliders.size() + listGameObject.size());
    SceneObject& copy = Templates::Copy(*obj);
    copy.GetTransform().SetPosition({float(count % InARow - InARow / 2) * Room, 0, float(count / InARow) * Room});
    copy.SetActive(true);
    return copy;
}
void testPhisic::AddColliders() {
    for (int i = 0; i < 50; ++i) listcolliders.push_back(Copy().Get<BoxCollider>());
}
void testPhisic::AddObjects() {
    for (int i = 0; i < 50; ++i) listGameObject.push_back(&Copy().GetTransform());
}
void testPhisic::Clear() {
    for (const auto& box : listcolliders) box->Object().Destroy();
    for (const auto& place : listGameObject) place->Object().Destroy();
    listcolliders.clear();
    listGameObject.clear();
}

void testPhisic::OnStep() {
    constexpr float Step = 0.1f, Least = 0.1f;
    txt->SetText(Format("Count SIZE BOX SCALE ===>> {}  Count SIZE GAMEOBJECT SCALE ===>>  {}", listcolliders.size(), listGameObject.size()));
    if (Input::KeyHeld("A")) AddObjects();
    if (Input::KeyHeld("Q")) AddColliders();
    if (Input::KeyHeld("C")) Clear();
    if (Input::KeyHeld("S")) col = -col;
    const auto change = [&](Vec3 size) {
        const auto side = [&](float length) { return std::max(Least, length + Step * float(col)); };
        return Vec3{side(size.x), side(size.y), side(size.z)};
    };
    for (const auto& place : listGameObject) place->SetLocalScale(change(place->LocalScale()));
    for (const auto& box : listcolliders) box->SetSize(change(box->Size()));
}

void ShootOnButton_forTESTs::OnFrame() {
    const bool once = Input::KeyDown("R"), freely = Input::KeyDown("T");
    if (!once && !freely) return;
    const auto* level = AbstractLevelController::Running();
    if (!level || !level->Player() || !level->Player()->TopGunPlatform) return;
    for (const auto& connector : level->Player()->TopGunPlatform->Guns) {
        if (!connector.Gun) continue;
        connector.Gun->ShootingRate_Sec = once ? 1e9f : 1;
        if (once) connector.Gun->Shoot();
        else connector.Gun->Activate(true);
    }
}
