#include "engine/device/notifications.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/net/codec.h"
#include "engine/scene/frame.h"
#include "engine/store/json.h"

#include <algorithm>
#include <climits>
#include <set>
#include <utility>

namespace Notifications {
Event<const Notification&> onReceived;

namespace {
/// The scheduled notifications, as the operating system would remember them.
struct List {
    int lastId = 0;
    std::vector<Notification> waiting;
    FIELDS(lastId, waiting)
};

std::set<std::string> channels;

std::filesystem::path File() { return Files::Data() / "notifications.json"; }
void Save(const List& list) { Files::WriteUnsynced(File(), Json::Write(list)); }

void ShowDue();

List& Get() {
    static List list;
    static int start = -1;
    if (start == StandIns::Get().starts) return list;
    start = StandIns::Get().starts;
    list = {};
    if (const auto text = Files::Read(File())) Json::Read(*text, list);
    // Notifications that came due while the game wasn't running have been shown by the operating system.
    std::erase_if(list.waiting, [](const Notification& each) { return each.time <= DateTime::UtcNow(); });
    Frame::AddCallback(Frame::Stage::Input, ShowDue);
    return list;
}

void ShowDue() {
    constexpr double Latest = 5; // minutes; older notifications came due while the computer was asleep, and the system has shown them
    List& list = Get();
    for (size_t i = 0; i < list.waiting.size();) {
        if (list.waiting[i].time > DateTime::UtcNow()) {
            ++i;
            continue;
        }
        const Notification notification = list.waiting[i];
        list.waiting.erase(list.waiting.begin() + std::ptrdiff_t(i));
        Save(list);
        if (notification.isShownInGame && notification.time.AddMinutes(Latest) > DateTime::UtcNow()) Device::ShowMessage(notification.text);
        onReceived(notification);
    }
}
}

void AddChannel(const std::string& id, const std::string&, const std::string&, int) { channels.insert(id); }

int Schedule(Notification notification) {
    if (!channels.contains(notification.channel)) Log::Error("There is no notification channel \"{}\"", notification.channel);
    List& list = Get();
    list.lastId = std::clamp(list.lastId, 0, INT_MAX - 1) + 1;
    notification.id = list.lastId;
    notification.time = notification.time.ToUtc();
    list.waiting.push_back(notification);
    Save(list);
    return notification.id;
}

void Cancel(int id) {
    List& list = Get();
    if (std::erase_if(list.waiting, [id](const Notification& each) { return each.id == id; }) > 0) Save(list);
}

void CancelAll() {
    List& list = Get();
    if (list.waiting.empty()) return;
    list.waiting.clear();
    Save(list);
}

std::vector<Notification> Scheduled() { return Get().waiting; }
}

namespace Push {
namespace {
std::string userId;
}

void Start(const std::string&) {
    const auto file = Files::Data() / "push_id";
    userId = Files::Read(file).value_or("");
    if (!userId.empty()) return;
    CallLater([file] {
        userId = Codec::ToHex(Codec::RandomBytes(16));
        Files::Write(file, userId);
    });
}
const std::string& UserId() { return userId; }
}
