#include "game/garage/garage_room.h"

#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "game/shell/game.h"

COMPONENT(GarageCamera)
COMPONENT(DevelopersToy)

void GarageCamera::OnLateFrame() {
    auto& camera = *Get<Camera>();
    const auto* pose = Object().Parent()->Get<Animator>();
    if (_fieldOfView == 0) _fieldOfView = camera.FieldOfView();
    const bool isAside = pose->GetFloat(NameId("ROOM_STATE")) != 0 || pose->GetBool("is_BOXES");
    _aside = MoveTowards(_aside, isAside ? 1 : 0, Time::Delta() / 0.35f);

    // A narrow picture is as wide as ever and higher; what lies on it hangs from the top.
    const float wider = camera.Aspect() / (16 / 9.0f), higher = std::max(1.0f, 1 / wider);
    const float half = std::tan(_fieldOfView / 2 * DegToRad), distance = GetTransform().Parent()->Position().Length(); // the car stands at 0
    camera.SetFieldOfView(2 * std::atan(half * higher) * RadToDeg);
    GetTransform().SetLocalPosition({std::max(0.0f, wider - 1) * 16 / 9 * half * distance * _aside, -(higher - 1) * half * distance, 0});
}

void DevelopersToy::OnScenePointerDown(Vec3) { ++Game::Instance().countPressedOnBeetlee; }
