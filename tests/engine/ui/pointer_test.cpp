#include "engine/ui/scroll.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "tests/engine/ui/page.h"
#include "tests/play/offscreen.h"

#include "engine/core/text.h"
#include "engine/physics/collider.h"
#include "engine/scene/frame.h"

#include <SDL.h>

#include <set>

namespace {
/// Records the events of buttons. Buttons can also call its methods from XML.
class Diary : public Component {
public:
    std::string text;

    void Note(std::string word) { text += word + " "; }
    void Turn(bool pressed) { text += pressed ? "turn " : "straight "; }
    void Follow(Button& button) {
        button.onDown.Add(*this, [this] { text += "down "; });
        button.onUp.Add(*this, [this] { text += "up "; });
        button.onClick.Add(*this, [this] { text += "click "; });
    }
    std::string Take() { return std::exchange(text, {}); }

    METHODS_OF(Component, Note, Turn)
    FIELDS_OF(Component)
};
COMPONENT(Diary)

constexpr const char* TwoButtons = R"xml(
    <Diary/>
    <Box id="Go" anchor="BL" offset="100,100" size="200,100" style="act"><Button keys="Space; Return" call="Note(called)"/><Text id="Words" anchor="Fill" text="Go"/></Box>
    <Box id="Other" anchor="BL" offset="400,100" size="200,100"><Button/></Box>)xml";

struct Buttons : Page {
    explicit Buttons(const std::string& more = "") : Page(TwoButtons + more) { diary.Follow(go); }
    Diary& diary = Find<Diary>("Canvas");
    Button& go = Find<Button>("Go");
};
}

TEST(Pointers, AClickNeedsDownAndUpOnTheSameButton) {
    struct Case {
        const char* what;
        std::function<void(Buttons&)> between;
        std::string expected;
    };
    const Case cases[] = {
        {"nothing", [](Buttons&) {}, "down up click called "},
        {"slid off", [](Buttons& screen) { Input::TouchMove(screen["Other"].Center()); }, "down up "},
        {"slid off and back",
         [](Buttons& screen) {
             Input::TouchMove({5, 5});
             screen.Frames();
             Input::TouchMove(screen["Go"].Center());
         },
         "down up click called "},
        {"hidden", [](Buttons& screen) { screen.go.Object().SetActive(false); }, "down up "},
        {"disabled", [](Buttons& screen) { screen.go.SetInteractable(false); }, "down up "},
        {"covered", [](Buttons& screen) { screen.Show("<Shade id='Shade'/>", 1); }, "down up "},
        {"destroyed", [](Buttons& screen) { screen.go.Object().Destroy(); }, "down "},
        {"moved away",
         [](Buttons& screen) {
             screen["Go"].offset = {900, 900};
         },
         "down up "},
    };
    for (const Case& each : cases) {
        Buttons screen;
        screen.Down("Go");
        screen.Frames(2);
        each.between(screen);
        screen.Frames(2);
        screen.Up();
        screen.Frames(2);
        EXPECT_EQ(screen.diary.Take(), each.expected) << each.what;
    }
}

