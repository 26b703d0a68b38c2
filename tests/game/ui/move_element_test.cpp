#include "game/ui/move_element.h"

#include "engine/ui/visuals.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/contracts/markers.h"
#include "game/shell/game.h"
#include "tests/engine/ui/page.h"

namespace {
class Markers : public Component, public IMarkerSystem {
public:
    int count = 0;
    void ReInit() override { ++count; }
    FIELDS_OF(Component)
};
COMPONENT(Markers)

constexpr const char* Flight = R"(
    <Widget id="Flight" anchor="Fill" offset="100,50">
        <UI_MoveElementSystem objMove="Flying" moveElement="Flying"/>
        <Image id="Flying" size="60,60"><UI_MoveElement Ico="Flying"/></Image>
    </Widget>)";
}

TEST(Flights, LeadInACurveFromTheirStartToTheirTarget) {
    Game::currentGameScene = Game::Scenes::Garage; // on the map, `StartMove` does nothing
    struct Case {
        const char* direction;
        Vec2 from, to;
    };
    for (const Case& each :
         {Case{"right, up", {200, 200}, {1400, 800}}, Case{"right, down", {200, 800}, {1400, 200}}, Case{"left, up", {1400, 200}, {200, 800}},
          Case{"left, down", {1400, 800}, {200, 200}}, Case{"straight up", {600, 200}, {600, 800}}}) {
        Page screen(Flight);
        auto& system = screen.Find<UI_MoveElementSystem>("Flight");
        Widget& picture = *screen.Find("Flight").GetTransform().Child(0).Get<Widget>();
        const auto flies = [&] { return picture.Object().IsActive(); };
        system.Init(SerializedEnum::GenerateBy(ResourcesType::Ruby), each.to, each.from);
        system.StartMove();
        ASSERT_TRUE(screen.RunUntil(flies, 0.1f)) << each.direction;
        EXPECT_FALSE(static_cast<Image&>(picture).picture.empty());
        EXPECT_LT((picture.Center() - each.from).Length(), 1) << each.direction;
        Vec2 last;
        float bow = 0;
        for (int frames = 0; flies() && frames < 40; ++frames) {
            last = picture.Center();
            const Vec2 line = each.to - each.from, flown = last - each.from;
            bow = std::max(bow, std::abs(line.x * flown.y - line.y * flown.x) / line.Length());
            screen.Frames();
        }
        EXPECT_FALSE(flies()) << each.direction;
        EXPECT_LT((last - each.to).Length(), 150) << each.direction;
        EXPECT_EQ(bow > 50, each.from.x != each.to.x) << each.direction;
    }
}

TEST(Flights, UpdateTheBadgesOfTheirScreen) {
    struct Case {
        Game::Scenes scene;
        bool flies;
        int map, garage;
    };
    for (const Case& each :
         {Case{Game::Scenes::Map, false, 1, 0}, Case{Game::Scenes::Garage, true, 0, 1}, Case{Game::Scenes::LaunchPad, true, 0, 0}}) {
        Page screen(Flight);
        Game::currentGameScene = each.scene;
        auto &map = screen.Add<Markers>("Map"), &garage = screen.Add<Markers>("Garage");
        MapMarkerSystem() = &map;
        GarageMarkerSystem() = &garage;
        auto& system = screen.Find<UI_MoveElementSystem>("Flight");
        system.Init(SerializedEnum::GenerateBy(ResourcesType::Ruby), {500, 500}, {});
        system.StartMove();
        screen.Frames(3);
        EXPECT_EQ(screen.Find("Flight").GetTransform().Child(0).Object().IsActive(), each.flies) << EnumName(each.scene);
        screen.Run(1.9f);
        EXPECT_EQ(map.count + garage.count, 0);
        screen.Run(0.2f);
        EXPECT_EQ(map.count, each.map) << EnumName(each.scene);
        EXPECT_EQ(garage.count, each.garage) << EnumName(each.scene);
        Game::currentGameScene = Game::Scenes::none;
    }
}
