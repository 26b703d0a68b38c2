#pragma once

#include "engine/core/tracked.h"

#include <functional>

/// A transaction: changes of the saved game that belong together, such as a price and what it bought. Create one after all checks,
/// then change the records. Events raised through `AfterCommit` wait until it ends. So no listener sees half a transaction, a handler
/// that throws leaves nothing half done, and every save is consistent.
class Transaction {
public:
    /// `Refused`: what was requested isn't available any more, for example after a double press.
    enum class Result { Done, CantPay, Refused };

    Transaction();
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;

    /// Calls `callback` when the current transaction ends, or immediately if there is none. Records raise their events through it.
    static void AfterCommit(std::function<void()> callback);
    /// Like the other `AfterCommit`, but does nothing if `owner` has been destroyed by then.
    static void AfterCommit(const Tracked& owner, std::function<void()> callback);
};
