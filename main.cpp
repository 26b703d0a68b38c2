#include "engine/app/app.h"

int main(int count, char** arguments) {
    App::Options options;
    options.title = "Autovore 5";
    options.scene = "PreSplash";
    if (!App::ReadArguments(count, arguments, options)) return 2;
    return App::Run(options);
}
