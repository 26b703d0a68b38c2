#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/device/device.h"
#include "engine/device/game_services.h"
#include "engine/scene/frame.h"
#include "engine/store/preferences.h"
#include "engine/store/xml.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text_widget.h"
#include "game/data/config/equipment_tables.h"
#include "game/data/level_tally.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/repair.h"
#include "game/services/addressables_wrapper.h"
#include "game/services/cloud_save_manager.h"
#include "game/services/cloud_server.h"
#include "game/services/game_center.h"
#include "game/services/game_cloud_save_wrapper.h"
#include "game/services/map_ui_settings_save_in_cloud.h"
#include "game/services/pane_download_addressables.h"
#include "game/services/tarvolo_cloud_save_wrapper.h"
#include "game/services/tarvolo_server_panes.h"
#include "game/ui/notice.h"
#include "tests/game/story.h"
#include "tests/network.h"
#include "tests/play/offscreen.h"
#include "tests/play/play.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {
using CloudProgress = GameCloudSaveWrapper::CloudProgress;

/// A phone on which the game was opened for the first time.
struct Phone {
    Phone() {
        SceneObject::Create("Screen").Add<Canvas>();
        Progress::Game::ModifyProgressByConfigs();
    }
    ~Phone() {
        Progress::Save();
        Preferences::Flush();
    }
    Transform& Screen() { return play.Find("Screen").GetTransform(); }
    Play play;
};

/// Returns what the platform has stored.
std::string Stored(Play& play) {
    std::optional<std::string> bytes;
    GameServices::Open("QVX3D", [&](auto game) { GameServices::Read(game, [&](auto got) { bytes = got.value_or(""); }); });
    EXPECT_TRUE(play.RunUntil([&] { return bytes.has_value(); }));
    return *bytes;
}
/// A screen that shows the shared cloud panel as long as it's active.
struct Borrower : Component {
    void OnEnabled() override { CloudSaveManager::ConnectTo(GetTransform()); }
    void OnDisabled() override { CloudSaveManager::UnConnect(); }
    FIELDS_OF(Component)
};
int StarsOf(const std::string& stored) {
    CloudProgress progress;
    std::string reason;
    EXPECT_TRUE(stored.empty() || Xml::Read(stored, progress, reason)) << reason;
    return progress.levels ? Progress::Game::AllStarsFunc(*progress.levels) : -1;
}
}

