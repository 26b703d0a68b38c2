#include "game/ui/stage_camera.h"

#include "engine/render/camera.h"

COMPONENT(FilmLens)
COMPONENT(StageCamera)

void StageCamera::OnFirstFrame() { _authored = {GetTransform().LocalPosition(), GetTransform().LocalRotation()}; }

void StageCamera::OnLateFrame() {
    const Transform* around = GetTransform().Parent(); // `_authored` is relative to the parent
    Pose authored = around ? around->GetPose() * _authored : _authored;
    const auto& camera = *Get<Camera>();
    const float upright = Clamp01((1 - camera.Aspect()) / (1 - 9 / 16.0f));
    if (_centers) {
        const Vec3 right = authored.rotation * Vec3::Right();
        authored.position -= right * (Dot(authored.position - _focus->Position(), right) * upright);
    }
    // The field of view is limited, so the camera steps back.
    const float wide = std::tan(camera.LandscapeFieldOfView() / 2 * DegToRad) * 16 / 9;
    const float seen = std::tan(camera.FieldOfView() / 2 * DegToRad) * camera.Aspect();
    const Quat steeper = Quat::AngleAxis(_steepest * upright, authored.rotation * Vec3::Right()), rotation = steeper * authored.rotation;
    const Vec3 away = steeper * (authored.position - _focus->Position()), ahead = rotation * Vec3::Forward();
    const float back = -Dot(away, ahead) * std::max(0.0f, wide * (1 + _spare * upright) / seen - 1);
    GetTransform().SetPose({_focus->Position() + away - ahead * back, rotation});
}

void FilmLens::OnLateFrame() {
    auto& camera = *Get<Camera>();
    if (camera.LandscapeFieldOfView() != _widened) _plain = camera.LandscapeFieldOfView(); // the animator has changed the field of view
    const auto half = [](float degrees) { return std::tan(degrees / 2 * DegToRad); };
    const float widens = half(camera.FieldOfView()) / half(camera.LandscapeFieldOfView()), lacks = 16 / 9.0f / camera.Aspect() / widens;
    _widened = lacks > 1 ? 2 * std::atan(half(_plain) * lacks) * RadToDeg : _plain;
    camera.SetFieldOfView(_widened);
}
