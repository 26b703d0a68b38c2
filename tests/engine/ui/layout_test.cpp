#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "tests/engine/ui/page.h"

#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/ui/painter.h"
#include "tests/play/allocations.h"

#include <cmath>
#include <map>

TEST(Layout, AnchorsHoldCornersEdgesAndTheCenter) {
    struct Case {
        const char* anchor;
        Rect place;
    };
    const Case cases[] = {
        {"TL", {40, 952, 200, 100}},    {"TC", {900, 952, 200, 100}},      {"TR", {1680, 952, 200, 100}},
        {"L", {40, 518, 200, 100}},     {"C", {900, 518, 200, 100}},       {"BR", {1680, 28, 200, 100}},
        {"Fill", {40, 28, 1840, 1024}}, {"FillTop", {40, 952, 1840, 100}}, {"FillLeft", {40, 28, 200, 1024}},
    };
    std::string widgets;
    for (const Case& each : cases) widgets += Format("<Widget id='{}' anchor='{}' offset='40,28' size='200,100'/>", each.anchor, each.anchor);
    Page screen(widgets);
    for (const Case& each : cases) EXPECT_EQ(screen.Place(each.anchor), each.place) << each.anchor;
}

TEST(Layout, GroupsRearrangeOneFrameAfterAChange) {
    Page screen(R"(
        <Widget id="List" anchor="TL" size="500,10">
            <Column gap="10" margin="20,20" fitsHeight="true"/>
            <Widget id="A" size="0,50"/>
            <Widget id="B" size="0,70"/>
            <Widget id="Hidden" active="false" size="0,300"/>
            <Widget id="C" size="0,30"/>
        </Widget>
        <Widget id="Line" anchor="BL" size="600,80">
            <Row gap="20"/>
            <Widget id="Icon" size="60,60"/>
            <Widget id="Name" size="900,60" minSize="100,0" stretch="1"/>
            <Text id="Value" text="12" lines="1"/>
        </Widget>
        <Widget id="Tiles" anchor="BR" size="400,400">
            <Grid cell="100,100" gap="10"/>
            <Widget id="T0"/><Widget id="T1"/><Widget id="T2"/><Widget id="T3"/>
        </Widget>)");
    EXPECT_EQ(screen.Place("List"), Rect(0, 1080 - 210, 500, 210));
    EXPECT_EQ(screen.Place("C"), Rect(20, 890, 460, 30));
    EXPECT_EQ(screen.Place("Value").x + screen.Place("Value").width, 600); // the name was narrowed to make room
    EXPECT_EQ(screen.Place("T3"), Rect(1520, 190, 100, 100));

    screen.Find("B").Destroy();
    screen.Find("C").GetTransform().SetSiblingIndex(0);
    screen.Find("T0").SetActive(false);
    screen.Frames();
    EXPECT_EQ(screen.Place("List").height, 130);
    EXPECT_EQ(screen.Place("C"), Rect(20, 1030, 460, 30));
    EXPECT_EQ(screen.Place("T3"), Rect(1740, 300, 100, 100));

    screen.Find("Tiles").Get<Grid>()->SetEnabled(false); // without the grid, code can move the tiles
    screen["T3"].offset.x += 5;
    screen.Frames();
    EXPECT_EQ(screen.Place("T3"), Rect(1745, 300, 100, 100));
}

TEST(Layout, WidgetsRotateAndScaleAboutTheirCenterWithTheirChildren) {
    Page screen("<Widget id='Panel' size='400,200' at='100,0,0' turn='0,0,90' scale='2'><Widget id='Corner' anchor='BL' "
                "size='10,10'/></Widget>");
    const Vec2 corner = screen["Corner"].CanvasTransform() * Vec2{};
    EXPECT_NEAR(corner.x, 960 + 100 + 200, 0.01f);
    EXPECT_NEAR(corner.y, 540 - 400, 0.01f);
}

