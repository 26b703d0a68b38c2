#include "game/bots/phone.h"

#include "engine/app/app.h"
#include "engine/device/servers.h"
#include "engine/device/stand_ins.h"
#include "engine/net/network.h"
#include "engine/scene/time.h"

Phone::Phone(DateTime date) : _date(date) {
    DateTime::SetDeviceTime(date);
    SetConnected(true);
}
Phone::~Phone() {
    SetConnected(true);
    Network::SetMaxFrameWait(0);
    DateTime::UseRealDeviceTime();
}

void Phone::Tick() {
    _date = _date.AddSeconds(double(Time::RealDelta()));
    DateTime::SetDeviceTime(_date);
}

void Phone::Suspend(TimeSpan away) {
    App::SetFocused(false);
    App::SetPaused(true);
    _date += away;
    DateTime::SetDeviceTime(_date);
    App::SetPaused(false);
    App::SetFocused(true);
}

void Phone::SetConnected(bool isConnected) {
    _isConnected = isConnected;
    StandIns::Get().reachability = isConnected ? Reachability::Local : Reachability::None;
    Network::SetMaxFrameWait(isConnected ? 1 : 0); // frames wait for real servers, since the game runs faster than real time
    Servers::Configure({.echoes = isConnected ? -1 : 0});
}
