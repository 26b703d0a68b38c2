#pragma once

#include "engine/scene/component.h"

#include <functional>
#include <string>

/// Films about the maker's other games, and how often they take the place of adverts.
class PluginAndoidCrossPromo : public Component {
public:
    /// On the lasting object "_Cross", made on first use.
    static PluginAndoidCrossPromo& Instance();

    /// The addresses of the documents that say what is shown, and how often.
    void Init(const std::string& IDVideo, const std::string& IDPercent);
    int ShowRate() const;
    bool IsReady() const;

    // Whether a film was shown. The first request after the start gets one, then one of every `ShowRate` + 1.
    bool ShowInterShowRate() { return ShowByRate(false); }
    bool ShowRewardShowRate() { return ShowByRate(true); }
    // The same, whatever the rate.
    bool ShowInterForce() { return ShowForce(false); }
    bool ShowRewardForce() { return ShowForce(true); }

    void InvokeCloseCross(const std::string& str);
    void InvokeRewardSuccess(const std::string& str);

    int currentshowRate = 0;                         ///< requests that passed since the last film
    std::function<void()> CloseCross, RewardSuccess; ///< of the request in progress

    FIELDS_OF(Component)

protected:
    void OnCreated() override;

private:
    bool ShowByRate(bool isRewarded);
    bool ShowForce(bool isRewarded);
    Routine LoadNext();

    bool _firstShow = false;
};