TEST(Pointers, KeysAndScriptsPressOnlyReachableButtons) {
    struct Case {
        const char* what;
        std::function<void(Buttons&)> before;
        bool reachable;
    };
    const Case cases[] = {
        {"free", [](Buttons&) {}, true},
        {"hidden", [](Buttons& screen) { screen.go.Object().SetActive(false); }, false},
        {"faded out", [](Buttons& screen) { screen["Go"].opacity = 0; }, false},
        {"disabled", [](Buttons& screen) { screen.go.SetInteractable(false); }, false},
        {"in a window that is closing",
         [](Buttons& screen) {
             screen.Show("<Widget id='Window' anchor='Fill'><Animator look='window'/></Widget>");
             screen.Find<Animator>("Window").SetBool("is_ON", true);
             screen.go.GetTransform().SetParent(&screen["Window"].GetTransform(), false);
             screen.Run(0.5f);
             screen.Find<Animator>("Window").SetBool("is_ON", false);
         },
         false},
        {"in an untouchable group", [](Buttons& screen) { screen.go.Object().Add<OpacityGroup>().isTouchable = false; }, false},
        {"covered", [](Buttons& screen) { screen.Show("<Shade id='Shade'/>", 1); }, false},
        {"covered by a widget that takes no touches", [](Buttons& screen) { screen.Show("<Box id='Glass' anchor='Fill'/>", 1); }, true},
        {"under a backdrop with a hole",
         [](Buttons& screen) { screen.Show("<Shade id='Shade'><Widget id='Hole' anchor='BL' offset='90,90' size='220,120'/></Shade>", 1); }, true},
        {"lifted above the backdrop",
         [](Buttons& screen) {
             screen.Show("<Shade id='Shade'/>", 1);
             screen["Go"].lift = 999;
         },
         true},
        {"on a canvas of its own",
         [](Buttons& screen) {
             screen.Show("<Shade id='Shade'/>", 1);
             screen.go.Object().Add<Canvas>().order = 2;
         },
         true},
        {"clipped by a mask",
         [](Buttons& screen) {
             screen.Show("<Widget id='Window' anchor='BL' size='50,50'><Mask/></Widget>");
             screen.go.GetTransform().SetParent(&screen["Window"].GetTransform(), false);
         },
         false},
    };
    for (const Case& each : cases) {
        Buttons screen;
        each.before(screen);
        screen.Frames();
        screen.Key("Return", 0.1f);
        EXPECT_EQ(screen.diary.Take(), each.reachable ? "down up click called " : "") << each.what;
        EXPECT_EQ(Pointers::Press("Go"), each.reachable) << each.what;
        screen.Frames(2);
        EXPECT_EQ(screen.diary.Take(), each.reachable ? "down up click called " : "") << each.what;
    }
}

TEST(Pointers, AKeyReleasedUnderANewWindowDoesntClick) {
    Buttons screen;
    Input::PressKey("Space");
    screen.Frames(2);
    screen.Show("<Shade id='Shade'/>", 1);
    screen.Frames();
    Input::ReleaseKey("Space");
    screen.Frames(2);
    EXPECT_EQ(screen.diary.Take(), "down up ");
}

TEST(Pointers, OnlyTheFocusedTextFieldGetsTheKeyboard) {
    Buttons screen("<Box id='Name' anchor='TL' size='400,80'><TextInput/></Box><Box id='City' anchor='TR' size='400,80'><TextInput/></Box>");
    screen.Press("Name");
    screen.Press("City");
    screen.Key("Space");
    Input::Type("<size=300>Ulm");
    screen.Frames(2);
    EXPECT_EQ(screen.Find<TextInput>("Name").Value() + "/" + screen.Find<TextInput>("City").Value(), "/<size=300>Ulm");
    EXPECT_EQ(screen.diary.Take(), "");
    screen.Press("Other"); // takes the keyboard from the text field
    screen.Key("Space");
    EXPECT_EQ(screen.diary.Take(), "down up click called ");

    screen.Press("Name");
    screen.Find<Widget>("Name").isInteractable = false; // as if Escape had closed the field's window
    screen.Frames(2);
    screen.Key("Space");
    EXPECT_EQ(screen.diary.Take(), "down up click called ");
}

TEST(Pointers, TheInputMethodIsActiveOnlyInATextField) {
    const Offscreen display(640, 360);
    Input::SetTyping(false);
    Buttons screen("<Box id='Name' anchor='TL' size='400,80'><TextInput/></Box>");
    screen.Press("Name");
    EXPECT_TRUE(SDL_IsTextInputActive());
    screen.Press("Other");
    EXPECT_FALSE(SDL_IsTextInputActive());
}

TEST(Pointers, SmallButtonsHaveALargerTouchArea) {
    Page screen(R"(
        <Box id="Window" anchor="BL" size="600,400" isTouchable="true">
            <Box id="First" anchor="BL" offset="100,100" size="40,40"><Button/></Box>
            <Box id="Second" anchor="BL" offset="150,100" size="40,40"><Button/></Box>
        </Box>)");
    EXPECT_EQ(Canvas::WidgetAt({80, 160}), &screen["First"]);
    EXPECT_EQ(Canvas::WidgetAt({155, 120}), &screen["Second"]); // the button directly under the finger wins
    EXPECT_EQ(Canvas::WidgetAt({135, 120}), &screen["First"]);
    EXPECT_EQ(Canvas::WidgetAt({60, 120}), &screen["Window"]);
}

