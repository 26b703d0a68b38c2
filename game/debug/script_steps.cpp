#include "engine/app/script.h"
#include "engine/core/log.h"
#include "game/actors/car.h"
#include "game/bots/driver.h"
#include "game/data/config/levels.h"
#include "game/data/garage_transactions.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/library.h"
#include "game/data/progress/profile.h"
#include "game/data/rewards.h"
#include "game/debug/cheats.h"
#include "game/level/test_level.h"

#include <algorithm>
#include <sstream>

// What a script can do in this game besides pressing buttons:
//
//     take ID                   gives the player that car and selects it
//     upgrade N                 upgrades the selected car N times
//     equip KIND ID [TIER]      gives an item and mounts it on the selected car, if a slot is free
//     give KIND [COUNT [ID]]    gives resources, boxes, items and so on by kind: "give Ruby 500; give Golden 2; give Drone 1 3"
//     forget LESSON             makes a tutorial lesson run again: "forget Garage_Boxes; open garage_v6"
//     cheat NAME                runs a cheat of the developer menu: "wait 10; cheat CompleateLvls; open map_v3". The wait is for
//                               a new game, which creates its levels only while it starts.
//     meet N                    adds N to the library's count of every enemy and item
//     carry KIND ID [TIER]      mounts one more item on both cars of Level_TEST: "open Level_TEST; wait 2; carry Ram 3"
//     tough 2_6 1.5 2           in that level, enemies have 1.5 times their hit points and the player takes twice the damage
//     stand X Z [YAW]           moves the player's car there

namespace {
/// Parses a number of repetitions. At most 1000, since nothing needs more.
int Count(const std::string& times) { return std::min(ParseInt(times).value_or(0), 1000); }

Routine Take(std::string id) {
    const auto car = Progress::cars().ReturnCar(ParseInt(id).value_or(0));
    if (!car) co_return;
    car->Buyed = true;
    Progress::game().CurrentCarId = car->ID;
}

Routine Upgrade(std::string steps) {
    const auto car = Progress::cars().GetCurrentCar();
    for (int i = 0; car && i < Count(steps); ++i) car->Upgrade();
    co_return;
}

Routine Give(std::string what) {
    std::istringstream words(what);
    std::string kind;
    Reward reward;
    words >> kind;
    if (!(words >> reward.count)) reward.count = 1;
    if (!(words >> reward.id)) reward.id = 1;
    if (const auto type = ParseEnum<Reward::Type>(kind)) reward.type = *type;
    else if (const auto box = ParseEnum<Reward::BoxType>(kind)) reward.box = *box;
    else if (const auto item = ParseEnum<EquipmentType>(kind)) {
        reward.type = Reward::Type::Equipment;
        reward.equipment = *item;
    } else Log::Error("Nothing is called {}", kind);
    const bool isSum = reward.box == Reward::BoxType::none && reward.type != Reward::Type::Equipment;
    reward.count = std::clamp(reward.count, 0, isSum ? 1'000'000 : 1000);
    Rewards::Give(reward);
    co_return;
}

/// Parses an item such as "Drone 3 2": kind, id and tier.
std::optional<EquipmentData> ReadItem(const std::string& what) {
    std::istringstream words(what);
    std::string kind;
    EquipmentData item;
    words >> kind >> item.id;
    if (!(words >> item.tier)) item.tier = 1;
    const auto type = ParseEnum<EquipmentType>(kind);
    if (!type) return std::nullopt;
    item.type = *type;
    return item;
}

Routine Equip(std::string what) {
    const auto car = Progress::cars().GetCurrentCar();
    const auto read = ReadItem(what);
    const auto item = read ? Progress::equipments().Add(read->type, read->id, read->tier) : nullptr;
    const auto placement = car && item ? GarageTransactions::FindPlacement(*car, *item) : GarageTransactions::Placement();
    using enum GarageTransactions::Placement::Kind;
    if ((placement.kind != Free && placement.kind != Swap) || !GarageTransactions::Equip(car->ID, placement.slotId, item->progressElemID))
        Log::Error("Nothing is free for {}", what);
    co_return;
}

Routine Forget(std::string lesson) {
    const auto type = ParseEnum<Progress::Tutorial::Pattern::Type>(lesson);
    const auto saved = type ? Progress::tutorial().FindBy(*type) : nullptr;
    if (saved) saved->isComplete = false;
    else Log::Error("No lesson is called {}", lesson);
    co_return;
}

Routine CheatBy(std::string name) {
    const auto cheats = AllCheats();
    const auto cheat = std::ranges::find(cheats, name, &Cheat::name);
    if (cheat != cheats.end()) cheat->act();
    else Log::Error("No cheat is called {}", name);
    co_return;
}

Routine Meet(std::string times) {
    for (int i = 0; i < Count(times); ++i) Progress::libraryProgressManager().CheatsAddAll();
    co_return;
}

Routine Carry(std::string what) {
    auto* level = Scenes::FindFirst<TestLevel>();
    const auto item = ReadItem(what);
    if (!level || !item) {
        Log::Error("Nobody can carry {}", what);
        co_return;
    }
    auto items = level->items;
    items.insert(items.begin(), *item); // first, so that it gets a slot before other items of its kind
    level->Equip(std::move(items));
}

Routine Toughen(std::string what) {
    std::istringstream words(what);
    int pack = 0, number = 0;
    char line = 0;
    float endurance = 1, damageFactor = 1;
    words >> pack >> line >> number >> endurance >> damageFactor;
    if (auto* level = LevelsConfig::Instance().GetLevelInfo(pack, number)) {
        level->EnemiesEndurance = endurance;
        level->PlayerDamageFactor = damageFactor;
    }
    co_return;
}

Routine Stand(std::string where) {
    std::istringstream words(where);
    float x = 0, z = 0, yaw = 0;
    words >> x >> z >> yaw;
    Car* car = Driver::FindCar();
    if (!car) {
        Log::Error("There is no car");
        co_return;
    }
    car->GetTransform().SetPose({{x, 0.1f, z}, Quat::Euler(0, yaw, 0)});
    car->Rigidbody()->SetVelocity({});
}
}

static const bool adds = AddScriptStep("take", Take) && AddScriptStep("upgrade", Upgrade) && AddScriptStep("equip", Equip) &&
                         AddScriptStep("give", Give) && AddScriptStep("forget", Forget) && AddScriptStep("cheat", CheatBy) &&
                         AddScriptStep("meet", Meet) && AddScriptStep("carry", Carry) && AddScriptStep("tough", Toughen) &&
                         AddScriptStep("stand", Stand);
