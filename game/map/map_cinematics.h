#pragma once

#include "game/contracts/cinematics.h"
#include "game/map/map_ui.h"

class Map_Planet;
class Map_UFOBlock;

/// The map's cut scenes, and the letterbox around anything that plays there.
class Map_Cinematics : public Component, public IMapCinematics, public Screen {
public:
    /// Plays the pending cut scenes when the player arrives, one after another. Afterward `IsLeaving` returns whether they lead to
    /// another scene.
    Routine PlayDue();
    bool IsLeaving() const { return _isLeaving; }

    void BeginCinematic(std::function<void()> onSkip) override;
    void EndCinematic() override;
    void TurnTo(const Transform& target) override;
    void TurnToCar() override;
    bool IsTurning() const override;
    void ReinitAllItmLevels() override;

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Cinematics; }
    Cover Covers() const override { return Cover::Scene; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts(); }
    void Back() override {} ///< only the skip button ends a cut scene

    FIELDS_OF(Component, UI, Planet)

protected:
    void OnCreated() override { MapCinematics() = this; }

private:
    /// Starts a cut scene. `end` is called once: when the scene is skipped, or when `Finish` is called.
    void Play(Routine scene, std::function<void()> end);
    void Finish();

    /// Turns the globe to the rocket if `toRocket` is set. Then shows how the invaders' ship leaves its country, unless `saucer` is
    /// null.
    Routine ShowTheWay(bool toRocket, Ref<Map_UFOBlock> saucer);
    /// Blows up the rocket on its pad, then shows its parts falling on the levels.
    Routine DestroyRocket();
    static bool IsRocketToBeDestroyed();

    Ref<Map_UI> UI;
    Ref<Map_Planet> Planet;
    bool _isPlaying = false, _isLeaving = false, _isSkipped = false;
    RoutineHandle _scene;
    std::function<void()> _end;
};
