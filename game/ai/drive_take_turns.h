#pragma once

#include "game/ai/drives.h"

/// An invader's: it comes side by side with its pack, and they take turns at the player. Few go for him at a time; each of them
/// bites, jumps back and rests. The others circle around him, each at a distance of its own.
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
    void SetAttacks(bool attacks);
    void Bite();
    Vec3 Circle(int rank) const;
    void KeepClawsApart() const;

    Ref<IActor> _own;
    std::vector<Ref<IActor>> _near; // of its pack
    Vec3 _wayApart;                 // from them, until the prey is before its teeth
    Vec3 _soon;                     // where its prey will be in a moment
    float _way = 0;                 // to there
    Vec3 _circle;                   // where it waits, seen from its prey
    bool _attacks = false;
    int _pause;                 // steps until it may attack
    int _bites = 0, _steps = 0; // of this attack
};
