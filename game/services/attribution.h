#pragma once

#include <map>
#include <string>

/// Tells the service that counts where players come from. Its answers are of no use to the game.
class AppsFlyerWrapper {
public:
    static AppsFlyerWrapper& Instance();
    void Init();
    void LogEvent(const std::string& ev, const std::map<std::string, std::string>& eventValues);
};

/// A second service of the kind, which is told nothing.
class AdjustWrapper {
public:
    static AdjustWrapper& Instance();
    void Init() {}
    void LogEvent(const std::string&) {}
    void LogEvent(const std::string&, const std::string&, const std::string&) {}
};