TEST(PlatformSave, IsRestoredAfterAReinstallation) {
    std::string before;
    {
        Phone phone;
        StandIns::Get().canSignIn = false;
        EXPECT_FALSE(CloudSaveManager::TryLoad()) << "no one is signed in";
        StandIns::Get().canSignIn = true;
        GameCenter::Login();
        ASSERT_TRUE(phone.play.RunUntil([] { return Progress::settings().ShowCloudWindow; })) << "nothing was stored yet";
        EXPECT_FALSE(CloudSaveManager::TryShowCloudSave());
        Win(1, 1, 3);
        Progress::game().Currency = 1234;
        StandIns::Get().failingCommits = 1;
        LevelTally::SaveNow();
        Progress::game().Alloy = 7; // set in the same frame as `SaveNow()`, so it's saved, too
        phone.play.Run(1);
        before = Xml::Write(CloudProgress(true));
        EXPECT_EQ(Stored(phone.play), before);
        EXPECT_EQ(before.find("<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<CloudProgress "), 0u);
    }
    RestartStandIns();
    Phone phone;
    EXPECT_EQ(Progress::game().AllStars(), 0);
    StandIns::Get().openSaveDelay = 7;
    GameCenter::Login();
    phone.play.Run(1);
    Progress::levels(Progress::sections().levels);
    phone.play.Run(20);
    EXPECT_EQ(StarsOf(Stored(phone.play)), 3) << "a new game must not wipe out the old one";

    int restored = 0;
    CloudSaveManager::onClickRestore.Add(phone.play.Find("Screen"), [&] { ++restored; });
    phone.Screen().Object().Add<Borrower>();
    ASSERT_TRUE(CloudSaveManager::TryShowCloudSave(true));
    phone.play.Run(1);
    const auto continueText = [&] { return phone.play.Find("btnContinue").GetInChildren<Text>()->GetText(); };
    EXPECT_EQ(continueText(), "SAVE THIS GAME") << "the player came to save this game";
    phone.play.Press("btnRecoverSave");
    phone.play.Key("Escape");
    phone.play.Run(1);
    EXPECT_FALSE(Pointers::Press("btnYes")) << "the player left before the dialog opened";
    EXPECT_EQ(StarsOf(Stored(phone.play)), 3) << "leaving isn't a choice";
    ASSERT_TRUE(CloudSaveManager::TryShowCloudSave());
    phone.play.Run(1);
    EXPECT_EQ(continueText(), "KEEP THIS GAME") << "a game that was just started";
    EXPECT_EQ(phone.play.Find("progressCloud").Find("txtCountStar")->Get<Text>()->GetText(), "×3");
    EXPECT_EQ(phone.play.Find("progressDevice").Find("txtCountStar")->Get<Text>()->GetText(), "×0");
    EXPECT_FALSE(Scenes::FindObject("btnLeave")) << "the game doesn't start without a choice";
    phone.play.Key("Escape"); // closes neither this panel nor anything below it
    phone.play.Run(1);
    phone.play.Press("btnContinue", 1);
    phone.play.Press("btnNoCurrentProgress", 1);
    phone.play.Press("btnRecoverSave", 1);
    phone.play.Press("btnNo", 1);
    EXPECT_EQ(Progress::game().Currency, 0);
    for (const float pause : {1.0f, 0.2f, 0.2f}) { // the highlighted buttons restore the cloud save
        phone.play.Key("Return");
        phone.play.Run(pause);
    }
    EXPECT_EQ(restored, 1) << "otherwise the game would start up twice";
    EXPECT_EQ(Xml::Write(CloudProgress(true)), before);
    ASSERT_TRUE(phone.play.RunUntil([] { return Scenes::Active().Name() == "Splash"; }, 2));
    EXPECT_TRUE(CloudSaveManager::IsInited()) << "the panel outlives the screen that borrowed it";
    SceneObject& next = SceneObject::Create("Next");
    next.Add<Canvas>().order = 9999;
    next.Add<Borrower>();
    phone.play.Run(0.5f);
    EXPECT_FALSE(Pointers::Press("btnYes")) << "the next screen must not open with the old dialog";
}

TEST(PlatformSave, KeepingTheNewGameBeforeTheTutorialReplacesTheStoredOne) {
    {
        const Offscreen screen(320, 200);
        Phone phone;
        GameCenter::Login();
        phone.play.Frames(10);
        Win(1, 1, 3);
        GameCloudSaveWrapper::Instance().SaveGameSave();
        phone.play.Frames(5);
        Workers::Finish(); // waits for the job that encodes the cover image
        phone.play.Frames(10);
        EXPECT_NE(Files::Read(Files::Data() / "saved_games" / "QVX3D")->find("\x89PNG"), std::string::npos);
    }
    Phone phone;
    GameCenter::Login();
    phone.play.Run(1);
    const auto isLessonShown = [] { return Scenes::FindObject("LearnLeft") != nullptr; };
    phone.play.Open("0_0");
    phone.play.Run(1);
    EXPECT_FALSE(isLessonShown());
    phone.play.Press("btnRecoverSave");
    phone.play.Press("btnContinue", 1); // before the dialog of the first button has opened
    phone.play.Press("btnYesCurrentProgress");
    phone.play.Frames(2);
    if (Pointers::Press("btnYes")) phone.play.Frames(2); // the restore dialog may still be fading out
    phone.play.Run(1);
    EXPECT_TRUE(isLessonShown());
    EXPECT_EQ(StarsOf(Stored(phone.play)), 0);
    phone.play.Open("0_0");
    phone.play.Run(1);
    EXPECT_TRUE(isLessonShown()) << "asked only once";
}

/// The player has chosen to start over, then closed the game before the end of the tutorial.
TEST(PlatformSave, AGameThatWasNeverPlayedIsNotOffered) {
    Phone phone;
    GameCenter::Login();
    phone.play.Frames(10);
    Progress::settings().ShowGDPRads = true;
    GameCloudSaveWrapper::Instance().OverwriteCloudSave();
    ASSERT_TRUE(phone.play.RunUntil([] { return GameCloudSaveWrapper::Instance().IsSaved(); }));
    Progress::Save();
    Frame::Reset();
    phone.play.Open("Splash");
    EXPECT_TRUE(phone.play.RunUntil([] { return Scenes::FindObject("LearnLeft") != nullptr; }, 30));
}

