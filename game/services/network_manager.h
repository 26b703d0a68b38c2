#pragma once

#include "engine/core/date_time.h"
#include "engine/scene/scenes.h"

#include <functional>

ENUM(ConnectionStates, Available, NotAvailable, Undefined)

/// Server time and connection checks. Created on first use, then kept for the whole run.
class NetworkManager : public Component {
public:
    using Callback = std::function<void()>;

    static NetworkManager& Instance();

    /// Requests the time from the server, for at most 5 seconds. A new request cancels the previous one.
    void LoadTime(std::function<void(DateTime)> onComplete, Callback errorTime);
    void ErrorLoadTime();

    /// Returns false when more than 5 checks have failed in this run. Always returns true while checks are disabled.
    bool NetworkAvailable() const { return !_checkStartNet || _isNetworkAvailable; }
    /// Calls one of the callbacks immediately, depending on whether the device reports a connection.
    void CheckInternetReachabilityFunc(const Callback& onInternetAvailable, const Callback& onInternetError) const;
    /// Sends five datagrams to the check host; two answers are enough. Takes 2.5 to 7.5 seconds.
    void CheckRealInternet(Callback onInternetAvailable, Callback onInternetError);

    FIELDS_OF(Component)

protected:
    void OnCreated() override;
    void OnFocus(bool focused) override { _isPause = !focused; }

private:
    Routine RequestTime();
    Routine UpdateAddress();
    Routine UpdateSwitch();
    Routine ListenToNetwork();
    void ReadTime(const std::string& body);

    std::string _serverTime; // address of the time server
    bool _checkStartNet = true;
    bool _isNetworkAvailable = true;
    bool _isPause = false;
    std::function<void(DateTime)> _onComplete;
    Callback _errorLoad;
    RoutineHandle _request;
};

/// Repeats `CheckRealInternet` during a match and raises an event when the state changes. Destroyed with its scene.
class AutoCheckerInternetConnection : public Component {
public:
    static AutoCheckerInternetConnection& Run(int delayMS, std::function<void(ConnectionStates)> onChenged);

    Event<ConnectionStates> onChenged;
    ConnectionStates Current() const { return _current; }
    bool IsRunned() const { return _isRunned; }
    void SetRunned(bool runned) { _isRunned = runned; }

    FIELDS_OF(Component)

protected:
    void OnStep() override;
    void OnFrame() override;

private:
    ConnectionStates _current = ConnectionStates::Undefined, _receivedState = ConnectionStates::Undefined;
    float _delayTime = 0, _delayTimeCurrent = 0;
    bool _isRunned = false;
};
