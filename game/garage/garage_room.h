#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/pointers.h"
#include "game/garage/cars_panel.h"

/// The camera of the garage. The animator above it knows where the car belongs on a picture of 16:9; on others this keeps the
/// car in its place between or above the widgets.
class GarageCamera : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;

private:
    float _aside = 0; // 1: what lies around the car hangs on the left side of the screen
};

/// A toy on a shelf. Who taps it often enough gets at the tools of the developers.
class DevelopersToy : public Component, public IScenePointer {
public:
    void OnScenePointerDown(Vec3 point) override;
    void OnScenePointerUp(bool) override {}
    FIELDS_OF(Component)
};

/// A drawing table by the wall. Its lamp burns while a car is being upgraded.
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
