#include "engine/core/workers.h"
#include "engine/ui/model_pictures.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "tests/engine/ui/page.h"

#include "tests/play/offscreen.h"

#include <SDL.h>

TEST(Canvases, AreDrawnAsTheyAreLaidOut) {
    const Offscreen window(1920, 1080);
    Page screen(R"(
        <Box id="Ground" anchor="Fill" radius="0" fill="#000000"/>
        <Box id="Act" anchor="BL" offset="100,100" size="200,100" radius="30" lip="12" style="act"/>
        <Box id="Ring" anchor="BL" offset="400,100" size="100,100" radius="50" edge="10" fill="#0000FF" edgeColor="#00FF00"/>
        <Box id="Fading" anchor="BL" offset="600,100" size="100,101" radius="0" fill="#FF0000" fillBelow="#0000FF"/>
        <Widget id="Window" anchor="BL" offset="800,100" size="100,100"><Mask/><Box id="Large" size="300,300" turn="0,0,45" fill="#FFFFFF"/></Widget>
        <Image id="Pie" anchor="BL" offset="1000,100" size="100,100" picture="disc" isRadial="true" fill="0.25" color="#FFFFFF"/>
        <Image id="Half" anchor="BL" offset="1200,100" size="100,100" picture="box" isUpward="true" fill="0.5" color="#FFFFFF"/>
        <Shade id="Shade" anchor="BL" offset="1400,100" size="300,300" color="#FFFFFF80"><Widget id="Hole" size="100,100"/></Shade>
        <Text id="Letter" anchor="BL" offset="100,400" size="300,300" face="Icon" fontSize="300" color="#FFFFFF" text=""/>
        <Widget id="Faint" anchor="BL" offset="600,400" size="100,100" opacity="0.5"><Box id="White" anchor="Fill" radius="0" fill="#FFFFFF" opacity="0.5"/></Widget>)");
    screen.Find<Text>("Letter").SetText("<icon=stop>"); // a square glyph, nearly as large as the font size
    screen.Frames();
    const Pixels picture;
    struct Case {
        const char* what;
        int x, y;
        uint32_t color;
    };
    const Case cases[] = {
        {"the fill", 200, 150, 0xFF6A13},
        {"a round corner", 103, 197, 0x000000},
        {"the lip", 200, 92, 0xA83A00},
        {"below the lip", 200, 86, 0x000000},
        {"an edge", 405, 150, 0x00FF00},
        {"inside the edge", 450, 150, 0x0000FF},
        {"a gradient's center", 650, 150, 0x800080},
        {"in a window", 850, 150, 0xFFFFFF},
        {"cut off", 850, 204, 0x000000},
        {"the first quarter", 1070, 170, 0xFFFFFF},
        {"the last quarter", 1030, 170, 0x000000},
        {"filled from below", 1250, 148, 0xFFFFFF},
        {"not yet filled", 1250, 152, 0x000000},
        {"a backdrop", 1450, 250, 0x808080},
        {"its hole", 1550, 250, 0x000000},
        {"a glyph", 250, 550, 0xFFFFFF},
        {"nested opacity", 650, 450, 0x404040},
    };
    for (const Case& each : cases) {
        const uint32_t color = picture.At(each.x, each.y);
        for (const int shift : {0, 8, 16}) EXPECT_NEAR(int(color >> shift & 255), int(each.color >> shift & 255), 2) << each.what;
    }
}

TEST(Bars, ShowTheirCurrentValueAtOnceWhenShownAgain) {
    const Offscreen window(1920, 1080);
    Page screen("<Widget id='Window' anchor='BL' size='400,100'><Bar id='Bar' anchor='Fill' size='0,0' color='#FFFFFF' track='#000000'/></Widget>");
    screen["Window"].opacity = 0;
    screen.Frames(2);
    screen["Window"].opacity = 1;
    screen.Find<Bar>("Bar").SetValue(0);
    screen.Frames(2);
    EXPECT_EQ(Pixels().At(200, 50), 0u);
}

TEST(Canvases, ScaleByWidthInANarrowWindow) {
    const Offscreen window(1024, 768);
    Page screen("<Widget id='Corner' anchor='TR' size='100,100'/>");
    EXPECT_EQ(screen.Place("Corner"), Rect(1820, 1340, 100, 100)); // the canvas is 1920 wide, 1440 high
    EXPECT_EQ(Canvas::WidgetAt(Canvas::FromPixels({1020, 764})), nullptr);
    screen["Corner"].isTouchable = true;
    EXPECT_EQ(Canvas::WidgetAt(Canvas::FromPixels({1020, 764})), &screen["Corner"]);

    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 1600, 900);
    screen.Frames(); // the next frame already has the new size
    EXPECT_EQ(screen.Place("Corner"), Rect(1820, 980, 100, 100));
}

