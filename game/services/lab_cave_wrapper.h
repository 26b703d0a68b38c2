#pragma once

#include "game/foundation/instances.h"

#include <functional>
#include <string>

/// The only way to show full-screen ads: rewarded ads, and interstitials between levels. Some requests show videos about the
/// developer's other games instead. VIP players get rewards without an ad and see no interstitials.
class LabCaveWrapper : public DontDestroyOnLoadInstance<LabCaveWrapper> {
public:
    using Callback = std::function<void()>;

    void InitWrapper();
    /// Passes the player's consent on to the ad service.
    static void PassConsentOn();
    /// Shows a rewarded ad, then calls `onVideoSucess`, with true if the player has earned the reward. If no ad is available, a panel
    /// says so and nothing is called.
    void ShowVideo(const std::string& location, std::function<void(bool)> onVideoSucess, Callback onNoVideo = {});
    /// Shows an ad and then calls `AfterInter`, or calls it immediately if no ad is available. For VIP players, does neither.
    void ShowInterstitial(Callback AfterInter = {});
    void RequestRewardBasedVideo();
    void RequestInterstitial();

    /// Whether the player has agreed to personalized ads; false until asked.
    static bool GDPRUse();

    FIELDS_OF(DontDestroyOnLoadInstance<LabCaveWrapper>)

protected:
    void OnCreated() override;

private:
    void GrantedReward();
    void RewardClosed();
    void InterstitialAdClosedEvent();

    // Callbacks of the current request. The next request replaces them.
    Callback RewardAccepted, RewardSkip, InterstitialClosed;
};
