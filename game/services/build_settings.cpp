#include "game/services/build_settings.h"

#include "engine/store/json.h"

const BuildSettings& BuildSettings::Get() {
    static const BuildSettings settings = [] {
        BuildSettings read;
        Json::ReadAsset("config/build.json", read);
        return read;
    }();
    return settings;
}
