#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/scene/frame.h"
#include "engine/store/json.h"
#include "engine/store/preferences.h"
#include "engine/store/preferences_file.h"
#include "engine/store/xml.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <fstream>
#include <pwd.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {
ENUM(Type_, Starter_Pack, Mega = 5)
ENUM(Shade, Dark, Bright)
struct Wall {
    std::vector<Shade> shades;
    FIELDS(shades)
};

struct CommonItem {
    int ID = 0;
    bool Buyed = false;
    FIELDS(ID, Buyed)
};
struct Premium {
    DateTime StartTime, TakeBox, Local;
    std::vector<std::shared_ptr<CommonItem>> Items;
    std::vector<CommonItem> Cards;
    std::vector<int> indexes;
    std::vector<Type_> buyedSkus;
    std::optional<std::string> name, missing;
    std::string blank = "x";
    float small = 0, half = 0, whole = 1;
    Type_ odd = Type_(77);
    int kept = 9;
    FIELDS(StartTime, TakeBox, Local, Items, Cards, indexes, buyedSkus, name, missing, blank, small, half, whole, odd, kept)
};

constexpr const char* Document = R"(<?xml version="1.0" encoding="utf-8"?>
<Premium xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xmlns:xsd="http://www.w3.org/2001/XMLSchema">
  <StartTime>2024-05-01T12:30:15.25Z</StartTime>
  <TakeBox>0001-01-01T00:00:00</TakeBox>
  <Local>2024-05-01T12:30:15+00:00</Local>
  <Items>
    <CommonItem>
      <ID>3</ID>
      <Buyed>true</Buyed>
    </CommonItem>
  </Items>
  <Cards />
  <indexes>
    <int>2</int>
    <int>-7</int>
  </indexes>
  <buyedSkus>
    <Type_>Starter_Pack</Type_>
  </buyedSkus>
  <name>A &lt;b&gt; &amp; c</name>
  <blank>  </blank>
  <small>1E-05</small>
  <half>0.5</half>
  <whole>0.0001</whole>
  <odd>77</odd>
  <kept>9</kept>
</Premium>)";

struct Curves {
    std::vector<float> HP;
    std::vector<int> prices = {1, 2};
    Type_ kind = Type_::Starter_Pack;
    DateTime start;
    FIELDS(HP, prices, kind, start)
};

/// The preferences of another game, in which "a" is 5.
std::string OtherGame() { return PreferencesFile::AppendChecksums(PreferencesFile::Compose({{"a", {true, "5"}}})); }
}

TEST(Store, XmlIsReadAndWrittenBackByteForByte) {
    Premium premium;
    std::string reason;
    ASSERT_TRUE(Xml::Read(Document, premium, reason)) << reason;
    EXPECT_EQ(premium.Items.at(0)->ID, 3);
    EXPECT_EQ(premium.StartTime.GetKind(), DateTime::Kind::Utc);
    EXPECT_EQ(premium.StartTime.Ticks() % TimeSpan::TicksPerSecond, 2'500'000);
    EXPECT_EQ(premium.Local.GetKind(), DateTime::Kind::Local);
    EXPECT_EQ(premium.name, "A <b> & c");
    EXPECT_FALSE(premium.missing);
    EXPECT_EQ(premium.blank, "  ");
    EXPECT_EQ(Xml::Write(premium), Document);
}

TEST(Store, ReadsWhatItCanFromDamagedXml) {
    Premium premium;
    std::string reason;
    EXPECT_TRUE(Xml::Read("<Premium><unknown><a/></unknown><half>2</half></Premium>", premium, reason));
    EXPECT_EQ(premium.half, 2);
    EXPECT_EQ(premium.kept, 9);
    for (const char* bad :
         {"<Premium><kept>99999999999</kept></Premium>", "<Premium><kept>", "<Other/>", "", "<Premium><StartTime>soon</StartTime></Premium>"})
        EXPECT_FALSE(Xml::Read(bad, premium, reason)) << bad;
    Premium rest; // read from a truncated file with invalid and unknown values
    EXPECT_FALSE(
        Xml::Read("<Premium><StartTime>soon</StartTime><buyedSkus><Type_>Mega</Type_><Type_>Laser</Type_><Type_>Starter_Pack</Type_></buyedSkus>"
                  "<Items><CommonItem><ID>x</ID></CommonItem><CommonItem><ID>4</ID><Buyed>?</Buyed></CommonItem></Items><half>3</half><kept>1",
                  rest, reason));
    EXPECT_EQ(rest.buyedSkus, (std::vector{Type_::Mega, Type_::Starter_Pack}));
    ASSERT_EQ(rest.Items.size(), 1u);
    EXPECT_EQ(rest.Items[0]->ID, 4);
    EXPECT_EQ(rest.half, 3);
    EXPECT_EQ(rest.kept, 9) << "the cut-off number may have been longer";
    int slot = 3;
    EXPECT_EQ(Xml::Write(slot), "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<int>3</int>");
}

