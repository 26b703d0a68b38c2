#include "engine/app/script.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/scenes.h"
#include "engine/scene/time.h"
#include "game/actors/car.h"
#include "game/bots/diary.h"
#include "game/bots/driver.h"
#include "game/hud/hud_revive.h"
#include "game/level/abstract_level_controller.h"

#include <sstream>

//     drive [SECONDS] [FILE]    plays the loaded level to its end, but for at most SECONDS (default: 300), and writes a diary to FILE.
//                               "drive FILE teeth": without bombs; "drive FILE mouse", "drive FILE fingers": with mouse or touch instead
//                               of keys; "drive FILE again": revives after the first wreck; "drive FILE nobody": doesn't steer

namespace {
Routine Drive(std::string what) {
    constexpr double Patience = 300; // seconds to wait for a car, and to play if no time is given
    std::istringstream words(what);
    std::string file, habit;
    words >> file;
    const auto seconds = ParseFloat(file);
    if (seconds && !(words >> file)) file.clear();
    words >> habit;
    using enum Driver::InputDevice;
    Driver driver({.bombs = habit != "teeth", .device = habit == "mouse" ? Mouse : habit == "fingers" ? Fingers : Keys});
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
        if (habit != "nobody") driver.Drive(*own);
        diary.Note(Time::RealDelta());
        if (auto* wrecked = habit == "again" ? Scenes::FindFirst<HUD_Revive>() : nullptr; wrecked && wrecked->IsShown()) wrecked->Revive_VIP();
    }
    if (!file.empty() && !Files::Write(file, diary.Text())) Log::Error("{} can't be written", file);
}
}

static const bool adds = AddScriptStep("drive", Drive);
