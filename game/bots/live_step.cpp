#include "engine/app/script.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/time.h"
#include "engine/store/json.h"
#include "engine/store/preferences.h"
#include "game/bots/fan.h"
#include "game/bots/phone.h"
#include "game/data/config/equipment.h"
#include "game/data/progress/arena.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <malloc.h>
#include <set>
#include <sstream>

//     live WHO DAY DAYS FILE    plays as the simulated player WHO for DAYS days from DAY on. Appends what happens to FILE.
//                               The player remembers what earlier runs wrote there. Used by tools/balance/live.py.

namespace {
const DateTime FirstDay(2027, 1, 4, 0, 0, 0, DateTime::Kind::Utc); // a Monday

/// The player's progress, the cost of saving it, and the memory in use.
struct ProgressSnapshot {
    int levels = 0, stars = 0, cars = 0, car = 0, step = 0, kinds = 0, tier = 0, opened = 0, league = 0;
    std::vector<std::string> items; ///< equipment of the player's car: kind, id and tier, such as "Drone 3 2"
    std::vector<int> wallet;
    float savedKilobytes = 0, saveMilliseconds = 0, memoryMegabytes = 0;
    FIELDS(levels, stars, cars, car, step, kinds, tier, opened, league, items, wallet, savedKilobytes, saveMilliseconds, memoryMegabytes)
};

double ProcessorSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

ProgressSnapshot Look() {
    ProgressSnapshot now;
    for (const auto& level : Progress::levels().LevelsEnurable()) now.levels += level->StarsCurrent > 0;
    now.stars = Progress::game().AllStars();
    now.cars = int(Progress::cars().GetIdsBuyedCar().size());
    now.car = Progress::game().CurrentCarId;
    const auto car = Progress::cars().GetCurrentCar();
    now.step = car ? car->ActiveLevel_Upgrade : 0;
    std::set<std::pair<EquipmentType, int>> kinds;
    for (const auto& item : Progress::equipments().GetAllElems()) {
        kinds.emplace(item->type, item->configElemID);
        const auto* row = item->Config();
        if (row && row->rarity != AbstractEquipment::Rarity::Legendary) now.tier = std::max(now.tier, item->tier);
        if (car && car->IsEquipped(*item)) now.items.push_back(Format("{} {} {}", EnumName(item->type), item->configElemID, item->tier));
    }
    now.kinds = int(kinds.size());
    now.opened = Progress::game().CountUnboxedGiftBoxes;
    now.league = Progress::arena().currentLeagueId;
    now.wallet = Fan::Wallet();
    const double begin = ProcessorSeconds();
    Progress::Save();
    Preferences::Flush();
    now.saveMilliseconds = float((ProcessorSeconds() - begin) * 1000);
    std::error_code missing;
    now.savedKilobytes = float(std::filesystem::file_size(Files::Data() / "preferences", missing)) / 1024;
    now.memoryMegabytes = float(mallinfo2().uordblks) / (1 << 20);
    return now;
}

struct Notes {
    std::shared_ptr<std::FILE> file;
    void Write(const std::string& kind, const std::string& what) const {
        const double hours = (DateTime::UtcNow() - FirstDay).TotalHours();
        std::fprintf(file.get(), "%.4f\t%s\t%s\n", hours, kind.c_str(), what.c_str());
    }
};

Routine Live(std::string what) {
    std::istringstream words(what);
    std::string who, file;
    int day = 1, days = 1;
    words >> who >> day >> days >> file;
    const FanHabits* habits = Fan::Known(who);
    const Notes notes{{std::fopen(file.c_str(), "a"), [](std::FILE* old) { return old ? std::fclose(old) : 0; }}};
    if (!habits || !notes.file) {
        Log::Error("Nobody can live like \"{}\"", what);
        co_return;
    }
    constexpr float Patience = 300; // longest overrun of a session, in seconds
    Phone phone(FirstDay);
    Fan fan(*habits, [notes](const std::string& kind, const std::string& what) { notes.Write(kind, what); });
    for (std::ifstream before(file); std::getline(before, what);)
        if (const size_t kind = what.find('\t'), rest = what.find('\t', kind + 1); rest != what.npos)
            fan.Remember(what.substr(kind + 1, rest - kind - 1), what.substr(rest + 1));
    for (int today = day; today < day + days; ++today)
        for (const float hour : habits->sessions) {
            phone.Suspend(FirstDay.AddDays(today - 1).AddHours(double(hour)) - DateTime::UtcNow());
            fan.BeginSession();
            notes.Write("sitting", std::to_string(today));
            const double over = Time::RealNow() + double(habits->minutes) * 60;
            while (Time::RealNow() < over || (!fan.IsResting() && Time::RealNow() < over + double(Patience))) {
                phone.Tick();
                fan.Act();
                co_await NextFrame();
            }
            notes.Write("standing", Json::Write(Look()));
        }
}
}

static const bool adds = AddScriptStep("live", Live);
