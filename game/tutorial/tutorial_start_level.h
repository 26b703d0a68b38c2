#pragma once

#include "game/hud/hud_facade.h"
#include "game/level/level_controller.h"
#include "game/level/traps/trap.h"

/// Two trigger volumes on the player's car: one catches enemies close behind, the other those right ahead.
class TutorialPlayerTriggers : public Component {
public:
    void Init(std::function<void()> onBomb, std::function<void()> onTurbo);
    FIELDS_OF(Component, _triggerEnemyBomb, _triggerEnemyTurbo)

private:
    Ref<Trigger> _triggerEnemyBomb, _triggerEnemyTurbo;
};

/// Plays a looping demo of the controls. While steering is taught, the player can steer the car in the demo.
class TutorialCameraAnimProjector : public Component {
public:
    using TypeAnim = HUD_Tutorial::TypeAnim;
    void ShowAnimByType(TypeAnim type);
    FIELDS_OF(Component, animator, _car)

    Ref<const HUD_Tutorial> Screen; ///< its touch buttons steer the demo's car

protected:
    void OnFrame() override;

private:
    /// Turns by up to `angle` degrees and moves on at `speed` units per second.
    void Drive(float angle, float speed);

    Ref<Animator> animator;
    Ref<SceneObject> _car;
    std::optional<Vec3> _aim;
    bool _isSteered = false;
};

/// Turns the very first level into a tutorial. Three screens explain the controls, then the player drives. At the first chance to use
/// a bomb, time stops until the player drops one; likewise for the turbo.
class Tutorial_StartLevel : public Component {
public:
    FIELDS_OF(Component, tutorialCameraAnimProjector, CameraStartCinematic_Obj, _gates)

protected:
    void OnCreated() override;
    void OnFirstFrame() override { Start(Begin()); }
    void OnFrame() override;
    void OnDisabled() override;

private:
    using TypeAnim = HUD_Tutorial::TypeAnim;
    using Pad = HUD_Tutorial::Pad;

    Routine Begin();
    void Prepare();
    void Explain(TypeAnim step);
    void OnStartLevel();
    /// Stops time until the button is pressed. Returns false, without stopping time, if the button can't be taught at the moment.
    bool Teach(Pad pad, HUD_Tutorial::Texts words, Button& button);
    Routine SmoothFreezingAndWaitPressKey();
    void HideHints();
    void OnEndGame();
    void Skip();
    void Restart();
    void Next();
    /// Plays the cut scene of the invasion, then opens the map.
    Routine Invade();
    HUD_Tutorial& Screen() const { return *_hud->Hud().Tutorial_Controller; }

    Ref<TutorialCameraAnimProjector> tutorialCameraAnimProjector;
    Ref<SceneObject> CameraStartCinematic_Obj, _gates;
    Ref<Level_Controller> _levelController;
    Ref<HUD_Facade> _hud;
    Ref<Car_Player> _player;
    bool _keepsOwnGame = false; // the player has chosen the local save over the cloud save
    bool _isTriggeredBomb = false, _isTriggeredTurbo = false, _isPressedControllsKey = false, _isStuck = false;
    float _standing = 0; // seconds for which the player has been standing still
    RoutineHandle _freeze;
};
