#pragma once

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/ui/world_text.h"
#include "game/level/arrow_to_target.h"

/// A bubble above the player's car that shows the level's current goal from time to time. It doesn't rotate with the car, and moves
/// aside for the arrow that points to the goal. It disappears early if an enemy gets behind it.
class MissionShauts : public Component {
public:
    /// Call this when the goal has changed. The new one is shown after a few seconds.
    void ReInit();

    FIELDS_OF(Component, missionShautsAnimator, Balloon, Picture, Boss)

protected:
    void OnCreated() override;
    void OnEnabled() override { ReInit(); }
    void OnLateFrame() override;

private:
    Routine ShautsDelayer();
    void Show(const std::string& picture);
    /// Returns how far to the right of the car the bubble has to be, in units. `rotation` is the camera's, about the y axis.
    float Aside(Vec3 car, Quat rotation) const;

    Ref<Animator> missionShautsAnimator;
    Ref<WorldText> Balloon, Picture;
    Ref<Model> Boss; ///< shown in front of the bubble
    Ref<ArrowToTarget> _arrow;
    bool _isShown = false;
    float _aside = 0;
    RoutineHandle _shautsDelayer;
};
