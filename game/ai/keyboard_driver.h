#pragma once

#include "engine/scene/component.h"
#include "game/contracts/cars.h"

#include <string>

/// Steers the player's car with the keyboard. While both turn keys are held, the car first slows down and turns toward the side that
/// was pressed first. Then it reverses.
class KeyboardCarDriver : public AbstractDrive {
public:
    struct Data {
        std::vector<std::string> keyCodesLeft, keyCodesRight, keyCodesBoth;
    };
    explicit KeyboardCarDriver(Data data) : data(std::move(data)) {}
    void Run() override { IsRunned = true; }
    void Stop() override { IsRunned = false; }
    void LogicEveryFrame() override;

    const Data data;
    bool IsRunned = false;

private:
    bool _isPressedTurnLeft = false, _isPressedTurnRight = false;
};

/// Keyboard control of a whole car: steering, bombs and turbo. Runs alongside the car's own drive.
class KeyboardCarController : public Tracked {
public:
    explicit KeyboardCarController(Component& carPlayer);
    /// Throws if it's already running.
    void Run();
    void Stop();
    bool IsRunned = false;

private:
    void OnUpdate();

    Ref<ICarPlayer> _car;
    KeyboardCarDriver _keyboardCarDriver;
};