TEST(PlatformSave, TheNoticeOfDamageNamesWhatWasLost) {
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"Cars+p_cars"}, "\nPartly lost: cars"},
        {{"Settings+p_settings"}, "\nPartly lost: some things"},
        {{"Cars+p_cars", "Settings+p_settings"}, "\nPartly lost: cars and other things"},
    };
    for (const auto& [entries, end] : cases) {
        Phone phone;
        Progress::Save();
        for (const auto& entry : entries) {
            Preferences::SetText("Progress+" + entry, "damaged");
            phone.play.ExpectError(entry + " is damaged");
        }
        Frame::Reset();
        phone.play.Open("Splash");
        ASSERT_TRUE(phone.play.RunUntil([] { return Scenes::FindFirst<Notice>() != nullptr; }, 20));
        const std::string message = phone.play.Find("Notice").Find("Say")->Get<Text>()->GetText();
        EXPECT_TRUE(message.ends_with(end)) << message;
    }
}

/// The player's account still has everything that the damaged game lacks.
TEST(PlatformSave, IsOfferedAfterDamageUntilThePlayerHasChosen) {
    Phone phone;
    auto& play = phone.play;
    GameCenter::Login();
    play.Frames(10);
    Win(1, 1, 3);
    Progress::cars().ReturnCar(3)->UpgradeCards_Count = 5;
    Progress::game().Tutorial_StartLevel_Compleate = Progress::settings().ShowGDPRads = true;
    GameCloudSaveWrapper::Instance().OverwriteCloudSave();
    ASSERT_TRUE(play.RunUntil([] { return GameCloudSaveWrapper::Instance().IsSaved(); }));
    Progress::Save();
    Preferences::SetText("Progress+Cars+p_cars", "<Cars");
    play.ExpectError("Cars+p_cars is damaged");

    const auto start = [&] {
        Frame::Reset();
        play.Open("Splash");
    };
    const auto isThere = [](const char* name) { return [name] { return Scenes::FindObject(name) != nullptr; }; };
    const auto isStarted = [] { return Scenes::Active().Name() != "Splash"; };
    start();
    StandIns::Get().failingOpens = 1; // as without a connection
    ASSERT_TRUE(play.RunUntil(isThere("Notice"), 20));
    play.Run(0.5f);
    play.Press("Yes");
    ASSERT_TRUE(play.RunUntil(isStarted, 20));
    for (int level = 2; level < 4; ++level) { // the connection is back
        Win(1, level, 3);
        GameCloudSaveWrapper::Instance().SaveGameSave();
        play.Run(1);
    }
    Progress::Save();

    start();
    ASSERT_TRUE(play.RunUntil(isThere("btnRecoverSave"), 20));
    EXPECT_FALSE(isThere("Notice")()) << "the notice appears only once";
    play.Run(1);
    for (int presses = 0; presses < 2; ++presses) {
        play.Key("Return");
        play.Run(1);
    }
    EXPECT_NE(Progress::cars().ReturnCar(3)->UpgradeCards_Count, 5) << "Return alone doesn't replace a game that has stars";
    play.Press("btnYes", 2);
    EXPECT_EQ(Progress::cars().ReturnCar(3)->UpgradeCards_Count, 5);
    ASSERT_TRUE(play.RunUntil(isStarted, 20));
    Progress::Save();

    start();
    EXPECT_TRUE(play.RunUntil(isStarted, 20)) << "the player has chosen already";
}

namespace {
/// Two devices and the server between them.
struct Transfer : testing::Test {
    void SetUp() override { ASSERT_TRUE(CloudServer::Start(LocalAddress())); }
    void TearDown() override {
        CloudServer::Fail(CloudServer::Fault::None);
        CloudServer::Stop();
    }
    /// Waits for a result panel, closes it and returns the result, like "Success".
    static std::string Result(Play& play) {
        const auto shown = [] {
            for (const char* name : {"objPaneResultsSuccess", "objPaneResultsFailed", "objPaneResultsConnectionLost"})
                if (Scenes::FindObject(name)) return std::string(name + 14);
            return std::string();
        };
        WaitFor([&] { return !shown().empty(); });
        const std::string result = shown();
        play.Run(0.5f);
        play.Press("btnClose", 0.5f);
        if (auto* results = Scenes::FindObject(("objPaneResults" + result).c_str())) results->SetActive(false);
        return result;
    }
};
}

