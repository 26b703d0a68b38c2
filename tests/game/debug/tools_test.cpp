#include "engine/render/renderer.h"
#include "engine/scene/frame.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/fight.h"
#include "game/debug/cheats.h"
#include "game/debug/debug_facade.h"
#include "game/debug/lobby.h"
#include "game/debug/log_handler.h"
#include "game/debug/modal_window.h"
#include "game/shell/screens.h"
#include "tests/game/map/world_map.h"

namespace {
bool IsShown(std::string_view name) { return Scenes::FindObject(name) != nullptr; }

class DevelopersTools : public WorldMap {
protected:
    ~DevelopersTools() override { Renderer::SetScale(1); }

    const TestClock clock;

    void Swipe(int fingers, float distance) {
        const float height = float(Renderer::Height()), start = height * (distance < 0 ? 0.9f : 0.1f);
        for (int finger = 0; finger < fingers; ++finger) Input::TouchDown({300 + 100.0f * float(finger), start}, finger);
        Screen().Frames(2);
        for (int finger = 0; finger < fingers; ++finger) Input::TouchMove({300 + 100.0f * float(finger), start + distance * height}, finger);
        Screen().Frames(2);
        for (int finger = 0; finger < fingers; ++finger) Input::TouchUp(finger);
        Screen().Frames(2);
    }
    void Cheat(const char* name) {
        if (!DebugFacade::isDebug()) Screen().Key("F12");
        Screen().Press("CUSTOM");
        Screen().Press(name);
    }
};
}

TEST_F(DevelopersTools, OpenAfterTenTapsAndTheirGiftsAreSaved) {
    Open(3);
    TapCar(9);
    Screen().Key("F12");
    EXPECT_FALSE(IsShown("CUSTOM"));
    TapCar(1);
    EXPECT_FALSE(IsShown("CUSTOM")) << "tapping alone doesn't open the tools";
    Screen().Key("F12");
    const int rubies = Progress::game().Currency, alloy = Progress::game().Alloy;
    Cheat("resources");
    EXPECT_FALSE(IsShown("resources"));
    Screen().Key("F12");
    EXPECT_FALSE(IsShown("CUSTOM"));

    Progress::Save();
    Frame::Reset();
    Screen().Open("flat");
    Game::Init("test");
    Screen().Open("map_v3");
    EXPECT_EQ(Progress::game().Currency, rubies + 999999);
    EXPECT_EQ(Progress::game().Alloy, alloy + 999999);
    Screen().Key("F12");
    EXPECT_FALSE(IsShown("CUSTOM")) << "the taps aren't saved";
}

TEST_F(DevelopersTools, OpenWithAThreeFingerSwipeInALevel) {
    Begin(3);
    Screen().Open("1_2");
    Screen().CountDown();
    Swipe(3, -0.4f);
    EXPECT_FALSE(DebugFacade::isDebug()) << "the car wasn't tapped before";
    Game::Instance().countPressedOnBeetlee = 10;
    Swipe(2, -0.4f);
    Swipe(3, -0.2f);
    EXPECT_FALSE(DebugFacade::isDebug());
    Swipe(3, -0.4f);
    EXPECT_TRUE(DebugFacade::isDebug());
    Input::PressKey("Left Ctrl");
    Screen().Frames();
    EXPECT_TRUE(DebugFacade::isDebug());
    Swipe(1, 0.4f);
    EXPECT_FALSE(DebugFacade::isDebug()) << "with Ctrl, the mouse is enough";
    Input::ReleaseKey("Left Ctrl");
    Cheat("WinLevel");
    EXPECT_TRUE(Screen().RunUntil([] { return !Fight::IsGamePlay(); }));
    Swipe(3, 0.4f);
    EXPECT_TRUE(DebugFacade::isDebug()) << "only one finger is tracked after a level";
}

TEST_F(DevelopersTools, TheMapStillOpensAfterEveryCheat) {
    Open(3);
    Screen().ExpectError("wanted to see a crash");
    for (const auto& cheat : AllCheats()) {
        SCOPED_TRACE(cheat.name);
        Game::Instance().countPressedOnBeetlee = 10;
        Cheat(cheat.name);
        Screen().Run(0.5f);
        EXPECT_FALSE(IsShown("QuestionDialog"));
        Screen().Open("map_v3");
        Screen().Run(0.5f);
        ASSERT_TRUE(Map_Controller::Instance());
    }
    EXPECT_EQ(Renderer::Scale(), 0.1f);
}

