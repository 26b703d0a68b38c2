#pragma once

#include "engine/ui/controls.h"
#include "game/contracts/fight.h"
#include "game/contracts/game_states.h"
#include "game/contracts/garage.h"
#include "game/data/player_models.h"
#include "game/level/rotator.h"
#include "game/ui/custom_button.h"

class Bomb;
class BombEquipmentSystem;
class Car_Enemy;
class Car_Player;
class ItemTile;

/// The test room: shows one item at work on targets, with a timer. Bombs drop again and again; everything else is mounted on a car.
/// Runs as a fight like any other, so weapons don't need to know about the room. Exists while the room is open.
class TestRoomController : public Component, public AbstractFight, public Screen {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::TestRoom; }
    std::optional<TopBarParts> BarParts() const override { return TopBarParts(); }
    void Back() override { onExitTestRoom()(); }

    // Called by the buttons of the test room
    void StartVisual();
    /// Resets the room to how it was when it opened.
    void StopVisual();
    /// Sets up new targets and restarts the timer. The item keeps working, but a ram returns to its starting point.
    void OnPressRefresh();
    /// Cycles through half speed, quarter speed and normal.
    void ChangeTimeScale();
    void OnPressBtnExit() { Back(); }

    /// Whether any target is left. The dummy, which is built of several pieces, doesn't count.
    bool IsTargetLeft() const;
    ActorList GetActors() const override;

    FIELDS_OF(Component, maxTimeTesting_Bomb, TimeToSpawnBomb, ParrentBombs, CarPlace, pointCarForTestGadget, pointCarForTestGun,
              pointCarForTestRam_Start, pointCarForTestRam_End_NearTarget, RotatorAuto, AutoRotate, Item, ItemName, txtTimer, TextTimeScale, Idle,
              Running, _touches, _around)
    METHODS_OF(Component, StartVisual, StopVisual, OnPressRefresh, ChangeTimeScale, OnPressBtnExit)

protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override { EndFight(); }

private:
    void Spawn();
    void PutTargets();
    /// Moves cars that a blast or a ram has pushed away back to their places.
    void BringBack();
    /// Stops everything that belongs to the fight, so that nothing continues here or in the garage.
    void EndFight();
    EquipmentSlots ChosenSlots() const;
    void ShowTime();
    void ShowButtons();
    Routine DropBombs();
    Routine RamTargets();
    Routine DriveTo(Ref<Transform> point, float maxSpeed);

    float maxTimeTesting_Bomb = 120, TimeToSpawnBomb = 2; // seconds
    Ref<BombEquipmentSystem> ParrentBombs;
    Ref<Transform> CarPlace;
    Ref<Transform> pointCarForTestGadget, pointCarForTestGun, pointCarForTestRam_Start, pointCarForTestRam_End_NearTarget;
    Ref<Rotator> RotatorAuto;
    Ref<TouchHandler> _touches;
    Ref<TouchOverHandler> _around; ///< area in which a drag turns the room
    Ref<Toggle> AutoRotate;
    Ref<ItemTile> Item;
    Ref<Text> ItemName, txtTimer, TextTimeScale;
    Ref<SceneObject> Idle, Running; // buttons that are shown before the test, and during it

    EquipmentType _type{};
    int _id = 1, _tier = 1;
    Ref<SceneObject> _set;
    std::vector<Ref<IActor>> _actors;
    std::vector<std::pair<Ref<Car_Enemy>, Pose>> _poses;
    Ref<Car_Player> _car;
    Ref<Bomb> _scriptBomb;
    bool _isStartedTest = false;
    float _time = 0; // seconds since the test started
    int _timeScaleCount = 1;
    Fight::Hold _pace;
};

/// Creates the garage's test room when it's opened, and destroys it when it's closed.
class TestRoomMainFolder : public Component, public ITestRoom {
public:
    void SwitchTo(bool open) override;

    FIELDS_OF(Component, isTest, forTest_GadgetType, forTest_DeviceID, forTestEqupmentTier)

protected:
    void OnCreated() override { TestRoom() = this; }
    void OnFirstFrame() override;

private:
    Ref<SceneObject> _room;
    bool isTest = false; // opens the room immediately, with the item that is set in the fields below
    EquipmentType forTest_GadgetType{};
    int forTest_DeviceID = 1, forTestEqupmentTier = 1;
};