TEST(Texts, ShrinkThenWrapInsteadOfWideningTheirButton) {
    struct Case {
        const char* text;
        int lines;
        float smallest, largest; // fractions of the font size
    };
    const Case cases[] = {
        {"Start", 1, 1, 1},
        {"Продолжить", 1, 0.7f, 0.99f},
        {"Восстановить автомобиль", 2, 0.5f, 1},
        {"Donaudampfschifffahrt", 1, 0.4f, 0.7f}, // a single word can't wrap
    };
    for (const Case& each : cases) {
        Page screen(Format("<Text id='Label' size='240,112' face='Display' fontSize='44' text='{}'/>", each.text));
        float lowest = 1e9f, highest = 0, left = 1e9f, right = 0, tallest = 0;
        for (const PaintQuad& quad : Canvas::Paint().Quads()) {
            lowest = std::min(lowest, quad.corner[1]);
            highest = std::max(highest, quad.corner[1] + quad.up[1]);
            left = std::min(left, quad.corner[0]);
            right = std::max(right, quad.corner[0] + quad.right[0]);
            tallest = std::max(tallest, quad.up[1]);
        }
        EXPECT_LE(right - left, 244) << each.text;
        const float line = tallest / 44;
        EXPECT_EQ(highest - lowest > 1.6f * tallest ? 2 : 1, each.lines) << each.text;
        EXPECT_GT(line, 0.7f * each.smallest) << each.text;
        EXPECT_LT(line, 1.05f * each.largest) << each.text;
    }
}

TEST(Texts, LongNumbersDontWidenACounter) {
    Page screen(R"(
        <Box id="Six" use="ui/counter" anchor="TL"><Text id="Number" text="999999"/></Box>
        <Box id="Eight" use="ui/counter" anchor="BL"><Text id="Number" text="88888888"/></Box>)");
    EXPECT_NEAR(screen.Place("Eight").width, screen.Place("Six").width, 6);
}

TEST(Texts, CenteredLinesAreBalanced) {
    Page screen("<Text id='Say' size='600,200' fontSize='40' lines='3' text='aaaa aaaa aaaa aaaa aaaa aaaa aa'/>");
    std::map<float, int> glyphs; // number of glyphs by the height of their line
    for (const PaintQuad& quad : Canvas::Paint().Quads()) ++glyphs[std::round(quad.corner[1])];
    ASSERT_EQ(glyphs.size(), 2u);
    EXPECT_NEAR(glyphs.begin()->second, glyphs.rbegin()->second, 4);
}

TEST(Texts, LongWordsBreakAtSoftHyphens) {
    Page screen("<Text id='Word' size='260,120' fontSize='48' face='Display' lines='3' text='Maschinen\u00ADgewehr'/>");
    EXPECT_EQ(Canvas::Paint().Quads().size(), 16u) << "15 letters and a hyphen";
    screen.Find<Text>("Word").lines = 1;
    screen.Frames();
    EXPECT_EQ(Canvas::Paint().Quads().size(), 15u) << "no hyphen within a line";
}

TEST(Texts, BalancedLinesStayWithinTheirText) {
    Page screen("<Text id='Name' size='390,120' fontSize='48' face='Display' lines='3' text='Der Flammen\u00ADwerfer'/>");
    EXPECT_EQ(Canvas::Paint().Quads().size(), 17u) << "16 letters and a hyphen, without which the second word would be too wide";
}

TEST(Texts, SupportTagsAndLinks) {
    Page screen(
        R"(<Text id="Plain" lines="1" text="Eat 12 cars"/><Text id="Tagged" lines="1" text="Eat &lt;size=68&gt;&lt;color=#FFE400&gt;12&lt;/color&gt;&lt;/size&gt; cars"/>
        <Text id="Odd" lines="1" text="a &lt; b &lt;/b&gt;"/>
        <Text id="Terms" size="800,60" lines="1" text="Read &lt;link=terms&gt;our terms&lt;/link&gt; first"/>)");
    const auto width = [&](const char* name) { return screen[name].PreferredSize(0).x; };
    EXPECT_GT(width("Tagged"), width("Plain") + 20);
    EXPECT_GT(width("Odd"), 60); // anything that isn't a tag is plain text

    auto& terms = screen.Find<Text>("Terms");
    EXPECT_EQ(terms.LinkAt(terms.Center()), "terms");
    EXPECT_EQ(terms.LinkAt(terms.Center() + Vec2{200, 0}), "");
    EXPECT_EQ(terms.LinkAt(terms.Center() + Vec2{0, 60}), "");

    // The display face shows capitals, except in units: "6 S" would look like "65".
    terms.face = Face::Display;
    const auto textWidth = [&](const char* text) {
        terms.SetText(text);
        return terms.PreferredSize(0).x;
    };
    EXPECT_EQ(textWidth("start"), textWidth("START"));
    EXPECT_NE(textWidth("6 s"), textWidth("6 S"));
    EXPECT_EQ(textWidth("6 stars"), textWidth("6 STARS"));
    EXPECT_NE(textWidth("5h 12m"), textWidth("5H 12M"));
    EXPECT_EQ(textWidth("Schließen"), textWidth("SCHLIESSEN"));
    EXPECT_EQ(textWidth("Łódź, Čeněk, Ґалаґан, Ωμέγα"), textWidth("ŁÓDŹ, ČENĚK, ҐАЛАҐАН, ΩΜέΓΑ"));
    terms.partsThousands = true;
    EXPECT_GT(textWidth("1254"), textWidth("125") + textWidth("4") + 4);

    const float tagged = textWidth("<size=3>Ulm");
    terms.SetTypedText("<size=3>Ulm");
    EXPECT_GT(terms.PreferredSize(0).x, tagged * 5) << "typed tags are shown as plain text";
}

