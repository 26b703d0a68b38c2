#pragma once

#include "engine/core/tracked.h"

#include <functional>

/// Changes of the saved game that belong together: a price and what it bought, a box and what lay in it. Make one after everything
/// was checked, then change the records. Whatever they have to tell waits until the trade ends. So nobody hears of half a trade, a
/// handler that throws leaves nothing half done, and a save always finds a whole state.
class Trade {
public:
    /// How it went. `Refused`: what was asked for isn't there any more, as for the second of two presses.
    enum class Result { Done, CantPay, Refused };

    Trade();
    ~Trade();
    Trade(const Trade&) = delete;
    Trade& operator=(const Trade&) = delete;

    /// For records that raise an event: at once when no trade runs.
    static void Tell(std::function<void()> news);
    /// Not if the owner is gone by then.
    static void Tell(const Tracked& owner, std::function<void()> news);
};
