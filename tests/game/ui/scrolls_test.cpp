#include "game/ui/scrolls.h"

#include "tests/engine/ui/page.h"

namespace {
/// A list with a height of 300 and rows of 100.
std::string List(int rows) {
    std::string text = R"(<Widget id="List" size="400,300"><Mask/><ScrollView/><ScrollSystem scroll="List"/>
        <Widget id="Rows" anchor="FillTop"><Column gap="0" fitsHeight="true"/>)";
    for (int i = 0; i < rows; ++i) text += "<Widget id='Row" + std::to_string(i) + "'/>";
    return text + "</Widget></Widget>";
}
}

TEST(Scrolls, BringAnEntryIntoView) {
    using Pivot = ScrollSystem::Pivot;
    struct Case {
        int rows, target;
        Pivot pivot;
        float offset, expected;
    };
    for (const Case& each :
         {Case{13, 0, Pivot::Top, 0, 1}, Case{13, 5, Pivot::Top, 0, 0.5f}, Case{13, 5, Pivot::Center, 0, 0.45f},
          Case{13, 5, Pivot::Bottom, -300, 0.7f}, Case{13, 12, Pivot::Top, 0, 0}, Case{3, 2, Pivot::Top, 0, 1}, Case{1, 0, Pivot::Bottom, 0, 1}}) {
        Page screen(List(each.rows));
        auto& system = screen.Find<ScrollSystem>("List");
        const auto& list = screen.Find<ScrollView>("List");
        const std::string row = "Row" + std::to_string(each.target);
        system.ScrollTo(screen[row], each.pivot, ScrollSystem::ScrollingType::Vertical, each.offset);
        EXPECT_NEAR(list.NormalizedPosition(), each.expected, 1e-4f) << row << " of " << each.rows;
        screen.Run(1);
        EXPECT_NEAR(list.NormalizedPosition(), each.expected, 1e-4f) << row << " of " << each.rows;
    }

    Page screen(List(4)); // a fifth row is added in the same frame
    SceneObject& row = Templates::Copy(screen.Find("Row0"), &screen.Find("Rows").GetTransform());
    screen.Find<ScrollSystem>("List").ScrollTo(*row.Get<Widget>(), ScrollSystem::Pivot::Top, ScrollSystem::ScrollingType::Vertical);
    EXPECT_EQ(screen.Find<ScrollView>("List").Offset(), 200);
}

TEST(Scrolls, ScrollSmoothlyToTheirTargetThenCanBeDragged) {
    Page screen(R"(<Widget id="Shelf" size="600,200"><ScrollView isHorizontal="true"/><ScrollSystemOld scrollRect="Shelf"/>
        <Widget id="Goods" anchor="L" size="1700,200"/></Widget>)");
    auto& system = screen.Find<ScrollSystemOld>("Shelf");
    auto& shelf = screen.Find<ScrollView>("Shelf");
    EXPECT_EQ(system.WidthDelta(), 1100);
    system.ScrollTo(1.5f);
    screen.Frames(32);
    EXPECT_LT(shelf.Offset(), 1100);
    screen.Frames(2);
    EXPECT_EQ(shelf.Offset(), 1100);
    system.ScrollTo(0.37f);
    screen.Run(1);
    EXPECT_NEAR(shelf.NormalizedPosition(), 0.37f, 1e-4f);
    screen.Drag(screen["Shelf"].Center(), {200, 0});
    EXPECT_NEAR(shelf.Offset(), 0.37f * 1100 - 200, 60); // the smooth scrolling doesn't pull it back
}