TEST(Pointers, TwoTapsInOneFrameAreTwoClicks) {
    Buttons screen;
    const Vec2 point = screen["Go"].Center();
    for (int i = 0; i < 2; ++i) {
        Input::TouchDown(point);
        Input::TouchUp();
    }
    screen.Frames(4);
    EXPECT_EQ(screen.diary.Take(), "down up click called down up click called ");

    for (const int finger : {1, 2}) Input::TouchDown(point, finger); // the button stays pressed until the last finger is lifted
    screen.Frames();
    Input::TouchUp(1);
    screen.Frames(2);
    EXPECT_TRUE(screen.go.IsPressed());
    Input::TouchUp(2);
    screen.Frames(2);
    EXPECT_FALSE(screen.go.IsPressed());
}

TEST(Pointers, AQuickSecondTapHitsTheWindowThatTheFirstOpened) {
    for (const float frame : {0.25f, 0.05f, 1 / 60.0f}) {
        Buttons screen;
        screen.Show("<Shade id='Window' active='false'><Animator look='panel'/></Shade>", 1);
        SceneObject& window = *Scenes::FindObject("Window", Scenes::Which::All);
        screen.go.onClick.Add(screen.diary, [&] {
            window.SetActive(true);
            window.Get<Animator>()->SetBool("is_ON", true);
        });
        screen.Find<Button>("Other").onDown.Add(screen.diary, [&] { screen.diary.Note("other"); });
        Input::SetMultiTouch(false);
        for (const char* button : {"Go", "Other"}) EXPECT_TRUE(Pointers::Press(button)); // by two fingers
        for (int i = 0; i < 5; ++i) Frame::Advance(frame);
        EXPECT_EQ(screen.diary.Take(), "down up click called ") << frame;
    }
}

TEST(Pointers, ADoubleClickDoesntPressAButtonThatJustAppeared) {
    Buttons screen;
    screen.Show("<Box id='Pay' anchor='BL' offset='100,100' size='200,100' active='false'><Button/></Box>", 1);
    SceneObject& pay = *Scenes::FindObject("Pay", Scenes::Which::All);
    screen.go.onClick.Add(screen.diary, [&] { pay.SetActive(true); });
    pay.Get<Button>()->onClick.Add(screen.diary, [&] { screen.diary.Note("paid"); });
    const auto click = [&, position = screen["Go"].Center()](float pause) {
        Input::TouchDown(position);
        Input::TouchUp();
        screen.Frames(3);
        for (float left = pause; left > 0; left -= 0.05f) Frame::Advance(0.05f);
        return screen.diary.Take();
    };
    EXPECT_EQ(click(0.15f), "down up click called ");
    EXPECT_EQ(click(0.4f), "");
    EXPECT_EQ(click(0.15f), "paid ") << "the button has been visible long enough";
    EXPECT_EQ(click(0), "paid ") << "the same button can be pressed again at once";
    screen.Run(1);
    pay.SetActive(false);
    screen.go.Object().SetActive(false);
    click(0.15f); // hits the scene behind the UI
    pay.SetActive(true);
    EXPECT_EQ(click(0.15f), "");
}

TEST(Pointers, RemovingAllListenersKeepsTheAuthoredCall) {
    Buttons screen;
    screen.go.onClick.Clear();
    screen.Press("Go");
    EXPECT_EQ(screen.diary.Take(), "down up called ");
}

TEST(Pointers, AHoldButtonReportsPressAndRelease) {
    Page screen("<Diary/><Box id='Left' size='200,200'><HoldButton keys='A; Left' call='Turn'/></Box>");
    auto& diary = screen.Find<Diary>("Canvas");
    Input::PressKey("A");
    screen.Frames();
    screen.Down("Left"); // a finger presses the same button
    screen.Frames();
    Input::ReleaseKey("A");
    screen.Frames(2);
    EXPECT_EQ(diary.Take(), "turn ");
    screen.Find("Left").SetActive(false); // the receiver of a press always gets the release
    screen.Up();
    screen.Frames(2);
    EXPECT_EQ(diary.Take(), "straight ");
}

