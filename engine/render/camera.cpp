#include "engine/render/camera.h"

#include "engine/render/renderer.h"

#include <algorithm>
#include <vector>

COMPONENT(Camera)
COMPONENT(CameraAim)

namespace {
std::vector<Camera*> cameras;
}

Camera* Camera::Main() {
    Camera* main = nullptr;
    for (Camera* camera : cameras)
        if (!camera->_target && (!main || camera->_order >= main->_order)) main = camera;
    return main;
}

void Camera::OnEnabled() { cameras.push_back(this); }
void Camera::OnDisabled() { std::erase(cameras, this); }

float Camera::Aspect() const {
    return _target ? float(_target->Width()) / float(_target->Height())
                   : float(std::max(1, Renderer::Width())) / float(std::max(1, Renderer::Height()));
}

float Camera::FieldOfView() const {
    constexpr float Most = 2; // limits the extra height shown in portrait windows: a very wide field of view distorts the image
    const float higher = _target ? 1 : std::clamp(16 / 9.0f / Aspect(), 1.0f, Most);
    return higher > 1 ? 2 * std::atan(std::tan(_fieldOfView * DegToRad / 2) * higher) * RadToDeg : _fieldOfView;
}

Mat4 Camera::View() const { return Mat4::FromPose(GetTransform().GetPose().Inverse()); }

Mat4 Camera::Projection() const {
    // The camera looks along +z, unlike OpenGL's usual -z. No other code has to know.
    const float f = 1 / std::tan(FieldOfView() * DegToRad / 2);
    Mat4 projection;
    std::fill(std::begin(projection.m), std::end(projection.m), 0.0f);
    projection.m[0] = f / Aspect();
    projection.m[5] = f;
    projection.m[10] = (_far + _near) / (_far - _near);
    projection.m[14] = -2 * _far * _near / (_far - _near);
    projection.m[11] = 1;
    return projection;
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const Vec3 local = GetTransform().GetPose().Inverse() * point;
    const float f = 1 / std::tan(FieldOfView() * DegToRad / 2), z = std::abs(local.z) < 1e-5f ? 1e-5f : local.z;
    const float width = _target ? float(_target->Width()) : float(Renderer::Width()),
                height = _target ? float(_target->Height()) : float(Renderer::Height());
    return {(local.x * f / Aspect() / z + 1) / 2 * width, (local.y * f / z + 1) / 2 * height, local.z};
}

Rect Camera::AreaOnScreen(Vec3 center, Vec2 halfSize) const {
    const Vec3 half = GetTransform().Right() * halfSize.x + GetTransform().Up() * halfSize.y;
    const Vec3 from = WorldToScreen(center - half), to = WorldToScreen(center + half);
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

ScreenRay Camera::ScreenToRay(Vec2 pixel) const {
    const float width = float(std::max(1, Renderer::Width())), height = float(std::max(1, Renderer::Height()));
    const float t = std::tan(FieldOfView() * DegToRad / 2);
    const Vec3 local{(pixel.x / width * 2 - 1) * t * Aspect(), (pixel.y / height * 2 - 1) * t, 1};
    return {GetTransform().Position(), (GetTransform().Rotation() * local).Normalized()};
}

Vec3 Camera::PointOnGround() const {
    const Vec3 from = GetTransform().Position(), forward = GetTransform().Forward();
    const float distance = forward.y < -0.05f ? std::min(-from.y / forward.y, 60.0f) : 10;
    return from + forward * std::max(distance, 1.0f);
}

bool Camera::Animate(AnimatedProperty property, AnimatedValue& value) {
    return property == AnimatedProperty::FieldOfView && value.Take(_fieldOfView);
}

void CameraAim::OnLateFrame() {
    if (_focus) GetTransform().LookAt(_focus->Position());
}