TEST_F(Transfer, TakesTheGameToAnotherDevice) {
    std::string id, user;
    const auto save = [&](Phone& phone) {
        auto* pane = Scenes::FindFirst<SaveCloudFromTarvoloServer>();
        if (!pane) pane = SaveCloudFromTarvoloServer::LoadPrefab(&phone.Screen());
        pane->Show();
        phone.play.Run(0.5f);
        phone.play.Press("btnSave");
        return Result(phone.play);
    };
    const auto load = [&](Phone& phone, const std::string& text) {
        auto* pane = Scenes::FindFirst<LoadSaveFromTarvoloServer>();
        if (!pane) {
            pane = LoadSaveFromTarvoloServer::LoadPrefab();
            pane->GetTransform().SetParent(&phone.Screen(), false);
        }
        pane->Show();
        phone.play.Run(0.5f);
        Device::SetClipboard(text);
        phone.play.Press("btnPaste");
        phone.play.Press("btnLoad");
        return Result(phone.play);
    };
    {
        Phone phone;
        Win(1, 1, 2);
        EXPECT_EQ(save(phone), "Success");
        Win(1, 1, 3);
        Progress::game().Currency = 77;
        EXPECT_EQ(save(phone), "Success");
        EXPECT_EQ(Progress::game().Currency, 77) << "the older game on the server replaces nothing";
        phone.play.Press("btnCopiId");
        id = Device::Clipboard();
        EXPECT_EQ(id, Progress::settings().idUser);
        EXPECT_EQ(id.size(), 36u);
        StandIns::Get().reachability = Reachability::None;
        EXPECT_EQ(save(phone), "ConnectionLost");
        StandIns::Get().reachability = Reachability::Local;
    }
    const std::string first = Preferences::GetText("Progress+Cars+p_cars") + Preferences::GetText("Progress+Levels+p_levels");
    {
        Phone phone;
        const auto full = Files::Data() / "preferences.new"; // keeps the game from being saved, like a full disk
        std::filesystem::create_directory(full);
        phone.play.ExpectError("can't be written");
        EXPECT_EQ(load(phone, id), "Failed") << "a game that can't be saved here must stay on the server";
        std::filesystem::remove(full);
    }
    {
        Phone phone;
        Progress::user().name = "Second";
        EXPECT_EQ(load(phone, "nobody"), "Failed");
        EXPECT_EQ(Progress::game().Currency, 0);
        EXPECT_EQ(load(phone, " " + id + "\n"), "Success") << "spaces around a copied id are ignored";
        EXPECT_EQ(Progress::game().Currency, 77);
        EXPECT_EQ(Progress::user().name, "Second") << "the name stays with the device";
        EXPECT_EQ(Preferences::GetText("Progress+Cars+p_cars") + Preferences::GetText("Progress+Levels+p_levels"), first);
        EXPECT_TRUE(phone.play.RunUntil([] { return Scenes::Active().Name() == "Splash"; }, 2));
        phone.play.Open("flat");
        SceneObject::Create("Screen").Add<Canvas>();
        EXPECT_EQ(save(phone), "Success") << "the game can be passed on from here";
    }
    Phone phone;
    EXPECT_EQ(load(phone, id), "Failed") << "a game can be loaded only once";
}

