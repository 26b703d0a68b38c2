#include "game/ai/keyboard_driver.h"

#include "engine/input/input.h"
#include "game/shell/every_frame_checker.h"

#include <algorithm>

INTERFACE(ICarPlayer)

namespace {
const std::vector<std::string> KeysUseBomb = {"Space"}, KeysUseTurbo = {"X", "M"};

template<class Test> bool Any(const std::vector<std::string>& keys, Test test) {
    return std::ranges::any_of(keys, [&](const std::string& key) { return test(key); });
}
}

void KeyboardCarDriver::LogicEveryFrame() {
    if (!IsRunned) return;
    ICarMovable& car = CarMovable();
    const bool both = Any(data.keyCodesBoth, Input::KeyHeld);
    const bool left = both || Any(data.keyCodesLeft, Input::KeyHeld), right = both || Any(data.keyCodesRight, Input::KeyHeld);
    if (!left && _isPressedTurnLeft) car.SetTurnLeft(_isPressedTurnLeft = false);
    if (!right && _isPressedTurnRight) car.SetTurnRight(_isPressedTurnRight = false);
    if (left) {
        if (!_isPressedTurnRight && !both) car.SetTurnLeft(true);
        _isPressedTurnLeft = true;
    }
    if (right) {
        if (!_isPressedTurnLeft && !both) car.SetTurnRight(true);
        _isPressedTurnRight = true;
    }
    if (_isPressedTurnLeft && _isPressedTurnRight) car.MoveBack();
    else car.MoveForward();
    car.IsPressedTurnLeft = _isPressedTurnLeft;
    car.IsPressedTurnRight = _isPressedTurnRight;
}

KeyboardCarController::KeyboardCarController(Component& carPlayer)
    : _car(dynamic_cast<ICarPlayer*>(&carPlayer)), _keyboardCarDriver({{"Left", "A"}, {"Right", "D"}, {"Down", "S"}}) {
    _keyboardCarDriver.SetCarMovable(dynamic_cast<ICarMovable*>(&carPlayer));
}
void KeyboardCarController::Run() {
    if (IsRunned) throw std::logic_error("Can not call Run() when IsRunned==True");
    IsRunned = true;
    EveryFrameChecker::Instance().Run();
    EveryFrameChecker::Instance().onUpdate.Add(*this, [this] { OnUpdate(); });
    _keyboardCarDriver.Run();
}
void KeyboardCarController::Stop() {
    IsRunned = false;
    if (EveryFrameChecker::Exists()) EveryFrameChecker::Instance().onUpdate.Remove(*this);
    _keyboardCarDriver.Stop();
}
void KeyboardCarController::OnUpdate() {
    if (!_car) return;
    _keyboardCarDriver.LogicEveryFrame();
    if (Any(KeysUseBomb, Input::KeyHeld)) _car->TryUseBomb();
    if (Any(KeysUseTurbo, Input::KeyHeld)) _car->TryUseTurbo();
}
