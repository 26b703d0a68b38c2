#pragma once

#include "engine/core/date_time.h"

/// A simulated phone for a simulated player. Its date follows the game's clock instead of the real one, it can suspend the game for
/// hours, and it can lose its connection. The destructor restores the real clock and connection.
class Phone {
public:
    explicit Phone(DateTime date = DateTime::UtcNow());
    Phone(const Phone&) = delete;
    ~Phone();

    /// Call once per frame.
    void Tick();
    /// Sends the game to the background, advances the date by `away` and resumes the game.
    void Suspend(TimeSpan away);
    void SetConnected(bool isConnected);
    bool IsConnected() const { return _isConnected; }

private:
    DateTime _date;
    bool _isConnected = true;
};