TEST(Pointers, AHeldKeyOrFingerPressesATouchButtonThatAppears) {
    for (const bool takesHeld : {true, false}) {
        Page screen(Format("<Diary/><Box id='Left' size='200,200'><HoldButton keys='A' call='Turn' takesHeld='{}'/></Box>", takesHeld));
        auto& diary = screen.Find<Diary>("Canvas");
        SceneObject& pad = screen.Find("Left");
        const Vec2 position = screen["Left"].Center();
        const std::pair<std::function<void()>, std::function<void()>> ways[] = {
            {[] { Input::PressKey("A"); }, [] { Input::ReleaseKey("A"); }},
            {[&] { Input::TouchDown(position, Input::FirstFinger); }, [] { Input::TouchUp(Input::FirstFinger); }}};
        for (const auto& [press, letGo] : ways) {
            pad.SetActive(false);
            press();
            screen.Frames(2);
            pad.SetActive(true);
            screen.Frames(3);
            EXPECT_EQ(diary.Take(), takesHeld ? "turn " : "");
            letGo();
            screen.Frames(2);
            EXPECT_EQ(diary.Take(), takesHeld ? "straight " : "");
        }
    }
}

TEST(Pointers, AJoystickTakesOverAFingerThatIsAlreadyDown) {
    Page screen("<Box id='Stick' size='300,300'><Joystick/></Box><Box id='Back' anchor='BL' size='100,100'><HoldButton takesHeld='true'/></Box>");
    const auto& stick = screen.Find<Joystick>("Stick");
    SceneObject& pad = screen.Find("Stick");
    const Vec2 position = screen["Stick"].Center() + Vec2{100, 0};
    pad.SetActive(false);
    Input::TouchDown(position, Input::FirstFinger);
    screen.Frames(2);
    pad.SetActive(true);
    screen.Frames(3);
    EXPECT_GT(stick.Value().x, 0.5f);
    Input::TouchMove(screen["Back"].Center(), Input::FirstFinger);
    screen.Frames(2);
    EXPECT_LT(stick.Value().x, -0.5f);
    EXPECT_FALSE(screen.Find<HoldButton>("Back").IsPressed());
    Input::TouchUp(Input::FirstFinger);
    screen.Frames(2);
    EXPECT_EQ(stick.Value(), Vec2());
}

TEST(Pointers, AFingerCanSlideFromOneTouchButtonToTheNext) {
    const std::string pad = "<Box id='{}' anchor='L' offset='{},0' size='200,200'><HoldButton takesHeld='true'/></Box>";
    Page screen(Format(pad, "Left", 0) + Format(pad, "Right", 300));
    const auto pressed = [&] {
        return std::string(screen.Find<HoldButton>("Left").IsPressed() ? "left" : "") + (screen.Find<HoldButton>("Right").IsPressed() ? "right" : "");
    };
    const auto slide = [&](Vec2 position) {
        Input::TouchMove(position);
        screen.Frames(2);
        return pressed();
    };
    const Vec2 left = screen["Left"].Center(), right = screen["Right"].Center();
    screen.Down("Left");
    screen.Frames(2);
    EXPECT_EQ(slide((left + right) / 2), "left") << "between the buttons the first stays pressed";
    EXPECT_EQ(slide(right), "right");
    EXPECT_EQ(slide(left), "left");
    screen.Up();
    screen.Frames(2);
    EXPECT_EQ(pressed(), "");
}

namespace {
class Crate : public Component, public IScenePointer {
public:
    std::string text;
    void OnScenePointerDown(Vec3 point) override { text += point.y > 0.9f ? "down " : "low "; }
    void OnScenePointerUp(bool inside) override { text += inside ? "up " : "away "; }
    FIELDS_OF(Component)
};
COMPONENT(Crate)
}

