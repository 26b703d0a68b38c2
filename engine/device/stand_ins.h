#pragma once

#include "engine/core/enums.h"

#include <filesystem>
#include <functional>

/// What a phone says of its connection.
ENUM(Reachability, None, Carrier, Local)
/// How a watched advert ends when nobody is there to watch: in tests and other runs without a window.
ENUM(AdvertOutcome, Watched, Skipped, ShowFailed)

/// The phone's services have local stand-ins. This says how they behave; tests and the developer's menu change it, and every
/// one of them can be told to fail.
struct StandIns {
    Reachability reachability = Reachability::Local;

    bool canSignIn = true;
    float openSaveDelay = 0; ///< seconds until the platform opens a saved game
    int failingOpens = 0;    ///< so many of the next ones fail
    int failingCommits = 0;

    bool hasAdverts = true;
    bool hasCrossPromotion = false;
    int crossPromotionRate = 2; ///< requests between two of them
    float advertSeconds = 5;
    AdvertOutcome advertOutcome = AdvertOutcome::Watched;

    bool canReview = true;

    std::filesystem::path contentSource; ///< where downloads come from; empty: assets/content
    float bytesASecond = 20e6f;
    bool failsDownloads = false;
    bool failsSizes = false;

    int starts = 0; ///< grows with each restart
};

StandIns& TheStandIns();
/// As if the phone had been switched off and on: they behave as at first, and read again what they keep on the disk.
void RestartStandIns();

/// Calls it on a later frame, after so many real seconds.
void AnswerLater(std::function<void()> answer, float seconds = 0);