TEST(Canvases, EnlargeGrowingWidgetsInPortraitWindows) {
    const auto shown = [](int width, int height) {
        const Offscreen window(width, height);
        Page screen(R"(
            <Widget id="Question" size="900,300" grows="9"/>
            <Widget id="Wide" size="1500,300" grows="9"/>
            <Widget id="Panel" anchor="TR" offset="40,148" size="700,800" grows="1.5"><Widget id="Close" anchor="TR" size="100,100"/></Widget>
            <Widget id="Strip" anchor="FillBottom" offset="40,50" size="0,200" grows="1.5"><Widget id="Tab" anchor="BR" size="100,100"/></Widget>)");
        std::vector<Rect> rects;
        for (const char* name : {"Question", "Wide", "Panel", "Close", "Strip", "Tab"}) {
            const Widget& widget = screen[name];
            const Vec2 low = widget.CanvasTransform() * Vec2{}, high = widget.CanvasTransform() * Vec2{widget.Width(), widget.Height()};
            rects.push_back({std::round(low.x), std::round(low.y), std::round(high.x - low.x), std::round(high.y - low.y)});
        }
        return rects;
    };
    EXPECT_EQ(
        shown(960, 540),
        (std::vector<Rect>{
            {510, 390, 900, 300}, {210, 390, 1500, 300}, {1180, 132, 700, 800}, {1780, 832, 100, 100}, {40, 50, 1840, 200}, {1780, 50, 100, 100}}));
    // The canvas is 1920 wide and 3840 high. Widgets are twice as large, unless the width of the canvas or their own `grows` limits that.
    // A stretched widget keeps its margins, and only what is on it is larger.
    EXPECT_EQ(shown(540, 1080), (std::vector<Rect>{{60, 1620, 1800, 600},
                                                   {60, 1740, 1800, 360},
                                                   {830, 2492, 1050, 1200},
                                                   {1730, 3542, 150, 150},
                                                   {40, 50, 1840, 300},
                                                   {1730, 50, 150, 150}}));
}

TEST(Canvases, DrawEnlargedTextAsSharplyAsLargeText) {
    const Offscreen window(540, 1080); // 32 canvas units are 9 pixels
    Page screen(R"(
        <Box id="Ground" anchor="Fill" radius="0" fill="#000000"/>
        <Text id="Enlarged" anchor="BL" offset="320,320" size="320,320" grows="2" fontSize="64" text="Bite"/>
        <Text id="Large" anchor="BL" offset="320,1280" size="640,640" fontSize="128" text="Bite"/>
        <Widget id="Page" anchor="BL" offset="480,2400" size="320,320"><Text id="OnPage" anchor="Fill" fontSize="64" text="Bite"/></Widget>)");
    screen["Page"].Enlarge(2);
    screen.Frames();
    const Pixels picture;
    for (const int bottom : {90, 630}) { // `Enlarged` and `Page`
        int lit = 0, different = 0;
        for (int x = 0; x < 180; ++x) {
            for (int y = 0; y < 180; ++y) {
                const int enlarged = int(picture.At(90 + x, bottom + y) & 255), large = int(picture.At(90 + x, 360 + y) & 255);
                lit += large > 128;
                different += std::abs(enlarged - large) > 8;
            }
        }
        EXPECT_GT(lit, 100);
        EXPECT_EQ(different, 0) << bottom;
    }
}

TEST(Canvases, KeepTheirSidesClearOfANotch) {
    const Offscreen window(2340, 1080);
    const struct Notch {
        Notch() { Canvas::SetNotch(120, 60); }
        ~Notch() { Canvas::SetNotch(0, 0); }
    } notch;
    Page screen(R"(
        <Widget id="Page" anchor="Fill">
            <Widget id="Left" anchor="TL" offset="40,28"/>
            <Widget id="Right" anchor="BR" offset="40,28"/>
            <Widget id="Middle" anchor="TC"/>
            <Widget id="Margin" anchor="FillTop" offset="40,28"><Widget id="Inside" anchor="TL"/></Widget>
            <Widget id="Tabs" anchor="FillBottom"><Row align="2" gap="0"/><Widget id="First"/><Widget id="Last"/></Widget>
        </Widget>
        <Widget id="Shelf" anchor="FillMiddle"><ScrollView isHorizontal="true"/><Widget id="Goods" anchor="L" size="3000,100"/></Widget>)");
    struct Case {
        const char* name;
        float left, right;
    };
    for (const Case& each :
         {Case{"Page", 0, 2340}, Case{"Left", 160, 260}, Case{"Right", 2140, 2240}, Case{"Middle", 1120, 1220}, Case{"Margin", 160, 2240},
          Case{"Inside", 160, 260}, Case{"First", 120, 1200}, Case{"Last", 1200, 2280}, Case{"Goods", 120, 3120}}) {
        const Rect place = screen.Place(each.name);
        EXPECT_EQ(place.x, each.left) << each.name;
        EXPECT_EQ(place.x + place.width, each.right) << each.name;
    }
    screen.Find<ScrollView>("Shelf").SetNormalizedPosition(1);
    screen.Frames();
    EXPECT_EQ(screen.Place("Goods").x + 3000, 2280); // the notch doesn't cover the end of the list either

    screen["Inside"].MoveTo({1000, 500});
    screen.Frames();
    EXPECT_EQ(screen["Inside"].Center(), Vec2(1000, 500));

    Canvas::SetNotch(500, 0); // so wide that everything else has to shrink
    screen.Frames();
    EXPECT_EQ(screen.Place("Right").x - screen.Place("Left").x, 1920 - 2 * 40 - 100);
}

TEST(Canvases, ShowModelsAlikeInAnyWindow) {
    const auto draw = [](const std::string& model, int width, int height) {
        const Offscreen window(width, height);
        Page screen("<Image id='Model' size='200,200' picture='front:" + model + "'/>");
        screen.Frames(2);
        Workers::Finish();
        screen.Frames(2);
        int side = 0;
        return Renderer::ReadPixels(*ModelPictures::Get(model, ModelPictures::View::Front), side, side);
    };
    const auto wide = draw("beetle", 960, 540);
    EXPECT_FALSE(wide.empty());
    EXPECT_EQ(draw("beetle", 540, 960), wide);
    EXPECT_FALSE(draw("bolt", 160, 90).empty()) << "a model whose shapes are all in its parts";
}
