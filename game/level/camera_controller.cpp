#include "game/level/camera_controller.h"

#include "engine/core/random.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"

#include <algorithm>

COMPONENT(CameraController)

namespace {
constexpr Vec3 Middle{0, 0.7f, 0}; // of a car, from its origin
}

void CameraController::OnCreated() {
    if (!_cam) _cam = GetInChildren<Camera>();
    if (_cam) _cam->SetEnabled(true);
}
void CameraController::SetStartPosition(Vec3 startPoint) {
    GetTransform().Translate(startPoint - (CenteringPoint ? CenteringPoint->Position() : GetTransform().Position()));
}

void CameraController::SetTrackObject(Car_Player& car) {
    if (_trackPlayer) {
        _trackPlayer->OnTurboStart.Remove(*this);
        _trackPlayer->OnTurboStop.Remove(*this);
    }
    _trackPlayer = &car;
    _trackObj = &car.GetTransform();
    if (_cam) {
        _defCamFOV = _cam->LandscapeFieldOfView();
        _cam->SetSubject(&car.GetTransform());
    }
    SetStartPosition(car.Position());
    _dist = GetTransform().Position() - car.Position();
    car.OnTurboStart.Add(*this, [this] { CameraTurbo(); });
    car.OnTurboStop.Add(*this, [this] { ReturnCameraToDefaultPos(); });
}
void CameraController::CameraTurbo() {
    _cameraIsModeTurbo = true;
    _cameraIsReturnToDefaultPos = false;
}
void CameraController::ReturnCameraToDefaultPos() {
    _cameraIsModeTurbo = false;
    _cameraIsReturnToDefaultPos = true;
}
void CameraController::SetFifnishAnim(bool hasPay) {
    if (!FinishAnimator || !FinishView) return;
    for (const auto& animator : {FinishAnimator, FinishView}) {
        animator->SetBool("is_FINISH", true);
        if (hasPay) animator->SetBool(_cam && _cam->Aspect() < 1 ? "is_ABOVE" : "is_BESIDE", true);
    }
    FinishView->SkipBlends();
    _scenery = Scenes::FindFirst<Sightline>();
    if (hasPay) _light = Scenes::FindFirst<Atmosphere>(); // otherwise a cut scene follows, which needs the level's own light
}
float CameraController::FindBestTurn(Vec3 coast) const {
    constexpr float Turns[] = {0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180};
    constexpr Vec3 Parts[] = {Middle, {0, 0.7f, 1.3f}, {0, 0.7f, -1.3f}, {0.8f, 0.7f, 0}, {-0.8f, 0.7f, 0}};
    const Vec3 center = CenteringPoint->Position() + coast, toEye = FinishView->GetTransform().Position() - CenteringPoint->Position();
    const Vec3 view = CenteringPoint->Rotation().Inverse() * _cam->GetTransform().Forward();
    const Vec3 toMiddle = toEye - view * (toEye.y / view.y); // from the car to the ground in the middle of the screen
    float best = 0, least = 1e9f;
    for (const float turn : Turns) {
        const Quat rotation = Quat::Euler(0, turn, 0);
        const Vec3 eye = center + rotation * toEye;
        const auto isHidden = [&](Vec3 point, float margin) { return _scenery->IsHidden(point, eye, margin, true); };
        const float fromFront = Angle(_trackObj->Forward().Flat(), -(rotation * view).Flat()); // 180 if the car is seen from behind
        // While the car rolls, the camera shouldn't keep changing its direction.
        const float change = std::abs(turn - _bestTurn.value_or(turn));
        float fault = std::abs(turn) / 20 + change / 60 + std::max(0.0f, fromFront - 75) / 8;
        for (const Vec3 part : Parts) fault += isHidden(_trackObj->TransformPoint(part) + coast, 0.4f) ? 30 : 0;
        for (const float radius : {2.5f, 5.0f})
            for (float around = 0; around < 360; around += 45)
                fault += isHidden(center + rotation * (toMiddle + Quat::Euler(0, around, 0) * Vec3{0, 0, radius}), 0) ? 1 : 0;
        if (fault < least) best = turn, least = fault;
    }
    return best;
}
void CameraController::ShowWinner() {
    constexpr float Pace = 3; // fraction of the remaining change per second
    const Body* body = _trackPlayer ? _trackPlayer->Rigidbody() : nullptr;
    const Vec3 coast = body ? body->Velocity() * 0.27f : Vec3(); // from here to where the car will stop
    if (!_bestTurn || coast.Length() > 0.03f) _bestTurn = FindBestTurn(coast);
    _turn = Lerp(_turn, *_bestTurn, Pace * Time::Delta());
    CenteringPoint->SetLocalRotation(Quat::Euler(0, _turn, 0));

    if (!_light) return;
    Place& place = _light->GetPlace();
    const Vec3 toSun = Quat::Euler(place.pitch, place.yaw, 0) * Vec3{0, 0, -30};
    if (_scenery->IsHidden(_trackObj->TransformPoint(Middle), CenteringPoint->Position() + toSun))
        place.shadowStrength = Lerp(place.shadowStrength, 0.4f, Pace * Time::Delta());
}

Vec3 CameraController::RandomShift(float x, float z) const { return Vec3{Random::Range(-x, x), 0, Random::Range(-z, z)} * Clamp01(SpeedShake); }

void CameraController::OnLateFrame() {
    if (!_trackObj || Time::Delta() <= 0) return; // no shaking while the game is paused
    const bool isMoving = _cameraIsModeTurbo || _cameraIsReturnToDefaultPos;
    if (_cameraIsModeTurbo) _currentTimeDuring = Clamp01(_currentTimeDuring + Time::Delta() * SpeedCameraWhileTurbo);
    else if (_cameraIsReturnToDefaultPos) _currentTimeDuring = Clamp01(_currentTimeDuring - Time::Delta() * SpeedCameraWhileReturnDefaultPos);
    const float eased = _currentTimeDuring * _currentTimeDuring * (3 - 2 * _currentTimeDuring);

    Vec3 target = _trackObj->Position() + _dist;
    if (UseDistancingCamera && isMoving) {
        const Vec3 pull = PosDistacingWhileTurbo * eased;
        target += pull;
        if (_cameraIsReturnToDefaultPos && pull.Length() < 0.01f) _cameraIsReturnToDefaultPos = false;
    }
    if (UseFOV && isMoving && _cam) _cam->SetFieldOfView(_defCamFOV + (CamFOV_Turbo - _defCamFOV) * eased);
    if (UseShakeCamera && _cameraIsModeTurbo) target += RandomShift(ShakeX, ShakeZ) * eased;
    GetTransform().SetPosition(target + std::exchange(_blast, {}));
    if (_scenery) ShowWinner();
}

void CameraController::ShakeCamera(float powerShake, float duration) {
    if (!_isShaking && _trackObj) Start(Shake(powerShake, duration));
}
Routine CameraController::Shake(float power, float duration) {
    _isShaking = true;
    for (float elapsed = 0; elapsed < duration;) {
        co_await NextFrame();
        elapsed += Time::Delta();
        _blast = RandomShift(ShakeX * power, ShakeX * power);
    }
    _isShaking = false;
}
