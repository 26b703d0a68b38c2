#pragma once

#include <functional>
#include <string>
#include <vector>

/// A loop in the background that start-up runs and quitting stops. Starting a running one is an error.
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