TEST_F(DevelopersTools, CheatsDoWhatTheySay) {
    Open();
    Game::Instance().countPressedOnBeetlee = 10;
    Cheat("+4 Stars");
    EXPECT_EQ(Progress::levels().GetLevel(1, 1)->StarsCurrent, 3);
    EXPECT_EQ(Progress::game().AllStars(), 4);

    Cheat("Canvas OFF");
    EXPECT_FALSE(Pointers::Press("BtnSetting"));
    Cheat("Canvas ON");
    EXPECT_TRUE(Pointers::Press("BtnSetting"));
    Screen().Frames(2);

    EXPECT_FALSE(IsShown("BtnCinema"));
    Cheat("Open Cinema");
    EXPECT_TRUE(IsShown("BtnCinema"));

    Cheat("SkipTime_Shop");
    EXPECT_FALSE(Game::IsNeedReloadPremShop());
    Game::SetTimeNow(Game::timeNow().AddSeconds(61));
    EXPECT_TRUE(Game::IsNeedReloadPremShop());
}

TEST_F(DevelopersTools, ShowOneDialogAfterTheOther) {
    Open();
    Game::Instance().countPressedOnBeetlee = 10;
    Screen().Key("F12");
    Screen().Press("CUSTOM");
    Screen().Press("CUSTOM"); // the second dialog waits for the first
    std::string answers;
    auto& dialogs = ModalWindow::instance();
    dialogs.Show("Second?", {{"yes", [&] { answers += "yes "; }}});
    dialogs.Show("Third?", {{"no", [&] { answers += "no "; }}});
    EXPECT_FALSE(IsShown("yes"));
    Screen().Press("+1 Ticket");
    EXPECT_FALSE(IsShown("+1 Ticket"));
    Screen().Press("yes");
    Screen().Press("no");
    EXPECT_EQ(answers, "yes no ");

    Screen().Press("CUSTOM");
    Input::TouchDown({5, 5}); // outside the dialog
    Input::TouchUp();
    Screen().Frames(3);
    EXPECT_FALSE(IsShown("+1 Ticket"));
    Screen().Press("CUSTOM");
    Screen().Open("map_v3");
    EXPECT_FALSE(IsShown("+1 Ticket")) << "loading a scene closes the dialog";
}

TEST_F(DevelopersTools, ShowFrameRateAndLog) {
    Open();
    Game::Instance().countPressedOnBeetlee = 10;
    Screen().Key("F12");
    Screen().Press("FPS");
    const auto advance = [](float seconds, int frames) {
        for (int i = 0; i < frames; ++i) Frame::Advance(seconds);
    };
    const auto& rate = *Screen().Find("FPS window").GetInChildren<Text>();
    advance(1.0f / 25, 30);
    EXPECT_TRUE(rate.GetText().starts_with("25.0 FPS")) << rate.GetText();
    EXPECT_EQ(rate.color->g, 0);
    {
        const Fight::Hold pause({.timeScale = 0}); // frames of a pause don't count
        advance(1.0f / 60, 60);
    }
    advance(1.0f / 40, 60);
    EXPECT_TRUE(rate.GetText().starts_with("40.0 FPS")) << rate.GetText();

    Screen().Press("CONSOLE");
    const auto& console = *Screen().Find<Console>("Console").GetInChildren<Text>();
    Log::Info("first");
    Log::Warning("{}", std::string(9000, 'x'));
    Screen().Frames(2);
    EXPECT_NE(console.GetText().find("\nLog: first\nWarning: xxx"), std::string::npos);
    Log::Info("{}", std::string(1000, 'y'));
    Screen().Frames(2);
    EXPECT_TRUE(console.GetText().starts_with("\n\nLog: yyy")) << "a long log is cleared";
    EXPECT_TRUE(LogHandler::GetAllLogs(Log::Level::Warning).back().text.starts_with("xxx")) << "the full log is kept";
}

TEST_F(DevelopersTools, AreAvailableInTheLobbyWhichStartsLevels) {
    Begin(3);
    Screen().Open("Lobby");
    Screen().Key("F12");
    EXPECT_TRUE(IsShown("CUSTOM"));
    Scenes::FindFirst<Lobby_Controller>()->LevelPress("3_2"); // this level has to be downloaded first
    EXPECT_TRUE(Screen().RunUntil(Fight::IsGamePlay, 30)) << "the level starts after its countdown";
    EXPECT_EQ(Progress::levels().LastLoad_Pack, 3);
}

TEST_F(DevelopersTools, OutsideLevelsASwipeOpensThemOnlyInTheCredits) {
    Open(3);
    Game::Instance().countPressedOnBeetlee = 10;
    Swipe(3, -0.4f);
    EXPECT_FALSE(DebugFacade::isDebug());
    PanelOf(Game::GameState::Credits)->Show();
    Swipe(3, -0.4f);
    EXPECT_TRUE(DebugFacade::isDebug());
    Swipe(3, 0.4f);
    EXPECT_FALSE(DebugFacade::isDebug());
    PanelOf(Game::GameState::Credits)->Hide();
    Swipe(3, -0.4f);
    EXPECT_FALSE(DebugFacade::isDebug());
}
