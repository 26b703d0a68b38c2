#include "game/debug/phone.h"

#include "engine/app/app.h"
#include "engine/device/servers.h"
#include "engine/device/stand_ins.h"
#include "engine/net/network.h"
#include "engine/scene/time.h"

#include <chrono>

Phone::Phone(DateTime date) : _date(date) { SetConnected(true); }
Phone::~Phone() {
    DateTime::UseRealDeviceTime();
    TheStandIns().reachability = Reachability::Local;
    Servers::Behave({});
    Network::SetPatience(0);
}

void Phone::Tick() {
    _date = _date.AddSeconds(double(Time::RealDelta()));
    DateTime::SetDeviceTime(_date);
}

void Phone::PutAside(TimeSpan away) {
    App::SetFocused(false);
    App::SetPaused(true);
    _date += away;
    DateTime::SetDeviceTime(_date);
    TellServers();
    App::SetPaused(false);
    App::SetFocused(true);
}

void Phone::SetConnected(bool isConnected) {
    _isConnected = isConnected;
    TheStandIns().reachability = isConnected ? Reachability::Local : Reachability::None;
    Network::SetPatience(isConnected ? 1 : 0); // servers that answer can't keep up with virtual time
    TellServers();
}

/// They have a clock of their own, and it agrees with the phone's.
void Phone::TellServers() const {
    DateTime::UseRealDeviceTime();
    const TimeSpan ahead = _date - DateTime::UtcNow();
    DateTime::SetDeviceTime(_date);
    Servers::Behave({.clockAhead = ahead.TotalSeconds(), .echoes = _isConnected ? -1 : 0});
}
