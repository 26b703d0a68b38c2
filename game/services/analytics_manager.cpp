#include "game/services/analytics_manager.h"

#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/device/tracking.h"
#include "game/contracts/items.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/equipment.h"
#include "game/data/config/game_constants.h"
#include "game/data/level_tally.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"

#include <algorithm>

COMPONENT(AnalyticsHandler)
COMPONENT(PerfomanceTuner)

namespace {
void ReplaceAll(std::string& text, std::string_view part, std::string_view by) {
    for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + by.size())) text.replace(at, part.size(), by);
}

const Subscription connected[] = {
    ServiceHooks::Get().onStartSession.AddForever(AnalyticsManager::StartSession),
    ServiceHooks::Get().onStartServices.AddForever([] { AnalyticsHandler::Instance(); }),
    ServiceHooks::Get().onStatistics.AddForever(AnalyticsManager::LogEventFA),
    ServiceHooks::Get().onStars.AddForever([](int stars) {
        using Manager = AnalyticsManager;
        Manager::LogEvent(Manager::EventCategoty::stars, Manager::EventAction::stars, std::to_string(stars));
    }),
    LevelTally::onRocketPart().AddForever([](int count) { AnalyticsManager::LogEvent("rocket_parts", "collected", std::to_string(count)); }),
    ServiceHooks::Get().onCarOwned.AddForever([](const std::string& car) {
        AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::cars_owned, AnalyticsManager::EventAction::cars_owned, car);
        AnalyticsManager::LogEventFA("cars_owned", "car", car);
    }),
};
}

void AnalyticsManager::StartSession() {
    const std::string version = Format("{}({})", Device::Version(), GameConstants::Instance().version);
    Tracking::Send({Tracking::Channel::Events, "session", "version", version});
    static const Subscription loads = Scenes::onLoaded.AddForever([](const Scene&, LoadMode) { TrackNewLevel(); });
}

void AnalyticsManager::TrackNewLevel() { Telemetry::End(); }

void AnalyticsManager::LogEvent(const std::string& category, std::string action, const std::string& label, int) {
    // The service knows these events by older names, without underscores.
    for (const char* known : {"classic_retention", "rolling_retention", "daily_bonus", "monster_saved"})
        if (action == known) std::erase(action, '_');
    Tracking::Send({Tracking::Channel::Events, category, action, label});
}

void AnalyticsManager::LogEvent(EventCategoty category, EventAction action, const std::string& label, int) {
    const bool isTutorial = action == EventAction::tutorial_flow_new || action == EventAction::tutorial_flow || action == EventAction::tutorial_new;
    if (isTutorial && Progress::game().isSkippedTutorial) return;
    const bool isShown =
        category == EventCategoty::tutorial_flow_new || category == EventCategoty::tutorial_flow || category == EventCategoty::cinematics;
    if (isShown && Game::isCanShowTutorialLogs) GameFuncs::ShowMessage(EnumName(action) + " - " + label);
    LogEvent(EnumName(category), EnumName(action), label);
}

void AnalyticsManager::TryLogEventIfUnique(EventCategoty category, EventAction action, const std::string& label) {
    auto& sent = Progress::analitics();
    if (sent.IsSendedUniqueLog(category, action, label)) return;
    auto record = std::make_shared<Progress::Analitics::UniqueLog>();
    record->category = category;
    record->action = action;
    record->log = label;
    sent.sendedUniqueLogs.push_back(std::move(record));
    LogEvent(category, action, label);
}

std::string AnalyticsManager::ConvertToValidStrFA(std::string input) {
    std::ranges::replace_if(
        input, [](char sym) { return !IsValidSymbol(sym); }, '_');
    ReplaceAll(input, "com_tarvolo_", "");
    ReplaceAll(input, "_discount", "_dis");
    return input;
}

void AnalyticsManager::LogEventFA(const std::string& eventName, const std::string& parameterName, const std::string& parameterValue) {
    Tracking::Event event{Tracking::Channel::Parameters, ConvertToValidStrFA(eventName), ConvertToValidStrFA(parameterName),
                          ConvertToValidStrFA(parameterValue)};
    Log::Info("Analytics LogEventFA => {} - {} - {}", event.name, event.parameter, event.value);
    if (event.parameter.empty()) event.value.clear();
    Tracking::Send(std::move(event));
}

void AnalyticsManager::TryLogEventIfUniqueFA(const std::string& eventName, const std::string& parametrName, const std::string& parametrValue) {
    auto& sent = Progress::analitics();
    if (sent.IsSendedUniqueLogFA(eventName, parametrName, parametrValue)) return;
    auto record = std::make_shared<Progress::Analitics::UniqueLogFA>();
    record->eventName = eventName;
    record->parametrName = parametrName;
    record->parametrValue = parametrValue;
    sent.sendedUniqueLogsFA.push_back(std::move(record));
    LogEventFA(eventName, parametrName, parametrValue);
}

void AnalyticsHandler::OnCreated() {
    Progress::Equipments::onAdded().Add(*this, [](Progress::Equipments::EquipmentData& item) {
        if (const auto* row = item.Config())
            AnalyticsManager::LogEvent("equipments", EnumName(item.type), Format("{}_TIER_{}", row->Name, item.tier));
    });
}

void PerfomanceTuner::OnFirstFrame() {
    Scenes::MakePersistent(Object());
    Log::Info("Telemetry: {}", Telemetry::Start());
    Telemetry::onUploaded.Add(*this, [](const std::string& request) { Log::Info("Telemetry uploaded with request name: {}", request); });
}
