#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/cinematics.h"

/// The cut scene in which the invaders drop the player's friends on the globe, each beside the boss that guards that friend. Plays
/// once, after the kidnapping; until then the friends aren't on the map.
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

    Ref<Animator> CameraAnimator;        // zooms in while its flag `is_ZOOM` is set
    Ref<SceneObject> mapCarsGO;          ///< the friends as the map shows them after the cut scene
    Ref<SceneObject> mapCarsCinematicGO; ///< the friends during the cut scene: one child each, with an animator
    bool _isPlaying = false;
    RoutineHandle _scene;
};
