#pragma once

#include "game/data/config/recurring.h"
#include "game/foundation/multy_enums.h"

/// Something that the player is given.
struct Reward {
    using Type = Contracts::AbstractReward::Type;
    using BoxType = Contracts::GiftBoxesConfig::GiftBox_Type;

    Type type{};
    int count = 1;
    int id = 0; ///< the car, the car of the cards, or the item's row
    AbstractEquipment::EquipmentType equipment{};
    int tier = 1;
    BoxType box = BoxType::none; ///< so many gift boxes of that kind, whatever `type` says

    bool operator==(const Reward&) const = default;
};

/// The one place where rewards go into the saved game. Whoever hands one out calls it, or has the presentation do so; showing a
/// reward gives nothing.
namespace Rewards {
/// Tickets and premium accounts are shown, but give nothing.
void Give(const Reward& reward);

/// A row of the daily bonus, and of all tables that name rewards in the same way.
Reward From(DailyBonusConfig::DailyBonusByDay::Type type, int count, int id, int tier = 1);
inline Reward From(const DailyBonusConfig::DailyBonusByDay& row) { return From(row.BonusType, row.Count, row.Id, row.tier); }
/// A row of the week. It always gives one box, and items of the first tier.
Reward From(const WeeklyMissionsConfig::Reward& row);
/// What the arena pays: a resource, a box, a car, an item of the first tier, or a car's cards. Throws for anything else.
Reward From(const SerializedEnum& kind, int count, int id);

/// Nothing for what is no resource.
std::optional<ResourcesType> ResourceOf(Reward::Type type);
/// What widgets show of it.
std::string PictureOf(const Reward& reward);

/// A car whose cards the player can use, drawn anew; the one that he drives when there is none.
int DrawCarForCards();
}
