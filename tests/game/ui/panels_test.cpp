#include "engine/input/input.h"
#include "game/foundation/localization.h"
#include "game/garage/garage_screen.h"
#include "game/map/map_controller.h"
#include "game/map/no_internet_modal.h"
#include "game/ui/localized_texts.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

TEST(Panels, AModalPanelHasItsOwnStateUntilItIsClosed) {
    using State = Game::GameState;
    StartedGame play;
    play.Open("map_v3");
    play.Run(1);
    ASSERT_EQ(Game::CurrentState(), State::Map);
    auto& modal = *Templates::Make("paneModal_noInternetConnection_v2", &play.Find("Screens").GetTransform())->Get<NoInternetModal>();
    play.Run(0.5f);

    std::vector<std::string> events;
    const Subscription states = Game::onChangedState().Add(modal, [&](State state) { events.push_back(EnumName(state)); });
    const Subscription shows = modal.onShow().Add(modal, [&] { events.push_back("shows"); });
    const Subscription hides = modal.onHide().Add(modal, [&] { events.push_back("hides"); });
    modal.Show();
    modal.Show();
    EXPECT_EQ(events, (std::vector<std::string>{"NoInternet", "shows"})) << "shown once, after the state has changed";

    events.clear();
    play.Run(0.5f);
    play.Key("Escape"); // presses the close button
    play.Frames(2);
    EXPECT_EQ(events, (std::vector<std::string>{"Map", "hides"}));
    EXPECT_FALSE(modal.IsShowed());
    modal.Hide();
    EXPECT_EQ(Game::CurrentState(), State::Map) << "hiding it again doesn't change the state";
}

TEST(Panels, EscapeLeadsBackToWhereEachWasOpened) {
    StartedGame play;
    MarkStoryAsSeen();
    for (const char* scene : {"map_v3", "garage_v6"}) {
        play.Open(scene);
        play.Run(2);
        const auto before = Game::States();
        for (ScreenPanel* panel : Scenes::FindAll<ScreenPanel>(Scenes::Which::All)) {
            if (panel->IsShowed() || panel->Get<GarageScreen>()) continue; // Escape in a garage section opens the exit dialog
            SCOPED_TRACE(panel->Name());
            panel->Object().SetActive(true);
            panel->Show();
            play.Run(0.5f);
            EXPECT_NE(Game::States(), before);
            play.Key("Escape");
            play.Run(0.5f);
            EXPECT_FALSE(panel->IsShowed());
            EXPECT_EQ(Game::States(), before);
        }
    }
}

TEST(Texts, ANewLanguageAppliesToHiddenLabelsAndIsKept) {
    Play play("flat");
    const auto make = [](const char* name) -> Text& {
        SceneObject& object = SceneObject::Create(name);
        object.Add<Text>();
        object.Add<Label>().SetKey("SETTINGS");
        return *object.Get<Text>();
    };
    Text &shown = make("shown"), &hidden = make("hidden");
    hidden.Object().SetActive(false);
    auto& languages = LocalizationManager::instance();
    languages.SaveNextAvailableLanguage("de-DE");
    RefreshAllLabels();
    const std::string german = Localizator::ByKey("SETTINGS");
    EXPECT_EQ(shown.GetText(), german);
    EXPECT_EQ(hidden.GetText(), german);

    StringTable::Load("en-US");
    EXPECT_NE(Localizator::ByKey("SETTINGS"), german);
    play.Open("kit"); // the next scene creates its own manager, like a restart
    LocalizationManager::instance();
    EXPECT_EQ(Localizator::ByKey("SETTINGS"), german);
}
