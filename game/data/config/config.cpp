#include "game/data/config/config.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/store/json.h"
#include "engine/store/json_document.h"

namespace {
std::vector<void (*)()>& Reloaders() {
    static std::vector<void (*)()> reloaders;
    return reloaders;
}
std::set<std::string> damaged;
}

void LogMissingConfig(const std::string& className) { Log::Error("Error! {} == null. Check Resources!", className); }

namespace Configs {
bool Read(const std::string& resource, void* object, const Type& type) {
    const auto text = Files::Read(Files::Assets() / "config" / (resource + ".json"));
    if (!text) return false;
    std::string reason;
    const JsonDocument document = Json::Parse(*text, &reason);
    if (!reason.empty()) Log::Error("{}.json: {}", resource, reason);
    if (!document.is_object() || (document.contains("class") && document["class"] != type.name)) {
        Log::Error("{}.json holds no {}", resource, type.name);
        return false;
    }
    for (const std::string& mistake : Json::Read(document, object, type)) {
        Log::Error("{}.json, {}", resource, mistake);
        ReportCorrupt(resource);
    }
    return true;
}

void ReportCorrupt(const std::string& file) { damaged.insert(file); }
const std::set<std::string>& CorruptFiles() { return damaged; }

void AddReloader(void (*reload)()) {
    if (std::ranges::find(Reloaders(), reload) == Reloaders().end()) Reloaders().push_back(reload);
}
void Reload() {
    damaged.clear();
    for (const auto reload : Reloaders()) reload();
}
}
