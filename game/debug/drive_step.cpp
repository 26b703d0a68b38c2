#include "engine/app/script.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/library.h"
#include "game/data/progress/profile.h"
#include "game/data/rewards.h"
#include "game/debug/cheats.h"
#include "game/debug/diary.h"
#include "game/debug/driver.h"
#include "game/level/test_level.h"

#include <algorithm>
#include <sstream>

// What a script can do in this game besides pressing buttons:
//
//     upgrade N                 steps for the present car
//     give KIND [COUNT [ID]]    a reward, gift boxes or an item, by the name of its kind: "give Ruby 500; give Golden 2; give Drone 1 3"
//     forget LESSON             it comes again: "forget Garage_Boxes; open garage_v6"
//     cheat NAME                a row of the developers' menu: "cheat CompleateLvls; open map_v3"
//     meet N                    every enemy and item so often, for the library
//     carry KIND ID [TIER]      one more item for both players of Level_TEST: "open Level_TEST; wait 2; carry Ram 3"
//     stand X Z [YAW]           puts the player's car there
//     drive [SECONDS] [FILE]    plays what is loaded, to its end or for so long, and writes a diary; "drive FILE teeth" without bombs

namespace {
/// More change nothing.
int Count(const std::string& times) { return std::min(ParseInt(times).value_or(0), 1000); }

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
    else if (const auto item = ParseEnum<AbstractEquipment::EquipmentType>(kind)) {
        reward.type = Reward::Type::Equipment;
        reward.equipment = *item;
    } else Log::Error("Nothing is called {}", kind);
    const bool isSum = reward.box == Reward::BoxType::none && reward.type != Reward::Type::Equipment;
    reward.count = std::clamp(reward.count, 0, isSum ? 1'000'000 : 1000);
    Rewards::Give(reward);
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
    std::istringstream words(what);
    std::string kind;
    EquipmentData item;
    words >> kind >> item.id;
    if (!(words >> item.tier)) item.tier = 1;
    auto* level = Scenes::FindFirst<TestLevel>();
    const auto type = ParseEnum<AbstractEquipment::EquipmentType>(kind);
    if (!level || !type) {
        Log::Error("Nobody can carry {}", what);
        co_return;
    }
    item.type = *type;
    auto items = level->items;
    items.insert(items.begin(), item); // the places of a kind may be few
    level->Equip(std::move(items));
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

Routine Drive(std::string what) {
    constexpr double Patience = 300; // seconds
    std::istringstream words(what);
    std::string file, habit;
    words >> file;
    const auto seconds = ParseFloat(file);
    if (seconds && !(words >> file)) file.clear();
    words >> habit;
    Driver driver({.bombs = habit != "teeth"});
    Car* car = nullptr;
    for (const double end = Time::RealNow() + Patience; !(car = Driver::FindCar()) && Time::RealNow() < end;) co_await NextFrame();
    auto* level = Scenes::FindFirst<AbstractLevelController>();
    if (!car || !level) {
        Log::Error("There is nothing to drive");
        co_return;
    }
    Diary diary(*level, *car);
    const double end = Time::RealNow() + seconds.value_or(Patience);
    for (const Ref<Car> own = car; own && !diary.HasEnded() && Time::RealNow() < end; co_await NextFrame()) {
        driver.Drive(*own);
        diary.Note(Time::RealDelta());
    }
    if (!file.empty() && !Files::Write(file, diary.Text())) Log::Error("{} can't be written", file);
}
}

static const bool adds =
    (AddScriptStep("upgrade", Upgrade), AddScriptStep("give", Give), AddScriptStep("forget", Forget), AddScriptStep("cheat", CheatBy),
     AddScriptStep("meet", Meet), AddScriptStep("carry", Carry), AddScriptStep("stand", Stand), AddScriptStep("drive", Drive), true);
