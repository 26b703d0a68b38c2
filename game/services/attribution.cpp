#include "game/services/attribution.h"

#include "engine/device/tracking.h"
#include "game/contracts/service_hooks.h"

namespace {
const Subscription atStart = ServiceHooks::Get().onStartServices.AddForever([] {
    AppsFlyerWrapper::Instance().Init();
    AdjustWrapper::Instance().Init();
});
}

AppsFlyerWrapper& AppsFlyerWrapper::Instance() {
    static AppsFlyerWrapper wrapper;
    return wrapper;
}

void AppsFlyerWrapper::Init() { Tracking::Send({Tracking::Channel::Attribution, "start", "", ""}); }

void AppsFlyerWrapper::LogEvent(const std::string& ev, const std::map<std::string, std::string>& eventValues) {
    for (const auto& [name, value] : eventValues) Tracking::Send({Tracking::Channel::Attribution, ev, name, value});
}

AdjustWrapper& AdjustWrapper::Instance() {
    static AdjustWrapper wrapper;
    return wrapper;
}
