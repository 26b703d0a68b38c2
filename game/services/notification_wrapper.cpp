#include "game/services/notification_wrapper.h"

#include "engine/core/log.h"
#include "engine/device/notifications.h"
#include "engine/scene/routine.h"
#include "game/contracts/service_hooks.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/services/build_settings.h"

namespace {
constexpr int HighImportance = 4;

const Subscription atStart = ServiceHooks::Get().onStartServices.AddForever([] {
    NotificationWrapper::InitAndroid();
    OneSignalManager::Init();
});

/// Removes the first record of that id, if there is one.
void Forget(int id, std::string_view why) {
    auto& records = Progress::game().LocalNotifications;
    const auto record = FindRecord(records, [id](const auto& each) { return each.id == id; });
    if (!record) return;
    Log::Info("{} {}   {}   {}   {}   {}", why, record->id, record->idChanel.value_or(""), record->Text.value_or(""), record->Title.value_or(""),
              record->FireTime.ToIso());
    std::erase(records, record);
}
}

void NotificationWrapper::InitAndroid() {
    for (const int channel : {0, 1, 2, 3, 10, 11, 12, 13, 101, 102})
        RegistrationChannel(Format("channel{}", channel), Format("Default channel {}", channel));
    static const Subscription received =
        Notifications::onReceived.AddForever([](const auto& notification) { Forget(notification.id, "REMOVE NOTIFI EVENT"); });
    ClearAll();
    ServiceHooks::Get().scheduleNotification.SetHandler([](int channel, const std::string& title, const std::string& text, int seconds) {
        return ScheduleLocalNotification(channel, title, text, float(seconds));
    });
    ServiceHooks::Get().clearNotification.SetHandler(Clear);
    ServiceHooks::Get().cancelNotifications.SetHandler(ClearAll);
}

void NotificationWrapper::RegistrationChannel(const std::string& id, const std::string& name) {
    Notifications::AddChannel(id, name, "Generic notifications", HighImportance);
}

int NotificationWrapper::ScheduleLocalNotification(int id, const std::string& title, const std::string& message, float time) {
    const DateTime now = DateTime::UtcNow(), fires = now.AddSeconds(time);
    Log::Info("NOTIFI TIME ==> {}, now {}, in {} s", fires.ToIso(), now.ToIso(), (fires - now).TotalSeconds());
    return Notifications::Schedule({0, Format("channel{}", id), title, Localizator::ByKey(message), fires, true});
}

int NotificationWrapper::ScheduleLocalNotification(const std::string& idChanel, const std::string& title, const std::string& message, DateTime time) {
    return Notifications::Schedule({0, idChanel, title, Localizator::ByKey(message), time.ToUtc(), false});
}

void NotificationWrapper::Clear(int id) {
    Notifications::Cancel(id);
    Forget(id, "REMOVE NOTIFI");
}

void NotificationWrapper::ClearAll() { Notifications::CancelAll(); }

namespace {
Routine KeepUserId() {
    co_await Until([] { return !Push::UserId().empty(); });
    Progress::settings().OneSinalUserId = Push::UserId();
    Log::Info("Push messages are ready");
}
}

bool OneSignalManager::Init() {
    static const bool started = [] {
        Push::Start(BuildSettings::Get().pushApplication);
        Routines::Start(nullptr, KeepUserId());
        return true;
    }();
    return started;
}
