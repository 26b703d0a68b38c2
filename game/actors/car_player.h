#pragma once

#include "game/actors/car.h"
#include "game/weapons/equipment_system.h"

class Animator;
class BarSystem;
class CarSound;
class IPlayerModel;

/// The player's car, and every car in the arena. Carries equipment, has a turbo, collects things and can be revived.
class Car_Player : public Car, public virtual IEquipmentable, public virtual ICarPlayer {
public:
    // Set-up, in this order
    void GUI_SetListeners(std::function<void(float)> turbo, std::function<void(int)> bomb);
    void Init() override;
    /// Mounts the equipment of `playerModel`.
    void ReInitEquipments(const IPlayerModel& playerModel);
    void ActiveAllEquipments();
    void SetSoundListener(Transform& listener);

    // Driving
    void MoveBack() override;
    bool TryUseTurbo() override;
    void PressTurbo() override;
    bool TryUseBomb() override;
    void TurboAdd(float count) override { TurboAdd(count, true); }
    void TurboAdd(float count, bool needShow);
    void StopTurbo();

    float CurrentTurbo() const override { return Turbo_CurrentPercent; }
    float MaxTurbo() const override { return 100; }
    int CurrentBombCount() const override;
    float CurrentHP() const override { return Car::CurrentHP(); }
    float StartHP() const override { return HP_StartPoints; }
    void AddBomb(int quantity) override;
    void AddMedkitHp(float points) override;
    void SetSpeedGadget(float percent) override { Car::SetSpeedGadget(percent); }
    void CollectObject(Contracts::CollectibleObject::Types type, float count) override;
    void EatAction(IActor& actor) override;
    void TakeDamage(IActor* attacker, DamageType type, float damage, const Weapon& by = {}) override;
    void KillCompletely() override;
    void Revive() override;
    void SetEndGame() override;
    void SetUnDeath() { _unDeath = Protect(); }
    void SetTutorial() { _isTutorial = true; }
    bool IsDrivenByPlayer() const { return IsThisPlayer; }
    /// True while the car's nose touches a wall or something else that never moves.
    bool IsAtWall() const;
    /// Marks the car as an opponent's: changes the color of its health bar, hides its turbo bar, and keeps its turbo from dimming the
    /// light.
    void SetOpponent();
    void SetHP_TutboBars_Enabled(bool shown);
    void ReInitGUI();
    BombEquipmentSystem* BombSystem() const { return _bombsEquipmentSystem.Get(); }
    const std::vector<Ref<AbstractEquipmentSystem>>& Systems() const { return _systems; }
    template<class T> T* System() const {
        for (const auto& system : _systems)
            if (auto* found = dynamic_cast<T*>(system.Get())) return found;
        return nullptr;
    }

    Event<IActor&> onDeathPVP;
    Event<> onActorDeath, onActorRevive, OnTurboStart, OnTurboStop;
    Event<Contracts::CollectibleObject::Types, int> onCollect;
    Event<float> OnAddMedkitHp;

    bool IsThisPlayer = true;    ///< false for opponents' cars in the arena
    bool isCanTakeDmg = true;    ///< false also keeps the car from driving
    bool hasTurboSwitch = false; ///< each press of the turbo button turns the turbo on or off
    float damageFactor = 1;      ///< multiplier for the damage taken, set by the level or the league
    float Turbo_CurrentPercent = 100, Turbo_ExpensePercentPerFrame = 1;

    FIELDS_OF(Car, _bombsEquipmentSystem, SoundListener_Connector, carSound, bar, turboBar, PoliceBack_ON, PoliceBack_Speed, GoBack_SpeedAcseleration,
              GoBack_MaxSpeed, minDistToDecelerationEnemies, angleToDecelerationEnemies, timeDeceleratingEnemies, substractSpeedDeceleratingEnemies,
              StabilizeON_FB, Turbo_ExpensePercentPerFrame, Turbo_SpeedAcseleration, Turbo_MaxSpeed, TurboSection_Time, turboEffects, Mounts)

    Ref<CarSound> carSound;

protected:
    void OnFirstFrame() override;
    void OnStep() override;
    void OnFrame() override;
    void OnContactEnter(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override;
    bool GetDmgByType(const Hit& hit) override;
    void OnGroundCollison(bool ground) override;
    bool OnTurnOn() override;

private:
    void TurnOnTheSpot();
    void SlowEnemies();
    void StabilizePitch();
    void DriveTurbo();
    Routine EndTurboSection();
    void ShowHp();
    void HearHunters();
    void ShowMounts(bool shown);

    Ref<BombEquipmentSystem> _bombsEquipmentSystem;
    std::vector<Ref<AbstractEquipmentSystem>> _systems;
    Ref<Transform> SoundListener_Connector;
    Ref<BarSystem> bar, turboBar;
    std::vector<Ref<SceneObject>> turboEffects; // shown while the turbo is on
    Ref<Animator> Mounts;
    std::function<void(float)> OnTurboCheng;
    std::function<void(int)> OnBombCheng;

    bool PoliceBack_ON = true;
    float PoliceBack_Speed = 5;
    float GoBack_SpeedAcseleration = 15, GoBack_MaxSpeed = 50;
    float minDistToDecelerationEnemies = 14, angleToDecelerationEnemies = 50, timeDeceleratingEnemies = 2.5f, substractSpeedDeceleratingEnemies = 50;
    bool StabilizeON_FB = true;
    float Turbo_SpeedAcseleration = 50, Turbo_MaxSpeed = 500, TurboSection_Time = 0.4f;

    bool _policeBack = false;
    int _currentFrameToFreezingEnemies = 0;
    // When something last touched that side of the car, or a wall its nose
    double _touchedLeft = -1, _touchedRight = -1, _touchedWall = -1;
    bool _turboWork_Section = false, _isTurboOn = false;
    std::shared_ptr<const void> _turboInWork, _unDeath; // protect the car while they are set
    RoutineHandle _section;
    bool _isTutorial = false;
    int _counterCollisionSound = 0, _flight = 0;
    float _sinceHurt = 0, _sinceGrowl = 0; // seconds
    Ref<IActor> _hunter;                   // the enemy close behind
};
