#include "engine/app/app.h"
#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/device/servers.h"
#include "engine/net/network.h"
#include "engine/store/preferences.h"
#include "game/data/config/game_constants.h"
#include "game/debug/check_assets.h"
#include "game/foundation/localization.h"
#include "game/services/cloud_server.h"
#include "game/shell/every_frame_checker.h"
#include "game/shell/game.h"

#include <cstdio>

constexpr const char* Start = "PreSplash";

/// Initializes the game for runs that skip its first scenes, which normally do that.
bool InitGame() {
    if (!Preferences::UnreadableFile().empty()) return false;
    try {
        Game::Init("v1.0-" + GameConstants::Instance().version);
        EveryFrameChecker::Instance().Run();
        return true;
    } catch (const MissingConfig& error) {
        Log::Error("{}", error.what());
        return false;
    }
}

/// `--check`: reads all assets and logs the errors in them.
int Check() {
    Log::SetPrintLevel(Log::Level::Error);
    const bool isSound = CheckAssets();
    if (isSound) std::puts("All tables, templates, looks and sounds can be read.");
    Workers::Quit();
    return isSound ? 0 : 1;
}

int main(int count, char** arguments) {
    if (count == 2 && std::string_view(arguments[1]) == "--check") return Check();
    App::Options options;
    options.title = "Autovore 5";
    options.icon = "beetle";
    options.scene = Start;
    if (!App::ReadArguments(count, arguments, options)) return 2;
    if (count == 1) Log::SetPrintLevel(Log::Level::Warning); // players only need warnings and errors
    if (!App::ClaimHome(options)) {
        StringTable::Load(StringTable::DeviceCulture()); // the chosen language is in the saved game, which is locked by the game that already runs
        App::ShowStartupError(options.title, Localizator::ByKey("ALREADY OPEN"));
        return 1;
    }
    Servers::Start(); // local servers, so that everything works without a network
    CloudServer::Start();
    if (options.scene != Start && !InitGame()) return 1;
    const int result = App::Run(options);
    Network::Quit();
    Workers::Quit();
    return result;
}
