#pragma once

#include "game/contracts/cars.h"

/// A car that allows every action and ignores it.
struct ObedientCar : virtual ICarMovable {
    bool CanGo() const override { return true; }
    void SetCanGo(bool) override {}
    bool CanTurn() const override { return true; }
    void SetCanTurn(bool) override {}
    bool OnGround() const override { return true; }
    bool OnGroundOnCar() const override { return false; }
    void SetTurnLeft(bool) override {}
    void SetTurnRight(bool) override {}
    void MoveForward() override {}
    void MoveBack() override {}
    void Stop() override {}
};
