#pragma once

#include "engine/animation/animator.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "game/actors/car_player.h"
#include "game/places/sightline.h"

#include <optional>

/// Follows the player's car from above. Moves back and widens its view during turbo, and shakes at every explosion.
class CameraController : public Component {
public:
    /// Moves the camera above a point, before there is a car.
    void SetStartPosition(Vec3 startPoint);
    void SetTrackObject(Car_Player& car);
    void SetTrackObject(Transform& object) { _trackObj = &object; }
    /// Ignored while the camera is already shaking.
    void ShakeCamera(float powerShake, float duration);
    /// Moves the camera down to the winner, on a side from which no scenery hides them and their car's face can be seen. With `hasPay`,
    /// leaves room on the screen for the reward, and brightens the shade if the winner is in it.
    void SetFifnishAnim(bool hasPay);
    void CameraTurbo();
    void ReturnCameraToDefaultPos();
    Camera* Cam() const { return _cam.Get(); }
    /// Field of view in degrees, without the widening during turbo.
    float DefaultFOV() const { return _defCamFOV; }

    FIELDS_OF(Component, CenteringPoint, _cam, FinishAnimator, FinishView, UseFOV, CamFOV_Turbo, UseDistancingCamera, PosDistacingWhileTurbo,
              SpeedCameraWhileTurbo, SpeedCameraWhileReturnDefaultPos, UseShakeCamera, ShakeX, ShakeZ, SpeedShake)

protected:
    void OnCreated() override;
    void OnLateFrame() override;

private:
    Routine Shake(float amplitude, float duration);
    Vec3 RandomShift(float x, float z) const;
    void ShowWinner();
    /// Returns how many degrees the camera should move around the winner, so that nothing covers them, their car isn't seen from behind, and
    /// scenery hides little of the ground around them. `coast` is the way that their car still rolls.
    float FindBestTurn(Vec3 coast) const;

    Ref<Transform> CenteringPoint;
    Ref<Camera> _cam;
    Ref<Animator> FinishAnimator;
    Ref<Animator> FinishView; // makes the same move as `FinishAnimator`, but at once
    bool UseFOV = true, UseDistancingCamera = true, UseShakeCamera = true;
    float CamFOV_Turbo = 100;
    Vec3 PosDistacingWhileTurbo;
    float SpeedCameraWhileTurbo = 1, SpeedCameraWhileReturnDefaultPos = 1;
    float ShakeX = 0.2f, ShakeZ = 0.2f, SpeedShake = 0.1f;

    Ref<Transform> _trackObj;
    Ref<Car_Player> _trackPlayer;
    Vec3 _dist;
    bool _cameraIsModeTurbo = false, _cameraIsReturnToDefaultPos = false, _isShaking = false;
    float _currentTimeDuring = 0, _defCamFOV = 50;
    Ref<Sightline> _scenery;        // null until the finish move begins
    Ref<Atmosphere> _light;         // null unless the reward is shown with the winner
    std::optional<float> _bestTurn; // what `_turn` should be
    float _turn = 0;                // degrees by which the camera has moved around the winner
    Vec3 _blast;                    // how far the shaking has moved the camera in this frame
};
