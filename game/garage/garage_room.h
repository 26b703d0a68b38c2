#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/pointers.h"
#include "game/garage/cars_panel.h"

/// The camera of the garage. Its parent's animator frames the car for a 16:9 screen; for other shapes, this keeps the car in its place
/// between or above the widgets.
class GarageCamera : public Component {
public:
    FIELDS_OF(Component, _centers)

protected:
    void OnLateFrame() override;

private:
    bool _centers = false; // whether a portrait window shows the stand in the middle

    // Both change smoothly.
    float _aside = 0;   // in a wide window: 0 keeps the car centered, 1 keeps its distance from the left edge
    float _lowered = 1; // in a narrow window: how far the camera is lowered, 0 to 1
};

/// A toy on a shelf. Tapping it often enough unlocks the developer tools.
class DevelopersToy : public Component, public IScenePointer {
public:
    void OnScenePointerDown(Vec3 point) override;
    void OnScenePointerUp(bool) override {}
    FIELDS_OF(Component)
};

/// A drawing table by the wall. Its lamp is lit while the upgrade window is open.
class Garage_Decore : public Component {
public:
    void SetStateAnimDrawingTable(bool state) { animatorDrawingTable->SetBool(AnimatorParams::IsOn, state); }
    FIELDS_OF(Component, animatorDrawingTable, upgradeCarModal)

protected:
    void OnFirstFrame() override;

private:
    Ref<Animator> animatorDrawingTable;
    Ref<UpgradeCarModal> upgradeCarModal;
};