TEST(Texts, AreStillDrawnAfterTheGlyphAtlasWasFull) {
    Page screen("<Text id='Shout' size='1900,400' face='Display' lines='1' text='ABCDEFG'/>");
    auto& shout = screen.Find<Text>("Shout");
    for (shout.fontSize = 100; shout.fontSize < 300; shout.fontSize += 1) {
        screen.Frames();
        ASSERT_EQ(Canvas::Paint().Quads().size(), 7u) << shout.fontSize;
    }
}

/// Resizing the window requests glyphs of many sizes, one after the other.
TEST(Texts, ManyFontSizesKeepFewFilesOpen) {
    const auto countOpen = [] { return std::ranges::distance(std::filesystem::directory_iterator("/proc/self/fd")); };
    const auto before = countOpen();
    for (const Face face : EnumValues<Face>())
        for (int pixels = 6; pixels <= Fonts::LargestGlyph; ++pixels) {
            Fonts::Tidy();
            Fonts::Get(face, pixels, 'O');
        }
    EXPECT_LT(countOpen() - before, 10);
}

TEST(Looks, UiAnimationsReactToTheirParameters) {
    Page screen(R"(
        <Widget id="Star" use="ui/star"/>
        <Box id="Counter" use="ui/counter"/>
        <Box id="Window" use="ui/window"><Animator look="window"/></Box>)");
    const auto scale = [&](const char* name) { return screen.Find(name).GetTransform().LocalScale().x; };
    screen.Find<Animator>("Star").SetBool("is_ON", true);
    screen.Run(0.1f);
    EXPECT_GT(scale("Star"), 1.2f); // starts larger, then shrinks into place
    screen.Run(0.2f);
    EXPECT_EQ(scale("Star"), 1);
    EXPECT_NEAR(screen.Find<Image>("Face").color->r, 1, 0.01f); // the yellow of a won star

    auto& counter = screen.Find<Animator>("Counter");
    counter.SetBool("is_RECALCULATE", true);
    float least = 9, most = 0;
    for (int i = 0; i < 60; ++i) {
        screen.Frames();
        least = std::min(least, scale("Icon"));
        most = std::max(most, scale("Icon"));
    }
    EXPECT_NEAR(least, 1, 0.04f);
    EXPECT_NEAR(most, 1.25f, 0.04f);
    counter.SetBool("is_RECALCULATE", false);
    screen.Run(0.5f);
    EXPECT_EQ(scale("Icon"), 1);

    EXPECT_EQ(screen["Window"].ShownOpacity(), 0);
    screen.Find<Animator>("Window").SetBool("is_ON", true);
    screen.Run(0.3f);
    EXPECT_EQ(screen["Window"].ShownOpacity(), 1);
    EXPECT_EQ(scale("Window"), 1);
}

TEST(Canvases, AllocateNoMemoryInTheSteadyState) {
    for (const char* scene : {"kit", "kit_2"}) {
        Play play(scene);
        play.Frames(10);
        for (int i = 0; i < 2; ++i) Canvas::Paint(); // fills both buffers, which the painter swaps
        Workers::Finish();                           // new models still write their ambient occlusion to the disk
        const size_t before = Allocations();
        for (int i = 0; i < 60; ++i) {
            play.Frames();
            Canvas::Paint();
        }
        EXPECT_EQ(Allocations() - before, 0u) << scene;
    }
}
