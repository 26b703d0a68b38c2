#include "game/level/camera_controller.h"

#include "engine/core/random.h"
#include "engine/scene/time.h"

COMPONENT(CameraController)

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
    if (!FinishAnimator) return;
    FinishAnimator->SetBool("is_FINISH", true);
    if (hasPay) FinishAnimator->SetBool(_cam && _cam->Aspect() < 1 ? "is_ABOVE" : "is_BESIDE", true);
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