TEST(Pointers, ReachTheSceneWhereNoWidgetCoversIt) {
    Page screen("<Box id='Plate' anchor='Fill' offset='800,400' active='false' isTouchable='true'/>");
    SceneObject& object = SceneObject::Create("Crate");
    auto& crate = object.Add<Crate>();
    object.Add<BoxCollider>();
    object.GetTransform().SetLocalScale({8, 2, 8});
    screen.Frames(2);

    const Vec2 center{960, 540};
    Input::TouchDown(center);
    screen.Frames();
    EXPECT_TRUE(Pointers::BeganInScene(0));
    screen.Find("Canvas").GetTransform().Child(0).Object().SetActive(true); // appears under the finger
    screen.Frames(2);
    EXPECT_TRUE(Pointers::BeganInScene(0));
    screen.Up();
    screen.Frames();
    EXPECT_EQ(std::exchange(crate.text, {}), "down away ");

    EXPECT_TRUE(Canvas::IsOverCanvas(center));
    Input::TouchDown(center);
    screen.Frames(2);
    EXPECT_FALSE(Pointers::BeganInScene(0));
    screen.Find("Canvas").GetTransform().Child(0).Object().SetActive(false); // closes under the finger
    screen.Frames(2);
    EXPECT_TRUE(Pointers::BeganInScene(0)) << "as after a pause, when the player steers before its window is gone";
    screen.Up();
    screen.Frames();
    EXPECT_EQ(crate.text, "");
}

TEST(Lists, ScrollInsteadOfClickingWhenDragged) {
    Page screen(R"(
        <Diary/>
        <Widget id="List" size="400,300"><Mask/><ScrollView/>
            <Widget id="Rows" anchor="FillTop"><Column gap="0" fitsHeight="true"/>
                <Box id="Row0" size="0,200"><Button/></Box>
                <Box id="Row1" size="0,200"><Widget id="Volume" size="300,60"><Slider/></Widget></Box>
                <Box id="Row2" size="0,200"/>
            </Widget>
            <Box id="Bar" anchor="FillRight" size="20,0"><ScrollBar view="List"/><Box id="Handle"/></Box>
        </Widget>)");
    auto& diary = screen.Find<Diary>("Canvas");
    auto& list = screen.Find<ScrollView>("List");
    diary.Follow(screen.Find<Button>("Row0"));
    list.onBeginDrag.Add(diary, [&] { diary.Note("drag"); });
    EXPECT_EQ(list.Range(), 300);
    EXPECT_EQ(list.NormalizedPosition(), 1);

    const Vec2 first = screen["Row0"].Center();
    screen.Drag(first, {0, 8}); // small movements still count as a tap
    EXPECT_EQ(diary.Take(), "down up click ");
    screen.Drag(first, {0, 150});
    EXPECT_EQ(diary.Take(), "down up drag ");
    EXPECT_GT(list.Offset(), 100);
    screen.Run(2);
    EXPECT_LE(list.Offset(), 300); // the list comes to rest within its ends

    list.SetOffset(150); // a slider in the list moves sideways, the list up and down
    screen.Frames(2);
    auto& slider = screen.Find<Slider>("Volume");
    screen.Drag(screen["Volume"].Center(), {75, 10});
    EXPECT_NEAR(slider.Value(), 0.75f, 0.01f);
    EXPECT_EQ(list.Offset(), 150);

    const Vec2 held = screen["Volume"].Center();
    Input::TouchDown(held * Canvas::Scale());
    screen.Frames(2);
    screen.Find<Widget>("List").isInteractable = false; // as when a key closes the window
    Input::TouchMove((held + Vec2{75, 0}) * Canvas::Scale());
    screen.Frames(2);
    EXPECT_NEAR(slider.Value(), 0.5f, 0.01f);
    Input::TouchUp();
    screen.Frames(2);
    screen.Find<Widget>("List").isInteractable = true;

    list.SetNormalizedPosition(1.2f); // not clamped: scripts may scroll beyond the end
    EXPECT_NEAR(list.Offset(), -60, 0.01f);
    screen.Run(1);
    EXPECT_EQ(list.Offset(), 0);
    EXPECT_EQ(screen.Place("Handle").height, 150);
    screen.Find<ScrollBar>("Bar").SetValue(1);
    screen.Frames(2);
    EXPECT_EQ(screen.Place("Row2").y, screen.Place("List").y);
    EXPECT_EQ(screen.Place("Handle").y, screen.Place("List").y);

    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = 960;
    event.motion.y = 540;
    Input::Feed(event);
    event = {};
    event.type = SDL_MOUSEWHEEL;
    event.wheel.preciseY = 1;
    Input::Feed(event);
    screen.Frames();
    EXPECT_EQ(list.Offset(), 180);
}

