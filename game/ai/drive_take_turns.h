#pragma once

#include "game/ai/drives.h"

/// The drive of invaders, which take turns attacking the player. A few attack at a time; each bites, jumps back and pauses. The others
/// circle around the player, each at its own distance.
class DriveTakeTurnsAI : public DriveFollowTargetAI {
public:
    explicit DriveTakeTurnsAI(std::vector<ActorType> targetsType);
    ~DriveTakeTurnsAI() override;
    void Run() override;
    void LogicEveryFrame() override;
    Vec3 TargetPositionToDrive() const override;

protected:
    void Aim() override;

private:
    bool TakesTurns() const;
    void FindFellows();
    void TakeTurn();
    void SetAttacking(bool attacks);
    void Bite();
    Vec3 Circle(int rank) const;
    void KeepClawsApart() const;

    Ref<IActor> _car;
    std::vector<Ref<IActor>> _near; // teammates close to this car, which it steers away from
    Vec3 _separation;               // direction away from the cars in `_near`; zero close to the target
    Vec3 _predicted;                // predicted position of the target
    float _distance = 0;            // distance to `_predicted`
    Vec3 _circle;                   // where this car waits for its turn, relative to the target
    bool _isAttacking = false;
    bool _isAlone = false;      // no other car takes turns with this one; bosses and minions don't count
    bool _rests = false;        // during the current pause
    int _pause;                 // physics steps until this car may attack
    int _bites = 0, _steps = 0; // physics steps of the current attack: spent biting, and in total
};
