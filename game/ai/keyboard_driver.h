#pragma once

#include "engine/scene/component.h"
#include "game/contracts/cars.h"

#include <string>

/// Steers by keys. The direction that was held first wins; both drive backwards.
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

/// Keys for a whole car: turning, bombs and turbo. Runs beside the car's own drive.
class KeyboardCarController : public Tracked {
public:
    explicit KeyboardCarController(Component& carPlayer);
    /// Throws while it runs.
    void Run();
    void Stop();
    bool IsRunned = false;

private:
    void OnUpdate();

    Ref<ICarPlayer> _car;
    KeyboardCarDriver _keyboardCarDriver;
};
