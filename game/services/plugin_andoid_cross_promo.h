#pragma once

#include "engine/scene/component.h"

#include <functional>
#include <string>

/// Videos about the developer's other games, and how often they replace ads.
class PluginAndoidCrossPromo : public Component {
public:
    /// Creates the component on first use, on the persistent object "_Cross".
    static PluginAndoidCrossPromo& Instance();

    /// The parameters are the addresses of two documents, which say what videos to show, and how often.
    void Init(const std::string& IDVideo, const std::string& IDPercent);
    int ShowRate() const;
    bool IsReady() const;

    // `ShowInterShowRate` and `ShowRewardShowRate` show a video at the first request after start-up, and then at one in every
    // `ShowRate` + 1 requests. Like the two functions below, they return whether a video was shown.
    bool ShowInterShowRate() { return ShowByRate(false); }
    bool ShowRewardShowRate() { return ShowByRate(true); }
    // `ShowInterForce` and `ShowRewardForce` show a video regardless of the rate, if one is ready.
    bool ShowInterForce() { return ShowForce(false); }
    bool ShowRewardForce() { return ShowForce(true); }

    void InvokeCloseCross(const std::string& str);
    void InvokeRewardSuccess(const std::string& str);

    int currentshowRate = 0;                         ///< requests since the last video
    std::function<void()> CloseCross, RewardSuccess; ///< callbacks of the current request

    FIELDS_OF(Component)

protected:
    void OnCreated() override;

private:
    bool ShowByRate(bool isRewarded);
    bool ShowForce(bool isRewarded);
    Routine LoadNext();

    bool _firstShow = false;
};
