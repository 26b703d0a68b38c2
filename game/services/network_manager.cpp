#include "game/services/network_manager.h"

#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/device/server_config.h"
#include "engine/net/network.h"
#include "engine/scene/time.h"
#include "engine/store/json.h"
#include "engine/store/preferences.h"
#include "game/contracts/service_hooks.h"
#include "game/services/network_helper.h"

COMPONENT(NetworkManager)
COMPONENT(AutoCheckerInternetConnection)

namespace {
constexpr const char* CheckKey = "race_network_next_check";
constexpr const char* AddressDocument = "/admin/project/getconfig/8/77/settings.json";
constexpr const char* SwitchDocument = "/admin/project/getconfig/14/126/settings.json";
constexpr int64_t LastSecond = 253'402'300'799; // the end of the year 9999

const bool tellsTime = ServiceHooks::Get().loadTime.SetHandler(
    [](auto onComplete, auto onError) { NetworkManager::Instance().LoadTime(std::move(onComplete), std::move(onError)); });

void WriteLog(const std::string& text) { Log::Info("Network Manager -> {}", text); }

Network::PingOptions Hello(int count, float pause) {
    const ServerConfig& config = ServerConfig::Get();
    return {.host = config.checkHost, .port = config.checkPort, .text = "Hello", .count = count, .replyTimeout = 1, .pause = pause};
}

struct NetworkCheckAvailable {
    bool checkStartNet = false;
    FIELDS(checkStartNet)
};
}

NetworkManager& NetworkManager::Instance() {
    static Ref<NetworkManager> instance;
    if (!instance) {
        SceneObject& object = SceneObject::Create("__NetworkManager");
        Scenes::MakePersistent(object);
        instance = &object.Add<NetworkManager>();
    }
    return *instance;
}

void NetworkManager::OnCreated() {
    _serverTime = ServerConfig::Get().timeServer;
    Start(UpdateAddress());
    if (Preferences::Has(CheckKey)) _checkStartNet = Preferences::GetText(CheckKey) != "False";
    else Preferences::SetText(CheckKey, "True");
    Start(UpdateSwitch());
    Start(ListenToNetwork());
}

void NetworkManager::LoadTime(std::function<void(DateTime)> onComplete, Callback errorTime) {
    _onComplete = std::move(onComplete);
    _errorLoad = std::move(errorTime);
    _request.Stop();
    _request = Start(RequestTime());
}

void NetworkManager::ErrorLoadTime() {
    if (const Callback call = _errorLoad) call();
}

Routine NetworkManager::RequestTime() {
    const auto request = Http::Get(_serverTime, {.allowsPlainHttp = true});
    for (float elapsed = 0; !request->IsDone() && elapsed <= 5; elapsed += Time::RealDelta()) co_await NextFrame();
    if (request->IsOk()) co_return ReadTime(request->Body());
    if (request->IsDone()) WriteLog("no time: " + request->Error());
    ErrorLoadTime();
}

void NetworkManager::ReadTime(const std::string& body) {
    const auto seconds = ParseLong(body);
    if (!seconds || *seconds < 0 || *seconds > LastSecond) {
        Log::Error("Network Manager -> exception {}{}", seconds && *seconds >= 0 ? "" : "parser ", body.substr(0, 200));
        ErrorLoadTime();
        return;
    }
    if (const auto call = _onComplete) call(DateTime::FromUnixSeconds(double(*seconds)));
}

Routine NetworkManager::UpdateAddress() {
    const auto request = NetworkHelper::Request(AddressDocument);
    co_await Until([&] { return request->IsDone(); });
    const std::string address(Trim(request->Body()));
    // The document consists of just the address. An error page must not be mistaken for one.
    const bool isAddress =
        (address.starts_with("https://") || address.starts_with("http://")) && address.find_first_of(" \r\n<") == std::string::npos;
    if (!request->IsOk() || !isAddress || address == _serverTime) co_return;
    WriteLog("new time server " + address);
    _serverTime = address;
}

Routine NetworkManager::UpdateSwitch() {
    WriteLog("Start load json");
    const auto request = NetworkHelper::Request(SwitchDocument);
    co_await Until([&] { return request->IsDone(); });
    NetworkCheckAvailable check;
    std::string reason;
    if (!request->IsOk() || !Json::ReadExternal(request->Body(), check, reason)) {
        WriteLog("wait load json error");
        co_return;
    }
    _checkStartNet = check.checkStartNet;
    WriteLog(Format("wait load json complete, result {}", _checkStartNet ? "True" : "False"));
}

Routine NetworkManager::ListenToNetwork() {
    for (int errors = 0;;) {
        while (_isPause) co_await RealSeconds(0.5f);
        const auto echo = std::make_shared<std::optional<Network::PingResult>>();
        Network::Ping(Hello(1, 2.5f), [echo](Network::PingResult got) { *echo = got; });
        co_await Until([&] { return echo->has_value(); });
        if ((*echo)->replies > 0) _isNetworkAvailable = true;
        errors += (*echo)->errors;
        if (errors > 5) _isNetworkAvailable = false;
    }
}

void NetworkManager::CheckInternetReachabilityFunc(const Callback& onInternetAvailable, const Callback& onInternetError) const {
    (Device::GetReachability() != Reachability::None ? onInternetAvailable : onInternetError)();
}

void NetworkManager::CheckRealInternet(Callback onInternetAvailable, Callback onInternetError) {
    Network::Ping(Hello(5, 0.5f), [self = Ref(this), onInternetAvailable, onInternetError](Network::PingResult echo) {
        if (echo.replies > 0 && self) self->_isNetworkAvailable = true;
        (echo.replies >= 2 ? onInternetAvailable : onInternetError)();
    });
}

AutoCheckerInternetConnection& AutoCheckerInternetConnection::Run(int delayMS, std::function<void(ConnectionStates)> onChenged) {
    auto& checker = SceneObject::Create("").Add<AutoCheckerInternetConnection>();
    checker._delayTime = float(delayMS) / 1000;
    checker._isRunned = true;
    checker.onChenged.Add(checker, std::move(onChenged));
    return checker;
}

void AutoCheckerInternetConnection::OnStep() {
    if (!_isRunned) return;
    if (_delayTime > _delayTimeCurrent) {
        _delayTimeCurrent += Time::Delta();
        return;
    }
    _delayTimeCurrent = 0;
    // The scene may be destroyed before the check ends.
    const auto receive = [self = Ref(this)](ConnectionStates state) {
        return [self, state] {
            if (self) self->_receivedState = state;
        };
    };
    NetworkManager::Instance().CheckRealInternet(receive(ConnectionStates::Available), receive(ConnectionStates::NotAvailable));
}

void AutoCheckerInternetConnection::OnFrame() {
    if (_current == _receivedState) return;
    _current = _receivedState;
    onChenged(_current);
}