TEST(Store, EnumNamesOfANewerVersionArePreserved) {
    EnumTableOf(Shade{}).KeepUnknown();
    Wall wall;
    std::string reason;
    EXPECT_TRUE(Xml::Read("<Wall><shades><Shade>Pale</Shade><Shade>Dark</Shade><Shade>Neon</Shade></shades></Wall>", wall, reason)) << reason;
    ASSERT_EQ(wall.shades.size(), 3u);
    EXPECT_EQ(wall.shades[1], Shade::Dark);
    EXPECT_FALSE(IsNamed(wall.shades[0]) || IsNamed(wall.shades[2]) || wall.shades[0] == wall.shades[2]);
    const std::string text = Xml::Write(wall);
    for (const char* name : {"<Shade>Pale</Shade>", "<Shade>Neon</Shade>"}) EXPECT_NE(text.find(name), std::string::npos) << text;
    EXPECT_FALSE(Xml::Read("<Wall><shades><Shade>Ne?n</Shade></shades></Wall>", wall, reason)) << "not a valid name";
}

TEST(Store, JsonReplacesListsAndExpandsCurves) {
    Curves curves;
    EXPECT_TRUE(
        Json::Read(R"({"class": "Curves", "HP": {"from": 100, "to": 400, "count": 3, "growth": "geometric"}, "prices": [7], "kind": "Mega"})", curves)
            .empty());
    EXPECT_EQ(curves.HP, (std::vector{100.0f, 200.0f, 400.0f}));
    EXPECT_EQ(curves.prices, (std::vector{7}));
    EXPECT_EQ(curves.kind, Type_::Mega);
    const auto mistakes = Json::Read(R"({"HP": [1, "x"], "kind": "Sold", "color": 1, "prices": [18446744073709551615]})", curves);
    EXPECT_EQ(mistakes, (std::vector<std::string>{"HP[1]: x is no float", "kind: Sold is none of Starter_Pack, Mega",
                                                  "color: Curves has no such member", "prices[0]: 18446744073709551615 is no int"}));
    EXPECT_TRUE(Json::Read(R"({"prices": [], "HP": [0.1], "start": "2024-05-01T12:30:15.25Z"})", curves).empty());
    EXPECT_EQ(Json::Write(curves), R"({"HP":[0.1],"prices":[],"kind":5,"start":"2024-05-01T12:30:15.25Z"})");
}

TEST(Store, PreferencesPersistAndSurviveADamagedFile) {
    Preferences::SetText("Progress+Game+p_game", "<a>\nlines\n</a>");
    Preferences::SetInt("2 with spaces", -5);
    EXPECT_TRUE(Preferences::Flush());
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetText("Progress+Game+p_game"), "<a>\nlines\n</a>");
    EXPECT_EQ(Preferences::GetInt("2 with spaces"), -5);
    EXPECT_EQ(Preferences::GetInt("none", 3), 3);
    Preferences::SetInt("soon", 1);
    Preferences::FlushSoon();
    Frame::Advance(0);
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("soon"), 1);

    const auto file = Files::Data() / "preferences";
    const auto damage = [&] {
        std::string text = *Files::Read(file);
        text[text.find("lines")] = 'L';
        std::ofstream(file) << text;
        Preferences::Reload();
        return text;
    };
    Log::SetPrintLevel(Log::Level(3));
    const std::string text = damage();
    EXPECT_EQ(Preferences::GetText("Progress+Game+p_game"), "<a>\nlines\n</a>") << "taken from the previous save";
    EXPECT_EQ(Preferences::LastRescue().older, std::vector<std::string>{"Progress+Game+p_game"});
    EXPECT_EQ(Preferences::GetInt("soon"), 1);
    EXPECT_TRUE(Preferences::Flush());
    EXPECT_EQ(*Files::Read(Files::Data() / "preferences.damaged"), text);

    std::filesystem::remove(Files::Data() / "preferences.last");
    damage();
    EXPECT_EQ(Preferences::GetText("Progress+Game+p_game"), "<a>\nLines\n</a>");
    EXPECT_EQ(Preferences::LastRescue().doubtful, std::vector<std::string>{"Progress+Game+p_game"});
    EXPECT_EQ(Preferences::GetInt("2 with spaces"), -5);
}

