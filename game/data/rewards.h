#pragma once

#include "engine/core/event.h"
#include "game/contracts/items.h"
#include "game/data/config/recurring.h"
#include "game/foundation/multy_enums.h"

/// Something that the player is given.
struct Reward {
    using Type = Contracts::AbstractReward::Type;
    using BoxType = Contracts::GiftBoxesConfig::GiftBox_Type;

    Type type{};
    int count = 1;
    int id = 0; ///< the car, the car of the cards, or the item's row
    EquipmentType equipment{};
    int tier = 1;
    // These count whatever `type` says
    BoxType box = BoxType::none; ///< so many gift boxes of that kind
    int road = -1;               ///< opens that block of the road

    bool operator==(const Reward&) const = default;
};

/// The one place where rewards go into the saved game. Whoever hands one out calls it, or has the presentation do so; showing a
/// reward gives nothing.
namespace Rewards {
enum class Way { Won, Bought };
/// What was bought doesn't count as collected. Tickets and premium accounts give something only when they were bought.
void Give(const Reward& reward, Way way = Way::Won);
/// With the block's id, when a reward opened it.
Event<int>& onRoadOpened();

Reward From(ResourcesType type, int count);

/// A row of the daily bonus, and of all tables that name rewards in the same way.
Reward From(DailyBonusConfig::DailyBonusByDay::Type type, int count, int id, int tier = 1);
inline Reward From(const DailyBonusConfig::DailyBonusByDay& row) { return From(row.BonusType, row.Count, row.Id, row.tier); }
/// A row of the week. It always gives one box, and items of the first tier.
Reward From(const WeeklyMissionsConfig::Reward& row);
/// What the arena pays: a resource, a box, a car, an item of the first tier, or a car's cards. Throws for anything else.
Reward From(const SerializedEnum& kind, int count, int id);

/// Nothing for what is no resource.
std::optional<ResourcesType> ResourceOf(Reward::Type type);
/// What widgets show of it; empty for what nobody can hold, such as an open road.
std::string PictureOf(const Reward& reward);

/// No cards of a gift box are, once every car is as good as it gets.
bool IsAnyCardOfUse();
/// A car whose cards the player can use, drawn anew.
int DrawCarForCards();
}
