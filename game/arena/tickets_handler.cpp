#include "game/arena/tickets_handler.h"

#include "engine/scene/repeating_task.h"
#include "game/contracts/game_clock.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/arena.h"
#include "game/foundation/time_left.h"

#include <stdexcept>

namespace TicketsHandler {
Event<int> onAddTicket;
Event<> onMaxTicket;

namespace {
constexpr float DELAY_WAIT = 0.1f; // real seconds between checks
constexpr int HeadStart = 5;       // seconds added to the wait for the first missing ticket
RepeatingTask theLoop;

void Refill() {
    Progress::Arena::Tickets& tickets = Progress::arena().tickets;
    if (tickets.IsFull()) {
        tickets.dateTimeToNext = GameClock::Now().AddSeconds(HeadStart);
        tickets.isNeedWaitToNextTicketRestore = false; // cancels the wait: an ad or a gift may have filled up the tickets before the next was due
        return;
    }
    // Each wait starts when the previous ticket was due, which makes up for the time when the game was closed.
    if (!std::exchange(tickets.isNeedWaitToNextTicketRestore, true))
        tickets.dateTimeToNext = tickets.dateTimeToNext.AddMinutes(GameConstants::Instance().minutesToNextTicket);
    if (!IsTimeUp(tickets.dateTimeToNext - GameClock::Now())) return;
    tickets.isNeedWaitToNextTicketRestore = false;
    ++tickets.count;
    onAddTicket(1);
    if (tickets.IsFull()) onMaxTicket();
}
}

bool IsRunned() { return theLoop.IsRunning(); }
void Run() {
    if (IsRunned()) throw std::logic_error("TicketsHandler IsRunned == True");
    theLoop.Start(DELAY_WAIT, Refill);
}
void Stop() { theLoop.Stop(); }
}
