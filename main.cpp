#include "engine/app/app.h"
#include "engine/device/servers.h"
#include "game/services/cloud_server.h"

int main(int count, char** arguments) {
    App::Options options;
    options.title = "Autovore 5";
    options.scene = "PreSplash";
    if (!App::ReadArguments(count, arguments, options)) return 2;
    // The game brings its servers along, so it is whole without a network.
    Servers::Start();
    CloudServer::Start();
    return App::Run(options);
}
