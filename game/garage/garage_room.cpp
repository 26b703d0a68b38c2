#include "game/garage/garage_room.h"

#include "engine/render/camera.h"
#include "engine/scene/time.h"
#include "game/shell/game.h"

COMPONENT(GarageCamera)
COMPONENT(DevelopersToy)
COMPONENT(Garage_Decore)

void GarageCamera::OnLateFrame() {
    const auto& camera = *Get<Camera>();
    const Transform& eye = *GetTransform().Parent();
    const auto* pose = eye.Object().Get<Animator>();
    const bool isEquipping = pose->GetFloat(NameId("ROOM_STATE")) != 0;
    const float step = Time::Delta() / 0.35f;
    _aside = MoveTowards(_aside, isEquipping ? 0.5f : pose->GetBool("is_BOXES") ? 1 : 0, step);
    _lowered = MoveTowards(_lowered, isEquipping ? 0.4f : 1, step);

    // A narrow window shows the same width as a 16:9 window, and more height. The camera is lowered, so that the car moves up and
    // leaves room for the widgets. If the camera's largest field of view isn't enough for the width, the camera also steps back.
    constexpr float Floor = 1.5f;                                                          // units by which the camera can be lowered at most
    const float wider = camera.Aspect() / (16 / 9.0f), distance = eye.Position().Length(); // the car is at the origin
    const float wide = std::tan(camera.LandscapeFieldOfView() / 2 * DegToRad) / std::min(wider, 1.0f),
                seen = std::tan(camera.FieldOfView() / 2 * DegToRad);
    const float back = distance * std::max(0.0f, wide / seen - 1), half = seen * (distance + back);
    const float floor = Floor - eye.Forward().y * back;
    const float upright = _centers ? Clamp01((1 - camera.Aspect()) / (1 - 9 / 16.0f)) : 0;
    GetTransform().SetLocalPosition(
        {std::max(0.0f, wider - 1) * 16 / 9 * half * _aside - Dot(eye.Position(), eye.Rotation() * Vec3::Right()) * upright,
         -std::min((1 - std::min(wider, 1.0f)) * half, floor) * _lowered, -back});
}

void DevelopersToy::OnScenePointerDown(Vec3) { ++Game::Instance().countPressedOnBeetlee; }

void Garage_Decore::OnFirstFrame() {
    upgradeCarModal->onShow().Add(*this, [this] { SetStateAnimDrawingTable(true); });
    upgradeCarModal->onHide().Add(*this, [this] { SetStateAnimDrawingTable(false); });
}
