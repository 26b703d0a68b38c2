#pragma once

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/ui/world_text.h"

/// A bubble over the player's car that recalls now and then what the level wants. It never turns with the car.
class MissionShauts : public Component {
public:
    /// The wish has changed: the new one is shown after a while.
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
    Ref<Model> Boss; ///< stands in front of the bubble
    bool _isShown = false;
    RoutineHandle _shautsDelayer;
};
