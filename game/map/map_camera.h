#pragma once

#include "engine/core/event.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"

/// The rig that carries the map's camera round the globe: it follows the finger, drifts on for a while, and can be sent
/// somewhere.
class MapCameraRotator : public Component {
public:
    Event<> EventOnRotate; ///< the finger turns it

    /// A finger that slips no further than this is tapping, and turns nothing.
    bool IsTap(Vec2 from, Vec2 to) const;

    void SetLockRotate_bySwipe(bool locked) { _lockRotate = locked; }
    void RotateToTargetRotFast(const Quat& rotation);
    void RotateToTargetRot(const Quat& rotation);
    /// Degrees to where it was sent; 0 when it is there.
    float AngleLeft() const;
    /// Whether fingers may turn it, for whoever leads the player. Cut scenes lock it besides.
    bool isCanRotateWithTouch = true;
    /// What is looked at glides to the left, where a window leaves it free.
    void LookPast(bool aside) { _looksPast = aside; }
    /// Degrees: x around the globe, y up and down it.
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
    float clamp_X = 350; ///< highest pitch, 0 to 360
    float multiplySpeedToPole = 2;
    float maxTimeSimulatingInertia = 2.5f; // seconds
    float inertiaDeceleration = 0.45f;
    float maxClampInertia = 0.45f;    // degrees a frame
    float _minDistToRotateEvent = 14; // units of the canvas, as on buttons
    Ref<Atmosphere> _light;           ///< the sun stands still for whoever looks
    float _lightYaw = 30, _lightPitch = 22;

    bool _isRotatingToTargetRot = false, _lockRotate = false, _looksPast = false, _followsFinger = false;
    float _past = 0; // units beside the middle
    Quat _targetRot;
    Vec2 _dir, _prevTochPos;
    float _wheeled = 0; // degrees that the mouse's wheel still has to turn
    float _currentTimeSimulatingInertia = 0;
};

/// Turns a tap on the globe into what it means.
class Map_ClickManager : public Component {
public:
    /// A touch that went down outside the canvas came up there.
    void Check(Vec2 from, Vec2 to);

    FIELDS_OF(Component)

protected:
    void OnFrame() override;

private:
    void ChooseByKey();
    static void Choose(class Map_Level_Item& item);

    Vec2 _prevTochPos;
    bool _touchOnGO = false; // it went down outside the canvas
    double _chosenAt = -1;   // real seconds
    Vec2 _chosenFrom;
};
