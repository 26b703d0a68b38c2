#include "game/ui/buttons_categories.h"

#include "game/ui/ierarchy_items.h"
#include "tests/engine/ui/page.h"

#include <SDL.h>

namespace {
ENUM(Shelf, Cars, Bombs, Drones)

class Tabs : public AbstractButtonsCategories<Shelf> {
public:
    Shelf Current() const override { return current; }
    void SetCurrent(Shelf category) override { current = category; }
    Shelf current = Shelf::Cars;
    FIELDS_OF(AbstractButtonsCategories<Shelf>)
};
COMPONENT(Tabs)

class Tile : public Component {
    FIELDS_OF(Component)
};
COMPONENT(Tile)
class Line : public UIElementsVizualizerLine<Tile> {
    FIELDS_OF(UIElementsVizualizerLine<Tile>)
};
COMPONENT(Line)
}

TEST(Tabs, ApplyTheLastPressOnceTheCurrentChangeHasEnded) {
    Page screen(R"(<Tabs><buttons><keyValuePairs key="Cars" value="A"/><keyValuePairs key="Bombs" value="B"/></buttons></Tabs>
        <Box id="A" anchor="BL" size="200,100"><Button/><CustomButton btn="A"/></Box><Box id="B" anchor="BR" size="200,100"><Button/><CustomButton btn="B"/></Box>)");
    auto& tabs = screen.Find<Tabs>("Canvas");
    std::string events;
    const auto note = [&](Event<Shelf>& event, const char* word) {
        event.Add(tabs, [&events, word](Shelf shelf) { events += word + EnumName(shelf) + " "; });
    };
    note(tabs.onClick(), "");
    note(tabs.onChanging(), ">");
    note(tabs.onChanged(), "=");
    tabs.Init();
    screen.Press("A");
    EXPECT_EQ(std::exchange(events, {}), "Cars ");
    for (const char* tab : {"B", "A", "B", "A"}) screen.Press(tab);
    EXPECT_EQ(std::exchange(events, {}), "Bombs >Bombs Cars Bombs Cars ");
    screen.ExpectError("Can't be SwitchState to Cars while IsChanging == true");
    tabs.SwitchState(Shelf::Cars);
    screen.Run(0.9f);
    EXPECT_EQ(std::exchange(events, {}), "=Bombs >Cars =Cars ");
    screen.Press("B");
    screen.Run(0.5f);
    EXPECT_EQ(screen.Find<CustomButton>("B").StateManager().Current(), ButtonStateManager::States::Selected);

    screen.Press("A");
    for (const bool isOn : {false, true}) tabs.Object().SetActive(isOn); // interrupts the change, so that its end isn't reported
    screen.Run(0.5f);
    screen.Press("B");
    EXPECT_EQ(tabs.Current(), Shelf::Bombs);
    screen.Run(0.5f);

    EXPECT_THROW(tabs.SwitchState(Shelf::Drones), std::out_of_range); // this category has no button
    EXPECT_FALSE(tabs.IsChanging());
}

TEST(Lines, HoldAFixedNumberOfElementsEach) {
    Page screen(
        R"(<Widget id="Lines"/><Widget id="Line" active="false"><Line><ierarchyItems placeHolder="Line" template="Tile"/></Line><Widget id="Tile" active="false"><Tile/></Widget></Widget>)");
    UIElementsVizualizerLines<Line, Tile> lines(3);
    lines._ierarchyItemsLines._placeHolder = &screen.Find("Lines").GetTransform();
    lines._ierarchyItemsLines._template = screen.Find("Canvas").GetTransform().Child(1).Get<Line>();
    int made = 0;
    lines.onGeneratedElmenent.Add(lines, [&](Tile&) { ++made; });
    for (int i = 0; i < 4; ++i) lines.CreateNewVizualizedElement();
    EXPECT_EQ(made, 4);
    ASSERT_EQ(lines.Lines().size(), 2u);
    const auto all = lines.Elements();
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(lines.IndexOf(*all[size_t(i)]), i);
        EXPECT_EQ(&lines.GetByIndex(i), all[size_t(i)].Get());
    }
    EXPECT_EQ(lines.GetLineContains(*all[3]), lines.Lines()[1].Get());
    lines.Refresh();
    EXPECT_EQ(made, 8);
    lines.DestroyAll();
    screen.Frames();
    EXPECT_FALSE(all[3]);
    EXPECT_EQ(lines.Lines().size(), 0u);
}

