#pragma once

#include <functional>
#include <string>
#include <vector>

/// A loop that runs in the background from start-up until the game quits. Starting it again while it runs is an error.
struct BackgroundHandler {
    std::string name;
    std::function<bool()> isRunned;
    std::function<void()> run;
    std::function<void()> stop;
};
/// All background loops, in the order in which start-up runs them. Each subsystem adds its own.
inline std::vector<BackgroundHandler>& BackgroundHandlers() {
    static std::vector<BackgroundHandler> handlers;
    return handlers;
}
inline void RestartBackgroundHandlers() {
    for (const auto& handler : BackgroundHandlers()) {
        if (handler.isRunned()) handler.stop();
        handler.run();
    }
}
