#pragma once

#include "engine/core/event.h"

#include <string>

/// Full-screen ads. While one is shown the game is paused, and components have received OnPause, as on a phone.
namespace Ads {
void Start(const std::string& application, bool mayBePersonal);
/// Sets whether ads may be personalized. Called whenever the player changes that choice.
void SetPersonal(bool mayBe);
bool MayBePersonal();
void LoadInterstitial();
bool IsInterstitialReady();
void ShowInterstitial();
bool IsRewardedReady();
void ShowRewarded(const std::string& placement);

// Events of a rewarded ad. An ad that is watched to its end raises, in this order: opened, started, ended, rewarded, closed. One that
// is closed early raises only opened, started and closed.
extern Event<> onOpened, onStarted, onEnded, onRewarded, onClosed, onShowFailed;
extern Event<> onInterstitialClosed;
}

/// Ads for the developer's other games.
namespace CrossPromotion {
/// `videos` and `rates` are the addresses of two documents, which say what ads are shown, and how often.
void Start(const std::string& videos, const std::string& rates);
void Load();
bool IsReady();
/// Number of ordinary ads between two cross-promotion ads.
int ShowRate();
void Show(bool isRewarded);

extern Event<> onRewarded, onClosed;
}
