#pragma once

#include "game/hud/hud_facade.h"
#include "game/level/level_controller.h"
#include "game/level/traps/trap.h"

/// Two volumes on the player's car: whoever follows close behind, and whoever is right ahead.
class TutorialPlayerTriggers : public Component {
public:
    void Init(std::function<void()> onBomb, std::function<void()> onTurbo);
    FIELDS_OF(Component, _triggerEnemyBomb, _triggerEnemyTurbo)

private:
    Ref<Trigger> _triggerEnemyBomb, _triggerEnemyTurbo;
};

/// Shows what a control does, again and again. While steering is taught, its car obeys whoever tries.
class TutorialCameraAnimProjector : public Component {
public:
    using TypeAnim = HUD_Tutorial::TypeAnim;
    void ShowAnimByType(TypeAnim type);
    FIELDS_OF(Component, animator, _car)

    Ref<const HUD_Tutorial> Screen; ///< whose pads steer

protected:
    void OnFrame() override;

private:
    /// Degrees to turn and units a second.
    void Drive(float turn, float speed);

    Ref<Animator> animator;
    Ref<SceneObject> _car;
    std::optional<Vec3> _aim;
    bool _isSteered = false;
};

/// Turns the very first level into a lesson. Three screens tell what the pads do, then one plays. Time stops at the first chance
/// for a bomb, and at that for the turbo, until it is taken.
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
    /// Time stops until the pad is pressed. False when it can't be taught now.
    bool Teach(Pad pad, HUD_Tutorial::Texts words, Button& button);
    Routine SmoothFreezingAndWaitPressKey();
    void HideHints();
    void OnEndGame();
    void Skip();
    void Restart();
    void Next();
    /// How it began; then the map.
    Routine Invade();
    HUD_Tutorial& Screen() const { return *_hud->RoadScreen().Tutorial_Controller; }

    Ref<TutorialCameraAnimProjector> tutorialCameraAnimProjector;
    Ref<SceneObject> CameraStartCinematic_Obj, _gates;
    Ref<Level_Controller> _levelController;
    Ref<HUD_Facade> _hud;
    Ref<Car_Player> _player;
    bool _keepsOwnGame = false; // of two saved ones
    bool _isTriggeredBomb = false, _isTriggeredTurbo = false, _isPressedControllsKey = false, _isStuck = false;
    float _standing = 0; // seconds
    RoutineHandle _freeze;
};
