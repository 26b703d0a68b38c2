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

/// What every playable level has: its actors, the player's controls and a camera that shakes. Whoever fights in it asks
/// `Fight` for all of this.
class AbstractLevelController : public Component, public AbstractFight {
public:
    static inline std::shared_ptr<::AliensFactory> AliensFactory;
    static inline std::shared_ptr<::CivilFactory> CivilFactory;
    static inline std::shared_ptr<::PlayersFactory> PlayersFactory;

    /// The level or match that one is in; null elsewhere.
    static AbstractLevelController* Running() { return _running.Get(); }
    /// As before the first level. Part of Frame::Reset.
    static void Reset();

    /// The human one's car, once it was made.
    virtual Car_Player* Player() const = 0;
    Event<> onStartLevel, onEndGame;

    /// Enemies, civil cars, player cars.
    ActorList GetActors() const override;
    Car_Enemy* CreateEnemyByType(Pool::Enemy type, Vec3 position, const Quat& rotation) override;
    CameraController* CameraControllerSystem() const { return _cameraControllerSystem.Get(); }

    FIELDS_OF(Component, _cameraControllerSystem)

protected:
    static constexpr float BOOM_POWER_DURING_COEF = 0.08f;

    void OnCreated() override;
    void OnDisabled() override { EndPlay(); }
    void EndPlay();
    /// The result comes: nobody plays, drives or bites any more.
    void EndFight();
    virtual void Init();
    virtual void OnCreatedCivil(Car_Civil& civil);
    virtual void OnCreatedAlien(Car_Enemy& enemy);
    void OnCreatedPlayer(Car_Player& player);
    /// That screen drives the player's car and shows what it has and finds. In the first lesson it doesn't drive by itself yet.
    void Connect(Car_Player& player, IHUD_Facade& screen, bool isTutorialLevel);

    Ref<CameraController> _cameraControllerSystem;

private:
    static inline Ref<AbstractLevelController> _running;
};
