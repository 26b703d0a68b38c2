#pragma once

#include "engine/core/enums.h"

#include <filesystem>
#include <functional>

/// Kind of network connection, as the device reports it.
ENUM(Reachability, None, Carrier, Local)
/// How ads end in headless runs, where no one can watch them. `ShowFailed` makes rewarded ads fail in all runs.
ENUM(AdOutcome, Watched, Skipped, ShowFailed)

/// Settings of the stand-ins for a phone's services, changed by tests and the developer menu. Every service can be made to fail.
struct StandIns {
    static StandIns& Get();

    Reachability reachability = Reachability::Local;

    bool canSignIn = true;
    float openSaveDelay = 0; ///< seconds until the platform opens a saved game
    int failingOpens = 0;    ///< how many of the next saved games fail to open
    int failingCommits = 0;

    bool hasAds = true;
    bool hasCrossPromotion = false;
    int crossPromotionRate = 2; ///< number of ordinary ads between two cross-promotion ads
    float adSeconds = 5;
    AdOutcome adOutcome = AdOutcome::Watched;

    bool canReview = true;

    std::filesystem::path contentSource; ///< where downloads come from; empty: assets/content
    float bytesPerSecond = 20e6f;
    bool failsDownloads = false;
    bool failsSizes = false;

    int starts = 0; ///< number of calls to `RestartStandIns`
};

/// Simulates a reboot of the phone: resets `StandIns`, and makes the services read their files again.
void RestartStandIns();

/// Calls `callback` in a later frame, after `seconds` of real time.
void CallLater(std::function<void()> callback, float seconds = 0);