TEST(Touches, AreTapsOrDragsOfTheFirstFinger) {
    Page screen("<TouchHandler/><Widget id='Item' anchor='BL' size='200,200'><Button/></Widget>");
    auto& handler = screen.Find<TouchHandler>("Canvas");
    std::string events;
    Vec2 dragged;
    handler.onTouch.Add(handler, [&](Vec2) { events += "down "; });
    handler.onUnTouch.Add(handler, [&](Vec2) { events += "up "; });
    handler.onTapSceen.Add(handler, [&] { events += "tap "; });
    handler.onDraging.Add(handler, [&](Vec2 step) { dragged += step; });
    const auto touch = [&](std::initializer_list<Vec2> positions, int finger = 0) {
        Input::TouchDown(*positions.begin(), finger);
        for (const Vec2 position : positions) {
            Input::TouchMove(position, finger);
            screen.Frames(2);
        }
    };
    touch({{500, 500}, {500.05f, 500}});
    Input::TouchUp();
    screen.Frames(2);
    EXPECT_EQ(std::exchange(events, {}), "down tap up ");
    EXPECT_EQ(dragged, Vec2());

    touch({{100, 100}, {500, 500}}); // on the button, which takes the touch
    EXPECT_EQ(dragged, Vec2());
    Input::TouchUp();
    screen.Frames(2);
    events.clear();

    touch({{500, 500}, {692, 500}});
    EXPECT_NEAR(std::exchange(dragged, {}).x, -0.1f, 1e-4f);
    touch({{1500, 100}, {1700, 100}}, 1); // a second finger is ignored
    EXPECT_EQ(dragged, Vec2());
    Input::TouchUp();
    screen.Frames(2);
    EXPECT_EQ(std::exchange(events, {}), "down up ");
    Input::TouchMove({1700, 208}, 1); // now the only finger: drags from its own position, not from the first finger's
    screen.Frames(2);
    EXPECT_NEAR(dragged.x, 0, 1e-4f);
    EXPECT_NEAR(dragged.y, -0.1f, 1e-4f);
}

TEST(Touches, AreDetectedOverAnArea) {
    Page screen("<Widget id='Area' size='400,400'><TouchOverHandler/></Widget>");
    const auto& area = screen.Find<TouchOverHandler>("Area");
    const Vec2 inside{960, 540}, outside{100, 100};
    const auto isTouchOver = [&] {
        screen.Frames();
        return area.IsTouchOver();
    };
    EXPECT_FALSE(isTouchOver());
    Input::TouchDown(inside, 1000);
    EXPECT_TRUE(isTouchOver());
    Input::TouchMove(outside, 1000);
    EXPECT_FALSE(isTouchOver());
    Input::TouchMove(inside, 1000);
    EXPECT_TRUE(isTouchOver());
    Input::TouchUp(1000);
    EXPECT_FALSE(isTouchOver());

    SDL_Event event{}; // the mouse counts without being pressed
    event.type = SDL_MOUSEMOTION;
    event.motion.x = 960;
    event.motion.y = 540;
    Input::Feed(event);
    EXPECT_TRUE(isTouchOver());
    Input::TouchDown(outside, 1000);
    EXPECT_FALSE(isTouchOver()); // the mouse is ignored while fingers are used
    Input::TouchUp(1000);
    screen.Frames();
    screen.Show("<Shade id='Shade'/>", 1);
    EXPECT_FALSE(isTouchOver());
}
