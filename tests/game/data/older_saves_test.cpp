#include "engine/core/files.h"
#include "engine/core/log.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/profile.h"
#include "tests/game/data/saved_game.h"

// Saved games of players of older versions. However the classes change, nothing in them may get lost.

TEST_F(SavedGame, OfAnOlderVersionLoadsAtEveryStage) {
    struct Stage {
        const char* file;
        int stars, cars, rubies;
        size_t items;
        int carsDue = 0; // cars that `Start()` adds: the weekly car is due after one week, in older versions after two
    };
    for (const auto& [file, stars, cars, rubies, items, carsDue] : std::initializer_list<Stage>{
             {"new_player", 0, 1, 0, 1}, {"first_day", 25, 6, 1759, 7}, {"first_week", 70, 14, 920, 54, 1}, {"second_week", 84, 15, 1284, 67}}) {
        SCOPED_TRACE(file);
        Preferences::DeleteAll();
        Restart();
        std::filesystem::copy_file(Files::Assets().parent_path() / "tests/game/data/saves" / file, Files::Data() / "preferences",
                                   std::filesystem::copy_options::overwrite_existing);
        Preferences::Reload();
        Log::Clear();
        for (const bool isStarted : {false, true}) {
            if (isStarted) Start();
            EXPECT_TRUE(Progress::instance().losses.IsEmpty());
            EXPECT_EQ(Progress::game().AllStars(), stars);
            EXPECT_EQ(Progress::game().Currency, rubies);
            EXPECT_EQ(int(Progress::cars().GetIdsBuyedCar().size()), cars + (isStarted ? carsDue : 0));
            EXPECT_EQ(Progress::equipments().GetAllElems().size(), items);
        }
        Progress::Save();
        const std::string before = All();
        Restart();
        EXPECT_EQ(All(), before);
        for (const auto& entry : Log::Entries()) EXPECT_NE(entry.level, Log::Level::Error) << entry.text;
    }
}