/// A saved game passes through an older version of the game and returns to a newer one.
TEST_F(Transfer, ContentOfANewerVersionSurvivesAnOlderOne) {
    using Box = GiftBoxesConfig::GiftBox::GiftBox_Type;
    struct Way {
        const char* name;
        std::function<void(Phone&)> save, load;
    };
    const auto cloud = [] {
        auto& server = TarvoloCloudSaveWrapper::Instance();
        server.InitFromUserId("somebody");
        return &server;
    };
    const auto signIn = [](Phone& phone) {
        GameCenter::Login();
        phone.play.Run(1);
        return &GameCloudSaveWrapper::Instance();
    };
    const Way ways[] = {{"cloud",
                         [&](Phone&) {
                             bool isDone = false;
                             cloud()->SendCloudSave([&] { isDone = true; }, {}, {});
                             EXPECT_TRUE(WaitFor([&] { return isDone; }));
                         },
                         [&](Phone&) {
                             bool isDone = false;
                             cloud()->GetCloudSave([&](bool ok) { isDone = ok; }, {}, {});
                             EXPECT_TRUE(WaitFor([&] { return isDone; }));
                         }},
                        {"account",
                         [&](Phone& phone) {
                             signIn(phone)->OverwriteCloudSave();
                             EXPECT_TRUE(phone.play.RunUntil([] { return GameCloudSaveWrapper::Instance().IsSaved(); }));
                         },
                         [&](Phone& phone) {
                             signIn(phone);
                             ASSERT_TRUE(phone.play.RunUntil([] { return GameCloudSaveWrapper::Instance().IsLoaded(); }));
                             GameCloudSaveWrapper::Instance().CloudProgressData().ReplaceLocalSave();
                         }}};
    for (const Way& way : ways) {
        SCOPED_TRACE(way.name);
        {
            Phone newer;
            Progress::game().Tutorial_StartLevel_Compleate = true;
            Progress::equipments().Add(EquipmentType::Bomb, 9, 2);
            auto& boxes = Progress::identifiedGiftBoxesManager();
            for (const Box kind : {Box::Platinum, Box(*EnumTableOf(Box{}).FindUnknown("Diamond")), Box(99)}) boxes.Add(kind);
            auto& cars = Progress::cars().List;
            cars.push_back(std::make_shared<Progress::Cars::Car>());
            cars.back()->ID = 77;
            cars.back()->Buyed = true;
            Progress::Game::ModifyProgressByConfigs();
            way.save(newer);
        }
        std::erase_if(Bombs_Config::Instance().Bombs, [](const auto& bomb) { return bomb.ID == 9; });
        std::erase_if(GiftBoxesConfig::Instance().GiftBoxes, [](const auto& box) { return box.GiftBoxType == Box::Platinum; });
        {
            Phone older;
            for (const int id : {8, 9}) Progress::equipments().Add(EquipmentType::Bomb, id, 5);
            Progress::Game::ModifyProgressByConfigs();
            EXPECT_TRUE(HasUnknownContent()) << "belongs to the game that is replaced here";
            way.load(older);
            EXPECT_FALSE(Progress::equipments().IsExist(EquipmentType::Bomb, 9));
            EXPECT_TRUE(Progress::identifiedGiftBoxesManager().giftBoxes.empty());
            way.save(older);
        }
        Configs::Reload();
        Phone newer;
        way.load(newer);
        const auto bombs = Progress::equipments().GetElemsBy(EquipmentType::Bomb, 9);
        ASSERT_EQ(bombs.size(), 1u);
        EXPECT_EQ(bombs[0]->tier, 2);
        const auto& boxes = Progress::identifiedGiftBoxesManager().giftBoxes;
        ASSERT_EQ(boxes.size(), 1u);
        EXPECT_EQ(boxes[0]->type, Box::Platinum);
        for (const auto& [place, record] : {std::pair{"boxes", "<type>Diamond</type>"}, {"boxes", "<type>99</type>"}, {"cars", "<ID>77</ID>"}})
            EXPECT_NE(Preferences::GetText(Format("newer {} 0", place)).find(record), std::string::npos)
                << record << " belongs to an even newer version";
    }
}

TEST_F(Transfer, LateAnswersDoNoHarm) {
    Phone phone;
    auto& server = TarvoloCloudSaveWrapper::Instance();
    const auto exchange = [&](const char* id, auto&& ask) {
        server.InitFromUserId(id);
        std::string answer;
        ask(answer);
        WaitFor([&] { return !answer.empty(); });
        return answer;
    };
    const auto isStored = [&](const char* id) {
        return exchange(id, [&](std::string& answer) {
            server.GetCloudSave([&](bool ok) { answer = ok && !server.UserNotCloudSave() ? "yes" : "no"; }, {}, {}, [] { return false; });
        });
    };
    for (const char* id : {"one", "two"}) exchange(id, [&](std::string& answer) { server.SendCloudSave([&] { answer = "saved"; }, {}, {}); });
    Progress::game().Currency = 5;

    // The player closes the window while the game is being saved, then starts to load two games and cancels both.
    auto& saving = *SaveCloudFromTarvoloServer::LoadPrefab(&phone.Screen());
    auto& loading = *LoadSaveFromTarvoloServer::LoadPrefab();
    loading.GetTransform().SetParent(&phone.Screen(), false);
    saving.Show();
    phone.play.Run(0.5f);
    phone.play.Press("btnSave");
    saving.Hide();
    phone.play.Run(0.5f);
    for (const char* id : {"one", "two"}) {
        loading.Show();
        phone.play.Run(0.5f);
        Device::SetClipboard(id);
        phone.play.Press("btnPaste");
        phone.play.Press("btnLoad");
        loading.Hide();
    }
    loading.Show();
    const std::string ownId = *Progress::settings().idUser;
    EXPECT_TRUE(WaitFor([&] { return isStored(ownId.c_str()) == "yes"; }));
    for (const char* id : {"one", "two"}) EXPECT_EQ(isStored(id), "yes");
    EXPECT_EQ(Progress::game().Currency, 5);
}

