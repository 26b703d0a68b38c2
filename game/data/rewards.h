#pragma once

#include "engine/core/event.h"
#include "game/contracts/items.h"
#include "game/data/config/recurring.h"
#include "game/foundation/multy_enums.h"

struct Reward {
    using Type = Contracts::AbstractReward::Type;
    using BoxType = Contracts::GiftBoxesConfig::GiftBox_Type;

    Type type{};
    int count = 1;
    int id = 0; ///< id of a car, of the car that the cards are for, or of an item's row
    EquipmentType equipment{};
    int tier = 1;
    // If set, these override `type`
    BoxType box = BoxType::none; ///< `count` gift boxes of this kind
    int road = -1;               ///< id of a road block to clear

    bool operator==(const Reward&) const = default;
};

/// Adds rewards to the saved game. The code that awards a reward calls `Give`, or has the unboxing screen do so; merely showing a
/// reward gives nothing. Resources and keys found in levels are added by `LevelTally` instead.
namespace Rewards {
enum class Source {
    Won,
    Bonus, ///< from the daily bonus, the library, a match or a league
    Bought
};
/// Adds the reward to the saved game. Only resources that were won count in the statistics of collected resources. Tickets and
/// premium accounts are given only if they were bought.
void Give(const Reward& reward, Source source = Source::Won);
/// Raised when a reward has cleared a road block, with the block's id.
Event<int>& onRoadOpened();

Reward From(ResourcesType type, int count);

/// Converts a reward of the daily bonus, or of any table that uses the same types.
Reward From(DailyBonusConfig::DailyBonusByDay::Type type, int count, int id, int tier = 1);
inline Reward From(const DailyBonusConfig::DailyBonusByDay& row) { return From(row.BonusType, row.Count, row.Id, row.tier); }
/// Converts a weekly reward. Gift boxes always come singly, and items at tier 1.
Reward From(const WeeklyMissionsConfig::Reward& row);
/// Converts a reward of the arena: a resource, a box, a car, an item at tier 1, or a car's cards. Throws for anything else.
Reward From(const SerializedEnum& kind, int count, int id);

/// Returns nothing for anything but a resource.
std::optional<ResourcesType> ResourceOf(Reward::Type type);
/// Name of the reward's icon. Empty for rewards without one, such as a cleared road block.
std::string PictureOf(const Reward& reward);

/// Whether any cards in gift boxes would be useful. They aren't when every car is fully upgraded.
bool IsAnyCardOfUse();
/// Returns the id of a random car whose cards the player can use. There has to be one: see `IsAnyCardOfUse`.
int DrawCarForCards();
}
