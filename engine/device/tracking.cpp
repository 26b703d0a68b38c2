#include "engine/device/tracking.h"

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/device/stand_ins.h"

#include <chrono>
#include <cmath>
#include <fstream>
#include <utility>

namespace Tracking {
namespace {
constexpr size_t Kept = 1000;
constexpr std::uintmax_t LargestFile = 4 << 20;
std::vector<Event> sent;

std::string OneLine(std::string text) {
    for (char& c : text)
        if (c == '\t' || c == '\n' || c == '\r') c = ' ';
    return text;
}
}

void Send(Event event) {
    const auto path = Files::Data() / "events.txt";
    std::error_code error;
    if (std::filesystem::file_size(path, error) > LargestFile && !error) std::filesystem::rename(path, path.string() + ".old", error);
    std::ofstream(path, std::ios::app) << EnumName(event.channel) << '\t' << OneLine(event.name) << '\t' << OneLine(event.parameter) << '\t'
                                       << OneLine(event.value) << '\n';
    if (sent.size() >= Kept) sent.erase(sent.begin());
    sent.push_back(std::move(event));
}

std::vector<Event> TakeSent() { return std::exchange(sent, {}); }
}

namespace Telemetry {
Event<const std::string&> onUploaded;

namespace {
using Clock = std::chrono::steady_clock;
struct Wait {
    std::string name;
    Clock::time_point start;
};
std::vector<Wait> waits;
}

std::string Start() { return "OK"; }
void Begin(std::string wait) { waits.push_back({std::move(wait), Clock::now()}); }
void End(std::string_view name) {
    std::erase_if(waits, [&](const Wait& wait) {
        if (!name.empty() && wait.name != name) return false;
        const float seconds = std::chrono::duration<float>(Clock::now() - wait.start).count();
        CallLater([request = Format("{}, {} s", wait.name, std::round(seconds * 100) / 100)] { onUploaded(request); });
        return true;
    });
}
}
