#include "game/places/place_ground.h"

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/store/json_document.h"

namespace {
PlaceGround Read(const std::string& place, JsonDocument row) {
    PlaceGround ground;
    for (const auto& [kind, color] : row.at("paints").items()) ParseValue(ground.paints[kind], color.get<std::string>());
    row.erase("paints");
    for (const std::string& mistake : Json::Read(row, &ground, TypeOf<PlaceGround>())) Log::Error("places.json, {}: {}", place, mistake);
    return ground;
}
}

const std::map<std::pair<std::string, std::string>, PlaceGround>& PlaceGround::All() {
    static const std::map<std::pair<std::string, std::string>, PlaceGround> grounds = [] {
        std::map<std::pair<std::string, std::string>, PlaceGround> read;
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
    return grounds;
}

const PlaceGround& PlaceGround::Of(const std::string& place, const std::string& hour) {
    auto found = All().find({place, hour});
    if (found == All().end()) found = All().find({place, ""});
    if (found == All().end()) throw std::runtime_error("nobody drives in \"" + place + "\"");
    return found->second;
}
