#pragma once

#include "engine/ui/visuals.h"
#include "game/contracts/hud.h"
#include "game/ui/panel.h"

class Text;

/// One set of buttons: turn left, turn right, back, turbo, bomb.
class HUD_Controlls : public Component, public virtual AbstractHUDController {
public:
    void Init(Car_Player& controller);
    void OnControll(bool isOn);

    void LeftButton(bool press) { onPressTurnLeft(press); }
    void RightButton(bool press) { onPressTurnRight(press); }
    /// Presses both turn buttons together, which makes the car reverse.
    void BackButton(bool press) {
        LeftButton(press);
        RightButton(press);
    }
    void TurboButton(bool press) { onPressUseTurbo(press); }
    void BombButton(bool press) { onPressUseBomb(press); }

    void ChengTurbo(float current);
    void ChengBomb(int count);
    /// Fills the bomb's bar within `time` seconds, until the next bomb can be dropped.
    void ChangeBombsFill(float time);
    /// Fill level of the bomb's bar, 0 to 1.
    float BombFill() const { return FillProgressBomb->value; }
    const std::string& BombPicture() const { return BombIco->picture; }
    // For cars that never run out of turbo or bombs: `DisableFillTurbo` hides the bars and the turbo's number, `DisableTextCountBomb`
    // hides the number of bombs.
    void DisableFillTurbo();
    void DisableTextCountBomb();
    bool TellsTurbo() const { return !disabledFill; }
    bool TellsBombs() const { return !_disabledCount; }
    /// Enables or disables the touch buttons. A button that is held meanwhile still reports its release.
    void SetInteractable(bool interactable);

    Ref<Button> btnControlBomb, btnControlTurbo;

    FIELDS_OF(Component, containerLeft, containerRight, btnBomb, btnControlBomb, btnControlTurbo, BombBut_Counter, TurboBut_Current, FillIco,
              FillProgress, FillProgressBomb, BombIco)
    METHODS_OF(Component, LeftButton, RightButton, BackButton, TurboButton, BombButton)

private:
    Routine Refill(float time);
    static void SetShown(const Ref<Bar>& bar, bool shown);

    Ref<SceneObject> containerLeft, containerRight, btnBomb;
    Ref<Text> BombBut_Counter, TurboBut_Current;
    Ref<Image> FillIco, BombIco;
    Ref<Bar> FillProgress, FillProgressBomb;
    bool disabledFill = false, _disabledCount = false;
    RoutineHandle _refill;
};

/// Turns the car to where the mouse points, while its left button is held on the road and no steering key is. Leads it around a wall
/// that it got stuck at.
class HUD_Pointing : public Component {
public:
    void Init(HUD_Controlls& controlls, const Car_Player& carPlayer);
    /// Returns the point on the plane at `height` that the mouse points at. Empty if the mouse button isn't pressed or the mouse
    /// points at the sky.
    static std::optional<Vec3> Aim(float height);
    FIELDS_OF(Component, _left, _right)

protected:
    void OnStep() override;

private:
    enum class Direction { Left, Ahead, Right };
    // All directions have a length of 1, or 0 if there is none.
    /// Starts a detour when a wall has held the car for a moment. Ends it once the way to the aim is clear.
    void WatchForWalls(Vec3 toAim);
    /// Returns the clear direction closest to that of the aim.
    Vec3 FindDetour(Vec3 toAim) const;
    Direction Turn(Vec3 direction) const;
    void Steer(Direction direction);
    /// True if the player is holding one of the button's keys.
    static bool HasKey(const Button& button);

    Ref<Button> _left, _right; // the buttons whose keys steer
    Ref<HUD_Controlls> _controlls;
    Ref<const Car_Player> _player;
    Direction _direction = Direction::Ahead;
    Vec3 _stuckAt;              // where the car has been for `_stuckTime` seconds
    float _stuckTime = 0;       // seconds
    Vec3 _detour, _detourToAim; // directions of the detour, and of the aim when it began
};

/// Turns the car in the direction of the stick, as seen on the screen.
class HUD_Joistick : public Component {
public:
    void Init(HUD_Controlls& controlls, Car_Player& carPlayer);
    FIELDS_OF(Component, _stick, _back)

protected:
    void OnStep() override;

private:
    /// Where to turn: negative is left, positive right, 0 if the car is close enough to the stick's direction.
    float Turn() const;

    Ref<Joystick> _stick;
    Ref<Button> _back;
    Ref<HUD_Controlls> _controlls;
    Ref<Car_Player> _player;
    float _timeLerp = 0.5f;
    static constexpr float _amplitude = 0.08f; // smaller turns are ignored; degrees
    bool _isUsed = false;
};