TEST(Downloads, OnlyACompleteOneStartsTheLevel) {
    Phone phone;
    const auto source = Files::Data() / "source";
    for (const char* group : {"DownTown", "Arizona", "Forest"}) {
        std::filesystem::create_directories(source / group / "layouts");
        Files::Write(source / group / "layouts" / (std::string("place") + group + ".json"), std::string(1024 * 1024, '1'));
    }
    StandIns::Get().contentSource = source;
    auto& content = AddressablesWrapper::Instance();
    EXPECT_FALSE(content.ThisLevelInAddressables("2_101"));
    EXPECT_TRUE(content.ThisLevelInAddressables("2_4"));
    const auto isThere = [&](int pack, int level) {
        const RoutineHandle check = content.Start(content.CheckDonwloadedGroupLevels(pack, level));
        EXPECT_TRUE(phone.play.RunUntil([&] { return !check.IsRunning(); }));
        return content.checkDonwloadedGroupLevels();
    };
    content.Init();
    phone.play.Run(1);
    EXPECT_TRUE(isThere(1, 5));
    EXPECT_FALSE(isThere(1, 7));

    auto& pane = *Templates::Make("Panels/UI_downloadLevels", &phone.Screen())->Get<PaneDownloadAddressables>();
    int started = 0;
    pane.Show(1, [&] { ++started; });
    phone.play.Run(0.5f);
    EXPECT_EQ(phone.play.Find("txtDownload").Get<Text>()->GetText(), "DOWNLOAD 2.00 MB");
    EXPECT_EQ(phone.play.Find("txtDownloadAll").Get<Text>()->GetText(), "DOWNLOAD ALL 3.00 MB");
    StandIns::Get().reachability = Reachability::None;
    phone.play.Frames();
    phone.play.Press("btnDownload");
    EXPECT_TRUE(phone.play.Find("objBtns").IsActive());
    StandIns::Get().reachability = Reachability::Carrier;
    phone.play.Frames();
    EXPECT_TRUE(phone.play.Find("objWIFI").IsActive());

    StandIns::Get().bytesPerSecond = 1024 * 1024;
    StandIns::Get().failsDownloads = true;
    phone.play.Press("btnDownload", 1);
    EXPECT_EQ(phone.play.Find("txtSize").Get<Text>()->GetText().substr(4), " MB/2.00 MB");
    phone.play.Run(4);
    EXPECT_EQ(started, 0);
    EXPECT_TRUE(Scenes::FindObject("Message")) << "a message explains the failure";
    EXPECT_FALSE(isThere(2, 4));
    StandIns::Get().failsDownloads = false;
    phone.play.Press("btnDownload", 5);
    EXPECT_EQ(started, 1);
    EXPECT_EQ(phone.play.Find("txtSize").Get<Text>()->GetText(), "2.00 MB/2.00 MB") << "the full progress stays visible for a while";
    EXPECT_TRUE(isThere(2, 4));
    EXPECT_FALSE(isThere(3, 1));
    pane.Show(3, {});
    phone.play.Frames(2);
    EXPECT_TRUE(Scenes::FindObject("btnDownload"));
    EXPECT_FALSE(Scenes::FindObject("btnDownloadAll")) << "nothing else is missing";
    EXPECT_TRUE(content.FindLayout("minehead"));
    EXPECT_TRUE(content.FindLayout("placeArizona"));
    EXPECT_FALSE(content.FindLayout("placeForest"));
    content.clean();
    EXPECT_FALSE(isThere(2, 4)) << "deleted levels have to be downloaded again";
    StandIns::Get().failsSizes = true; // as without a connection
    EXPECT_FALSE(isThere(1, 6));
    EXPECT_TRUE(isThere(1, 7)) << "this layout is part of the game";
}
