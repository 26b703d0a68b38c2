#pragma once

#include "game/contracts/cinematics.h"
#include "game/map/map_ui.h"

class Map_Planet;
class Map_UFOBlock;

/// The cut scenes of the map, and the frame around whatever plays on it.
class Map_Cinematics : public Component, public IMapStage, public Screen {
public:
    /// Plays what is due when the player arrives, one after another. `isLeaving` tells afterwards whether that led to another scene.
    Routine PlayDue();
    bool IsLeaving() const { return _isLeaving; }

    void BeginCinematic(std::function<void()> onSkip) override;
    void EndCinematic() override;
    void TurnTo(const Transform& place) override;
    void TurnToCar() override;
    bool IsTurning() const override;
    void ReinitAllItmLevels() override;

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Cinematics; }
    Cover Covers() const override { return Cover::Scene; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts(); }
    void Back() override {} ///< there is a button for that

    FIELDS_OF(Component, UI, Planet)

protected:
    void OnCreated() override { MapStage() = this; }

private:
    /// `end` runs once: when the scene is skipped, or when `Finish` is called after it.
    void Play(Routine scene, std::function<void()> end);
    void Finish();

    /// To the rocket, if it is new to the player, and to the ship that leaves a country.
    Routine ShowTheWay(bool toRocket, Ref<Map_UFOBlock> saucer);
    /// On its pad, then over the levels on which its parts fall.
    Routine DestroyRocket();
    static bool IsRocketToBeDestroyed();

    Ref<Map_UI> UI;
    Ref<Map_Planet> Planet;
    bool _isPlaying = false, _isLeaving = false, _isSkipped = false;
    RoutineHandle _scene;
    std::function<void()> _end;
};