/// Otherwise one bad sector of the disk could destroy both saves.
TEST(Store, TheBackupStaysASeparateFileWhileSavingFails) {
    Log::SetPrintLevel(Log::Level(3));
    const auto file = Files::Data() / "preferences", last = Files::Data() / "preferences.last", fresh = Files::Data() / "preferences.new";
    for (int i = 0; i < 4; ++i) {
        if (i == 2) std::filesystem::create_directory(fresh); // blocks writing
        Preferences::SetInt("a", i);
        EXPECT_EQ(Preferences::Flush(), i < 2);
    }
    EXPECT_FALSE(std::filesystem::equivalent(file, last));
    std::filesystem::remove(fresh);
    EXPECT_TRUE(Preferences::Flush());
}

TEST(Store, AFullDiskIsLoggedOnce) {
    Log::SetPrintLevel(Log::Level(3));
    EXPECT_TRUE(Files::Write(Files::Data() / "before", "x"));
    Log::Clear();
    for (const char* name : {"a", "b", "c"}) {
        std::filesystem::create_symlink("/dev/full", Files::Data() / (name + std::string(".new")));
        EXPECT_FALSE(Files::Write(Files::Data() / name, "x"));
    }
    EXPECT_EQ(Log::Entries().size(), 1u);
}

TEST(Store, PreferencesMayBeASymlink) {
    Log::SetPrintLevel(Log::Level(3));
    const auto file = Files::Data() / "preferences", folder = Files::Data() / "shared";
    std::filesystem::create_directory(folder);
    std::filesystem::create_symlink("shared/game", file);
    for (const int value : {1, 2}) {
        Preferences::SetInt("a", value);
        EXPECT_TRUE(Preferences::Flush());
    }
    EXPECT_TRUE(std::filesystem::is_symlink(file));
    EXPECT_TRUE(Files::Read(folder / "game.last")) << "the previous save is on the same disk";
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("a"), 2);
    std::filesystem::rename(folder, Files::Data() / "away"); // as if its disk weren't connected
    Preferences::Reload();
    EXPECT_FALSE(Preferences::UnreadableFile().empty()) << "otherwise a new game would replace the old one later";

    const std::string home = Files::Data() / "home"; // next, the data folder itself is a link to a missing disk
    std::filesystem::create_directory(home);
    std::filesystem::create_symlink("away", home + "/data");
    setenv("AUTOVORE_HOME", home.c_str(), 1);
    Preferences::Reload();
    EXPECT_FALSE(Preferences::UnreadableFile().empty());
}

/// If the home folder can't be written, the game runs but saves nothing.
TEST(Store, RunsWithoutSavingIfTheHomeFolderCantBeCreated) {
    Log::SetPrintLevel(Log::Level(3));
    const std::string home = Files::Data() / "home";
    ASSERT_TRUE(Files::Write(home, "a file"));
    setenv("AUTOVORE_HOME", home.c_str(), 1);
    Preferences::Reload();
    EXPECT_EQ(Preferences::UnreadableFile(), "");
    Preferences::SetInt("a", 1);
    EXPECT_FALSE(Preferences::Flush());

    // The disk is connected again, with an older saved game on it.
    std::filesystem::remove(home);
    const auto file = Files::Data() / "preferences";
    ASSERT_TRUE(Files::Write(file, OtherGame()));
    EXPECT_FALSE(Preferences::Flush());
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("a"), 5);
}

/// The other saved game may come from a disk that is mounted late, or from another computer that shares the folder.
TEST(Store, ASavedGameThatAppearsWhilePlayingIsNotOverwritten) {
    Log::SetPrintLevel(Log::Level(3));
    const auto file = Files::Data() / "preferences";
    const auto save = [](int value) {
        Preferences::SetInt("a", value);
        return Preferences::Flush();
    };
    for (const char* beginning : {"anew", "with a saved game"}) {
        SCOPED_TRACE(beginning);
        Preferences::Reload();
        for (const int value : {1, 2, 3}) EXPECT_TRUE(save(value));
        ASSERT_TRUE(Files::Write(file, OtherGame()));
        for (const int value : {4, 6}) EXPECT_FALSE(save(value));
        EXPECT_TRUE(Preferences::IsFileReplaced());
        EXPECT_EQ(Files::Read(file), OtherGame());

        std::filesystem::remove(file);
        EXPECT_TRUE(Preferences::Flush()) << "the other saved game is gone again";
        EXPECT_FALSE(Preferences::IsFileReplaced());
    }
    const std::string own = *Files::Read(file), damaged = own.substr(0, own.size() / 2);
    std::filesystem::remove(file);
    EXPECT_TRUE(Preferences::Flush()) << "saves although nothing has changed";
    EXPECT_EQ(Files::Read(file), own);
    ASSERT_TRUE(Files::Write(file, damaged));
    for (const int value : {7, 8}) EXPECT_TRUE(save(value)) << "a damaged file may be replaced";
    EXPECT_EQ(Files::Read(Files::Data() / "preferences.damaged"), damaged);
}

