#pragma once

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/ui/world_text.h"

/// A bubble above the player's car that shows the level's current goal from time to time. It doesn't rotate with the car.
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

    Ref<Animator> missionShautsAnimator;
    Ref<WorldText> Balloon, Picture;
    Ref<Model> Boss; ///< shown in front of the bubble
    bool _isShown = false;
    RoutineHandle _shautsDelayer;
};