TEST(Buttons, LightUpUnderTheMouseIfTheyCanBePressed) {
    Page screen("<Box id='Window' size='600,300'/><Box id='Ok' size='200,100'><Button/></Box>"
                "<Box id='Shade' anchor='TL' radius='0' size='200,100'><Button/></Box>");
    const auto& ok = screen.Find<Box>("Ok");
    const auto isLit = [&] {
        screen.Frames();
        return ok.isUnderMouse;
    };
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    EXPECT_FALSE(isLit());
    event.motion.x = 960;
    event.motion.y = 540;
    Input::Feed(event);
    EXPECT_TRUE(isLit());
    screen.Find<Button>("Ok").SetInteractable(false);
    EXPECT_FALSE(isLit());
    screen.Find<Button>("Ok").SetInteractable(true);
    EXPECT_TRUE(isLit());
    Input::TouchDown(screen["Ok"].Center(), Input::FirstFinger);
    EXPECT_FALSE(isLit());
    Input::TouchUp(Input::FirstFinger);
    screen.Frames(3);
    EXPECT_FALSE(isLit()) << "the mouse isn't in use while fingers are";

    Input::PressKey("A");
    Input::ReleaseKey("A");
    screen.Frames(2);
    EXPECT_TRUE(isLit());
    event = {};
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_LEAVE;
    Input::Feed(event);
    EXPECT_FALSE(isLit());
}

namespace {
std::string ShortRows(int count) {
    std::string rows;
    for (int i = 0; i < count; ++i) rows += "<Box id='Row" + std::to_string(i) + "' size='0,100'><Button/></Box>";
    return "<Diary/><Widget id='List' size='400,300'><ScrollView/><Widget id='Rows' anchor='FillTop'><Column gap='0' fitsHeight='true'/>" + rows +
           "</Widget></Widget>";
}
}

TEST(Lists, FollowOnlyOneFinger) {
    Page screen(ShortRows(20));
    const auto& list = screen.Find<ScrollView>("List");
    const Vec2 start = screen["Row1"].Center();
    const auto move = [&](Vec2 to, int finger = 0) {
        Input::TouchMove(to, finger);
        screen.Frames();
    };
    Input::TouchDown(start);
    screen.Frames();
    for (const char* row : {"Row1", "Row0", "Row2"}) screen.Find(row).Destroy(); // the list rebuilds its rows under the finger
    move(start + Vec2{0, 20});                                                   // only here the touch turns into a drag
    move(start + Vec2{0, 120});
    EXPECT_EQ(list.Offset(), 100);

    Input::TouchDown(start + Vec2{0, -60}, 1); // another finger touches the list
    screen.Frames();
    move(start + Vec2{0, -100}, 1);
    move(start + Vec2{0, 130});
    EXPECT_EQ(list.Offset(), 110);
    Input::TouchUp(1);
    screen.Frames(2);
    move(start + Vec2{0, 320});
    EXPECT_EQ(list.Offset(), 300);
    screen.Run(1); // the finger rests before it's lifted
    Input::TouchUp();
    screen.Run(1);
    EXPECT_NEAR(list.Offset(), 300, 3);
}

