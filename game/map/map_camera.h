#pragma once

#include "engine/core/event.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"

/// The rig that moves the map's camera around the globe: it follows the finger, drifts on for a while, and can be sent to a given
/// place.
class MapCameraRotator : public Component {
public:
    Event<> EventOnRotate; ///< raised while the player turns the globe

    /// Whether a touch has moved so little that it counts as a tap and doesn't turn the globe.
    bool IsTap(Vec2 from, Vec2 to) const;

    void SetLockRotate_bySwipe(bool locked) { _lockRotate = locked; }
    void RotateToTargetRotFast(const Quat& rotation);
    void RotateToTargetRot(const Quat& rotation);
    /// Degrees left to the place where the rig was sent; 0 on arrival.
    float AngleLeft() const;
    /// Whether the player may turn the globe. Set by tutorials; cut scenes use `SetLockRotate_bySwipe`.
    bool isCanRotateWithTouch = true;
    /// Moves the view sideways, so that its target appears on the left, beside an open panel.
    void ShiftView(bool aside) { _isShifted = aside; }
    /// Turns the view by `step`, in degrees: x around the globe, y up or down.
    void RotateByDir(Vec2 step);

    FIELDS_OF(Component, isCanRotateWithTouch, speedRotating, clamp_X, multiplySpeedToPole, maxTimeSimulatingInertia, inertiaDeceleration,
              maxClampInertia, _minDistToRotateEvent, _light, _lightYaw, _lightPitch)

protected:
    void OnEnabled() override { _currentTimeSimulatingInertia = maxTimeSimulatingInertia; }
    void OnFrame() override;

private:
    void RotateWithTouch(Vec2 position);
    void RotateWithWheel();
    void SimulateInertia();
    void TurnLight();

    float speedRotating = 5;
    float clamp_X = 350; ///< upper limit of the pitch in degrees, where -10 counts as 350
    float multiplySpeedToPole = 2;
    float maxTimeSimulatingInertia = 2.5f; // seconds
    float inertiaDeceleration = 0.45f;
    float maxClampInertia = 0.45f;    // degrees per frame
    float _minDistToRotateEvent = 14; // canvas units; a tap on a button has the same limit
    Ref<Atmosphere> _light;           ///< turns with the camera, so that the lighting stays the same for the viewer
    float _lightYaw = 30, _lightPitch = 22;

    bool _isRotatingToTargetRot = false, _lockRotate = false, _isShifted = false, _followsFinger = false;
    float _shift = 0; // current sideways offset, in units
    Quat _targetRot;
    Vec2 _dir, _prevTochPos;
    float _wheeled = 0; // degrees still to turn after moving the mouse wheel
    float _currentTimeSimulatingInertia = 0;
};

/// Handles taps on the globe.
class Map_ClickManager : public Component {
public:
    /// Handles a touch that started at `from`, outside the UI, and ended at `to`.
    void Check(Vec2 from, Vec2 to);

    FIELDS_OF(Component)

protected:
    void OnFrame() override;

private:
    void ChooseByKey();
    static void Choose(class Map_Level_Item& item);

    Vec2 _prevTochPos;
    bool _touchOnGO = false; // the touch started outside the UI
    double _chosenAt = -1;   // when the player last chose a level, in real seconds
    Vec2 _chosenFrom;
};
