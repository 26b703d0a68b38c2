#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/cinematics.h"

/// The invaders set down the player's friends on the globe, each beside the boss that guards it. Told once, after they were
/// carried off; until then nobody stands there.
class Tutorial_Map_Cinematic : public Component, public IFriendsDrop {
public:
    bool TryStartCinema() override;
    bool IsPlayingCinema() const override { return _isPlaying; }
    void SkipCinemaMapFriendDrops();

    FIELDS_OF(Component, CameraAnimator, mapCarsGO, mapCarsCinematicGO)

protected:
    void OnCreated() override;

private:
    Routine Play();
    void CompleteCinemaMapFriendDrops();

    Ref<Animator> CameraAnimator;        // is_ZOOM
    Ref<SceneObject> mapCarsGO;          ///< as the map shows them
    Ref<SceneObject> mapCarsCinematicGO; ///< as they come down: one below it each, with an animator
    bool _isPlaying = false;
    RoutineHandle _scene;
};
