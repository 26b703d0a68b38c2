#pragma once

#include "engine/core/event.h"

#include <string>

/// Films that cover the screen. While one runs the game stands still and has heard OnPause, as on a phone.
namespace Adverts {
void Start(const std::string& application, bool mayBePersonal);
/// The player's answer, whenever he changes it.
void SetPersonal(bool mayBe);
bool MayBePersonal();
void LoadInterstitial();
bool IsInterstitialReady();
void ShowInterstitial();
bool IsRewardedReady();
void ShowRewarded(const std::string& placement);

// Of a rewarded film that was watched: opened, started, ended, rewarded, closed; closed early: opened, started, closed.
extern Event<> onOpened, onStarted, onEnded, onRewarded, onClosed, onShowFailed;
extern Event<> onInterstitialClosed;
}

/// Films about the maker's other games.
namespace CrossPromotion {
/// The addresses of the documents that say what is shown, and how often.
void Start(const std::string& films, const std::string& rates);
void Load();
bool IsReady();
/// Requests that pass between two of them.
int ShowRate();
void Show(bool isRewarded);

extern Event<> onRewarded, onClosed;
}
