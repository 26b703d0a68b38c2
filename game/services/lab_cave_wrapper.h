#pragma once

#include "game/foundation/instances.h"

#include <functional>
#include <string>

/// The one way to full-screen adverts: films that pay the player, and those between levels. Some requests go to films about the
/// maker's other games instead. VIP players are paid without a film and see none between levels.
class LabCaveWrapper : public DontDestroyOnLoadInstance<LabCaveWrapper> {
public:
    using Callback = std::function<void()>;

    void InitWrapper();
    /// The player has answered.
    static void PassConsentOn();
    /// Tells whether the player is to be paid. Without any film a panel says so, and nobody is told.
    void ShowVideo(const std::string& location, std::function<void(bool)> onVideoSucess, Callback onNoVideo = {});
    /// Afterwards, or at once when there is nothing to show, it goes on; never for VIP players.
    void ShowInterstitial(Callback AfterInter = {});
    void RequestRewardBasedVideo();
    void RequestInterstitial();

    /// Whether the player agreed to adverts that know him. No, until he was asked.
    static bool GDPRUse();

    FIELDS_OF(DontDestroyOnLoadInstance<LabCaveWrapper>)

protected:
    void OnCreated() override;

private:
    void GrantedReward();
    void RewardClosed();
    void InterstitialAdClosedEvent();

    // Of the request in progress; the next one puts its own there.
    Callback RewardAccepted, RewardSkip, InterstitialClosed;
};
