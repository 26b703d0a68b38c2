#pragma once

#include <map>
#include <string>

/// Reports events to the attribution service, which tracks where players come from. The game ignores its replies.
class AppsFlyerWrapper {
public:
    static AppsFlyerWrapper& Instance();
    void Init();
    void LogEvent(const std::string& ev, const std::map<std::string, std::string>& eventValues);
};

/// A second attribution service. Nothing is sent to it.
class AdjustWrapper {
public:
    static AdjustWrapper& Instance();
    void Init() {}
    void LogEvent(const std::string&) {}
    void LogEvent(const std::string&, const std::string&, const std::string&) {}
};
