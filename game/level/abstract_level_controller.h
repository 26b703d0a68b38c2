#pragma once

#include "game/ai/keyboard_driver.h"
#include "game/contracts/hud.h"
#include "game/contracts/items.h"
#include "game/level/factories.h"

class CameraController;
struct Place;

/// What every playable level has: its actors, the flag that says whether one plays, the player's controls and a camera that
/// shakes. Others reach all of it without knowing which kind of level runs.
class AbstractLevelController : public Component {
public:
    /// Cars drive, weapons hurt and clocks run only while this is set.
    static inline bool IsGamePlay = false;
    /// The actors of the present level, anew at each call: enemies, civil cars, player cars, and what else the level has.
    static inline ActorsGetter FuncGetActors;
    static inline std::shared_ptr<::AliensFactory> AliensFactory;
    static inline std::shared_ptr<::CivilFactory> CivilFactory;
    static inline std::shared_ptr<::PlayersFactory> PlayersFactory;
    /// What every collected quantity passes through before it counts.
    using AddResourceHandler = std::function<int(ResourcesType, int)>;
    static inline std::vector<std::pair<const void*, AddResourceHandler>> handlersOnAddResource;
    /// Of the damage that the player's own car takes in the arena.
    static inline float ArenaDamageCoefficient = 1;

    /// Strength of the sun.
    static float GetLightStart();
    static void LightCheng(float intensity);
    /// Enemies and civil cars, all of them.
    static void SetDecelerating(bool on, float deltaSpeed);
    /// Stops the campaign's clocks.
    static void SetFreezeTime(bool freeze);
    static Car* TryGetCarByInstanceID(int instanceID, bool isCheckEnemy, bool isCheckCivil, bool isCheckPlayer);
    /// As before the first level. Part of Frame::Reset.
    static void Reset();

    virtual Event<>& onStartLevel() = 0;
    virtual Event<>& onEndGame() = 0;
    Event<IActor&> onNewActor;

    virtual ActorList GetActors() const;
    /// For what no factory made.
    void AddActor(IActor& actor) { _otherActors.push_back(&actor); }
    virtual std::vector<IBonus*> GetBonuses() const { return {}; }
    CameraController* CameraControllerSystem() const { return _cameraControllerSystem.Get(); }

    FIELDS_OF(Component, _cameraControllerSystem)

protected:
    static constexpr float BOOM_POWER_DURING_COEF = 0.08f;

    void OnCreated() override;
    void OnDestroyed() override;
    virtual void Init();
    virtual void OnCreatedCivil(Car_Civil& civil) { onNewActor(civil); }
    virtual void OnCreatedAlien(Car_Enemy& enemy) { onNewActor(enemy); }
    void OnCreatedPlayer(Car_Player& player) { onNewActor(player); }
    void ApplyControllsToPlayer(bool isTutorialLevel, Car_Player& player, IControlsOwner& hud);

    Ref<CameraController> _cameraControllerSystem;
    std::unique_ptr<KeyboardCarController> _keyboardCarController;

private:
    static Place* CentralLight();

    std::vector<Ref<IActor>> _otherActors;
};