TEST(Lists, ScrollEquallyFarOnSlowComputers) {
    const auto flick = [](int rate) {
        Page screen(ShortRows(200));
        const Vec2 start = screen["List"].Center();
        Input::TouchDown(start);
        for (int i = 1; i <= rate / 5; ++i) {
            Input::TouchMove(start + Vec2{0, 300 * float(i) / float(rate / 5)});
            Frame::AdvanceAndDraw(1 / float(rate));
        }
        Input::TouchUp();
        for (int i = 0; i < 3 * rate; ++i) Frame::AdvanceAndDraw(1 / float(rate));
        return screen.Find<ScrollView>("List").Offset();
    };
    const float usual = flick(60);
    EXPECT_GT(usual, 400);
    EXPECT_NEAR(flick(20), usual, usual / 10);
}

TEST(Lists, StopScrollingOnATouchWithoutClicking) {
    Page screen(ShortRows(40));
    auto& diary = screen.Find<Diary>("Canvas");
    const auto& list = screen.Find<ScrollView>("List");
    for (Button* row : Scenes::FindAll<Button>()) diary.Follow(*row);
    const Vec2 center = screen["List"].Center();
    screen.Drag(center, {0, 140});
    screen.Frames(5);
    diary.Take();
    Input::TouchDown(center);
    screen.Frames();
    const float stopped = list.Offset();
    screen.Run(0.5f);
    EXPECT_EQ(list.Offset(), stopped);
    Input::TouchUp();
    screen.Frames(2);
    EXPECT_EQ(diary.Take(), "");
    Input::TouchDown(center); // the list is at rest
    Input::TouchUp();
    screen.Frames(3);
    EXPECT_EQ(diary.Take(), "down up click ");
}

TEST(Lists, DontScrollIfEverythingFits) {
    Page screen(ShortRows(2));
    auto& diary = screen.Find<Diary>("Canvas");
    diary.Follow(screen.Find<Button>("Row0"));
    screen.Drag(screen["Row0"].Center(), {0, 40});
    EXPECT_EQ(diary.Take(), "down up click ");
    screen.Drag(screen["List"].Center() + Vec2{0, -100}, {0, 100}); // where no row is
    EXPECT_EQ(screen.Find<ScrollView>("List").Offset(), 0);
}

TEST(Controls, TogglesJoysticksAndTextFieldsReactToInput) {
    Page screen(R"(
        <Box id="Switch" use="ui/switch" anchor="TL"/>
        <Widget id="Stick" anchor="BL" size="320,320"><Joystick/><Box id="Knob" size="140,140"/></Widget>
        <Box id="Field" anchor="TR" size="400,80"><TextInput maxLetters="4"/><Text id="Shown" anchor="Fill"/></Box>)");
    auto& toggle = screen.Find<Toggle>("Switch");
    screen.Press("Switch");
    EXPECT_TRUE(toggle.IsOn());
    screen.Run(0.3f);
    EXPECT_EQ(screen.Place("Knob").x, 80);
    screen["Switch"].opacity = 0;
    screen.Frames(2);
    toggle.SetOn(false);
    screen["Switch"].opacity = 1;
    screen.Frames();
    EXPECT_EQ(screen.Place("Knob").x, 8) << "a toggle that appears doesn't slide into place";

    auto& stick = screen.Find<Joystick>("Stick");
    Input::TouchDown({160, 160}, 3);
    Input::TouchMove({160, 900}, 3);
    screen.Frames(2);
    EXPECT_EQ(stick.Value(), Vec2(0, 1));
    stick.Object().SetActive(false);
    EXPECT_EQ(stick.Value(), Vec2()); // otherwise a car would drive on by itself
    stick.Object().SetActive(true);
    EXPECT_EQ(stick.Value(), Vec2(0, 1)); // the finger is still down
    stick.Object().SetActive(false);

    auto& field = screen.Find<TextInput>("Field");
    Input::Type("unheard");
    screen.Frames();
    screen.Press("Field");
    Input::Type("Жук\b\bил12");
    screen.Frames();
    EXPECT_EQ(field.Value(), "Жил1");
    auto& shown = *screen["Shown"].Get<Text>();
    std::set<bool> blinks;
    for (int i = 0; i < 10; ++i, screen.Run(0.1f)) {
        blinks.insert(shown.hidesLast);
        EXPECT_EQ(shown.GetText(), "Жил1|") << "the text doesn't move while the caret blinks";
    }
    EXPECT_EQ(blinks.size(), 2u);
}
