#pragma once

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/ui/controls.h"
#include "engine/ui/world_text.h"

/// The turn of the camera's rig that faces a place on the globe. Degrees: how far down from the middle, and around it.
inline Quat Facing(Vec2 place) { return Quat::Euler(-place.x, place.y, 0); }

/// A building on the globe that leads where a button of the bottom row leads. Shut it stands grey, open it is lit; a sign above
/// it says that something waits there, unless it stands at the globe's rim. Its rotation is that of the camera's rig which faces it.
class Map_PlaceMarker : public Component {
public:
    CLASS_ENUM(Place, Cinema, Arena, Library, Rocket)

    static bool IsOpen(Place place);
    static bool IsAnythingWaiting(Place place);

    void Press();
    /// Lit or grey, with or without its sign, as the saved game says now.
    void ReInitMarker();
    /// Says once more that something waits there.
    Routine CinemaAnimShow();

    Place Kind() const { return _kind; }
    Transform& CarConnector() const { return *_carConnector; }

    FIELDS_OF(Component, _kind, _place, _button, _building, _marker, _carConnector)

protected:
    void OnCreated() override;
    void OnFirstFrame() override { ReInitMarker(); }
    void OnFrame() override;

private:
    Place _kind{};
    Vec2 _place;
    Ref<Button> _button;
    Ref<Model> _building;
    Ref<Animator> _marker;
    Ref<Transform> _carConnector;
};

/// The ship on its pad: whole, a wreck, or as far as it was built again.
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
