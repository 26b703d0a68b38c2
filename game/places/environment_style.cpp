#include "game/places/environment_style.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/store/json_document.h"

namespace {
EnvironmentStyle Read(const std::string& place, JsonDocument row) {
    EnvironmentStyle style;
    for (const auto& [kind, color] : row.at("paints").items()) ParseValue(style.paints[kind], color.get<std::string>());
    row.erase("paints");
    for (const std::string& mistake : Json::Read(row, &style, TypeOf<EnvironmentStyle>())) Log::Error("places.json, {}: {}", place, mistake);
    return style;
}
}

const std::map<std::pair<std::string, std::string>, EnvironmentStyle>& EnvironmentStyle::All() {
    static const std::map<std::pair<std::string, std::string>, EnvironmentStyle> styles = [] {
        std::map<std::pair<std::string, std::string>, EnvironmentStyle> read;
        const auto file = Json::Parse(Files::Read(Files::Assets() / "config" / "places.json").value_or(""));
        for (const auto& row : file.at("places")) {
            if (!row.contains("ground")) continue;
            const std::string place = row.at("name");
            read[{place, ""}] = Read(place, row.at("ground"));
            const auto hours = row.value("hours", JsonDocument::object());
            for (const auto& [hour, differs] : hours.items()) {
                JsonDocument ground = row.at("ground");
                if (differs.contains("ground")) ground.merge_patch(differs.at("ground"));
                read[{place, hour}] = Read(place, std::move(ground));
            }
        }
        return read;
    }();
    return styles;
}

const EnvironmentStyle& EnvironmentStyle::Of(const std::string& place, const std::string& hour) {
    auto found = All().find({place, hour});
    if (found == All().end()) found = All().find({place, ""});
    if (found == All().end()) throw std::runtime_error("nobody drives in \"" + place + "\"");
    return found->second;
}
