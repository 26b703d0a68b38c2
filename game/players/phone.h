#pragma once

#include "engine/core/date_time.h"

/// The phone around a game that plays by itself: its date goes on with the game's clock instead of the real one, it is put aside and
/// taken up again, it loses its connection. The real one is back when this is gone.
class Phone {
public:
    explicit Phone(DateTime date = DateTime::UtcNow());
    Phone(const Phone&) = delete;
    ~Phone();

    /// Part of every frame.
    void Tick();
    /// Into the background, and back so much later.
    void PutAside(TimeSpan away);
    void SetConnected(bool isConnected);
    bool IsConnected() const { return _isConnected; }

private:
    DateTime _date;
    bool _isConnected = true;
};
