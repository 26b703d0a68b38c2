#pragma once

#include "engine/scene/component.h"
#include "game/contracts/fight.h"
#include "game/contracts/hud.h"

class AliensFactory;
class CameraController;
class Car_Civil;
class Car_Player;
class CivilFactory;
class PlayersFactory;

/// Base of every playable level. Lists the actors, connects the player's controls and shakes the camera at explosions. Cars and weapons
/// use the level through `Fight`.
class AbstractLevelController : public Component, public AbstractFight {
public:
    static inline std::shared_ptr<::AliensFactory> AliensFactory;
    static inline std::shared_ptr<::CivilFactory> CivilFactory;
    static inline std::shared_ptr<::PlayersFactory> PlayersFactory;

    /// Returns the current level or match; null elsewhere.
    static AbstractLevelController* Running() { return _running.Get(); }
    /// Drops the lists of actors. Called by `Frame::Reset`.
    static void Reset();

    /// Returns the human player's car, or null before it is created.
    virtual Car_Player* Player() const = 0;
    Event<> onStartLevel, onEndGame;

    /// Returns enemies, then civilian cars, then player cars.
    ActorList GetActors() const override;
    Car_Enemy* CreateEnemyByType(Pool::Enemy type, Vec3 position, const Quat& rotation) override;
    CameraController* CameraControllerSystem() const { return _cameraControllerSystem.Get(); }

    FIELDS_OF(Component, _cameraControllerSystem)

protected:
    static constexpr float BOOM_POWER_DURING_COEF = 0.08f;

    void OnCreated() override;
    void OnDisabled() override { EndPlay(); }
    void EndPlay();
    /// Ends the fight before the result is shown: all cars stop driving and biting.
    void EndFight();
    virtual void Init();
    virtual void OnCreatedCivil(Car_Civil& civil);
    virtual void OnCreatedAlien(Car_Enemy& enemy);
    void OnCreatedPlayer(Car_Player& player);
    /// Connects the player's car with the HUD: its controls, turbo, bombs and pickups. In the tutorial level the car doesn't start
    /// driving yet.
    void Connect(Car_Player& player, IHUD_Facade& screen, bool isTutorialLevel);

    Ref<CameraController> _cameraControllerSystem;

private:
    static inline Ref<AbstractLevelController> _running;
};
