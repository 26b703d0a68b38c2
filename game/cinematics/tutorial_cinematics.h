#pragma once

#include "game/cinematics/cinematic.h"
#include "game/ui/letterbox.h"

/// Shows what invaders do to a bystander. Plays once, before the first level.
class Tutorial_CoconCinematic : public LevelCinematic {
public:
    bool HasBeenSeen() const override;
    void Play(std::function<void()> onCinematicEnd) override;
    void Skip() override;

    FIELDS_OF(LevelCinematic)
};

/// Shows how the invasion began. Plays after the tutorial, in scenery of its own.
class InvasionCinematic : public LevelCinematic {
public:
    void Play(std::function<void()> onCinematicEnd) override;
    void Skip() override;

    FIELDS_OF(LevelCinematic)
};

/// Shows the kidnapping of the player's friends. This is a separate scene, played before the map opens.
class Tutorial_PlayersUFO_Cinematic : public Component {
public:
    void Skip();
    void EndAnimation();

    FIELDS_OF(Component, _scene, _letterbox)

protected:
    void OnFirstFrame() override;

private:
    Ref<Cinematic> _scene;
    Ref<Letterbox> _letterbox;
};
