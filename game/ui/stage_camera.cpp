#include "game/ui/stage_camera.h"

#include "engine/render/camera.h"

COMPONENT(StageCamera)

void StageCamera::OnFirstFrame() {
    _away = GetTransform().Position() - _focus->Position();
    _rotation = GetTransform().Rotation();
}

void StageCamera::OnLateFrame() {
    const auto& camera = *Get<Camera>();
    const float upright = Clamp01((1 - camera.Aspect()) / (1 - 9 / 16.0f));
    // Its view widens no further at some point, so it steps back.
    const float wide = std::tan(camera.PlainFieldOfView() / 2 * DegToRad) * 16 / 9;
    const float seen = std::tan(camera.FieldOfView() / 2 * DegToRad) * camera.Aspect();
    const Quat steeper = Quat::AngleAxis(_steepest * upright, _rotation * Vec3::Right()), rotation = steeper * _rotation;
    const Vec3 away = steeper * _away, ahead = rotation * Vec3::Forward();
    const float back = -Dot(away, ahead) * std::max(0.0f, wide / seen - 1);
    GetTransform().SetPose({_focus->Position() + away - ahead * back, rotation});
}