TEST(Store, FindsTheCacheFolderWithoutEnvironmentVariables) {
    if (!::getpwuid(::getuid())) GTEST_SKIP() << "in this container, the user has no home folder";
    const char* home = std::getenv("HOME");
    const std::string before = home ? home : "";
    for (const char* name : {"AUTOVORE_HOME", "HOME"}) unsetenv(name);
    setenv("XDG_CACHE_HOME", "relative", 1);
    const auto cache = Files::Cache();
    unsetenv("XDG_CACHE_HOME");
    setenv("HOME", before.c_str(), 1);
    std::error_code error;
    std::filesystem::remove(cache, error); // only deletes an empty folder
    EXPECT_TRUE(cache.is_absolute()) << "doesn't depend on the folder in which the game was started";
}

TEST(Store, UnreadableFilesAreLeftAloneAndFailedWritesRetried) {
    Log::SetPrintLevel(Log::Level(3));
    std::filesystem::create_directories(Files::Data() / "preferences"); // can't be read as a file, not even by root
    EXPECT_NE(Preferences::UnreadableFile(), "");
    Preferences::SetInt("a", 1);
    EXPECT_FALSE(Preferences::Flush());
    EXPECT_TRUE(std::filesystem::is_directory(Files::Data() / "preferences"));

    std::filesystem::remove(Files::Data() / "preferences");
    Preferences::Reload();
    EXPECT_EQ(Preferences::UnreadableFile(), "");
    std::filesystem::create_directories(Files::Data() / "preferences.new"); // blocks writing
    const auto save = [](int frames) {
        for (int i = 0; i < frames; ++i) {
            Frame::Advance(0.1f);
            Workers::Finish();
        }
    };
    Preferences::SetInt("a", 2);
    Preferences::FlushSoon();
    EXPECT_FALSE(Preferences::Flush()); // the save requested above stays pending
    save(10);
    int notified = 0; // a listener added after the failure is notified, too
    Preferences::onCantWrite().AddForever([&] { ++notified; });
    save(250);
    EXPECT_EQ(notified, 1);
    std::filesystem::remove(Files::Data() / "preferences.new");
    save(250);
    Preferences::onCantWrite().Clear();
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("a"), 2);
}

TEST(Store, ADamagedFileIsKeptWholeOnAFullDisk) {
    const auto file = Files::Data() / "preferences";
    const std::string text = "autovore preferences 1\na n 1\n5\n" + std::string(100'000, '?');
    ASSERT_TRUE(Files::Write(file, text));
    Log::SetPrintLevel(Log::Level(3));
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit full{50'000, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("a"), 5);
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_EQ(Files::Read(Preferences::LastRescue().file), text);
}

TEST(Store, SavesDontWaitForBusyWorkers) {
    std::atomic<bool> isOver = false;
    for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i)
        Workers::Run([&] {
            while (!isOver) std::this_thread::yield();
        });
    Preferences::SetInt("a", 1);
    Preferences::FlushSoon();
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    while (!std::filesystem::exists(Files::Data() / "preferences") && std::chrono::steady_clock::now() < end) Frame::Advance(0.01f);
    EXPECT_TRUE(std::filesystem::exists(Files::Data() / "preferences"));
    isOver = true;
    Workers::Finish();
}

TEST(Store, AKilledWriterNeverDamagesTheFile) {
    Preferences::SetInt("round", 0);
    ASSERT_TRUE(Preferences::Flush());
    int saved = 0;
    for (int kill = 0; kill < 40; ++kill) {
        int channel[2];
        ASSERT_EQ(pipe(channel), 0);
        const pid_t child = fork();
        if (child == 0) {
            for (int round = saved + 1;; ++round) {
                Preferences::SetInt("round", round);
                Preferences::SetText("text", std::string(size_t(round % 50) * 1000, 'a') + std::to_string(round));
                if (!Preferences::Flush() || write(channel[1], &round, sizeof round) != sizeof round) _exit(1);
            }
        }
        close(channel[1]);
        for (int saves = 0; saves < 1 + kill % 3; ++saves) ASSERT_EQ(read(channel[0], &saved, sizeof saved), ssize_t(sizeof saved));
        usleep(useconds_t(kill * 37 % 700)); // the kill hits the next save at a different point each time
        ::kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        close(channel[0]);
        Preferences::Reload();
        const int round = Preferences::GetInt("round");
        ASSERT_GE(round, saved) << "completed saves are never lost";
        ASSERT_TRUE(Preferences::GetText("text").ends_with(std::to_string(round)));
        saved = round;
    }
    EXPECT_FALSE(std::filesystem::exists(Files::Data() / "preferences.damaged"));
}
