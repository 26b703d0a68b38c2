#pragma once

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/ui/controls.h"
#include "engine/ui/world_text.h"
#include "game/data/config/levels.h"

/// Returns the rotation that turns the camera rig to a place on the globe. `angles`, in degrees: x down from the equator, y around
/// the globe.
inline Quat Facing(Vec2 angles) { return Quat::Euler(-angles.x, angles.y, 0); }

/// Tells the player to win this level first. Call when they press something that it opens.
void TellToWin(LevelsConfig::PackAndLevel level);

/// A building on the globe, which opens the same place as a button of the bottom row. It is gray while the place is closed, and lit
/// when it is open. A sign above it shows that something is waiting there; near the globe's rim, the sign is hidden. `Facing` gives
/// the building its rotation.
class Map_PlaceMarker : public Component {
public:
    CLASS_ENUM(Place, Cinema, Arena, Library, Rocket)

    static bool IsOpen(Place place);
    static bool IsAnythingWaiting(Place place);

    void Press();
    /// Updates color and sign from the saved game.
    void ReInitMarker();
    /// Updates the sign, and draws attention to it after a while.
    Routine CinemaAnimShow();

    Place Kind() const { return _kind; }
    Transform& CarConnector() const { return *_carConnector; }

    FIELDS_OF(Component, _kind, _place, _button, _base, _building, _marker, _carConnector)

protected:
    void OnCreated() override;
    void OnFirstFrame() override { ReInitMarker(); }
    void OnFrame() override;

private:
    Place _kind{};
    Vec2 _place;
    Ref<Button> _button;
    Ref<Model> _building;
    Ref<Animator> _base, _marker;
    Ref<Transform> _carConnector;
};

/// The rocket on its pad: intact, wrecked, or as far as it has been rebuilt.
class Map_LaunchPad : public Component {
public:
    struct Part {
        int id = 0;
        Ref<SceneObject> partGO;
        FIELDS(id, partGO)
    };

    FIELDS_OF(Component, destroyedRocketGO, restoredRocketGO, parts)

protected:
    void OnEnabled() override;

private:
    Ref<SceneObject> destroyedRocketGO, restoredRocketGO;
    std::vector<Part> parts;
};
