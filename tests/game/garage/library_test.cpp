#include "engine/ui/text_widget.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/enemies.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/library.h"
#include "game/garage/library/list.h"
#include "game/level/abstract_level_controller.h"
#include "game/level/factories.h"
#include "tests/game/started_game.h"
#include "tests/play/offscreen.h"

#include <gtest/gtest.h>

#include <set>

namespace {
using Kind = LibraryEntry::Kind;

class Library : public testing::Test {
protected:
    Library() {
        MarkStoryAsSeen();
        for (auto* items : {&saved().itemsBombs, &saved().itemsDrons, &saved().itemsGadjets, &saved().itemsRams, &saved().itemsTurrets})
            for (const auto& item : *items) item->countKillsOrHaveItem = 0; // ignores what a new player owns
    }
    static Progress::LibraryProgress& saved() { return Progress::libraryProgressManager(); }
    static void Meet(Kind kind, int id, int times) { saved().GetItemFromTypeAndId(kind, id)->countKillsOrHaveItem += times; }
    void Open() {
        play.Open("library");
        play.Run(1);
    }
    /// Returns the caption of the open entry; empty if none is open.
    std::string OpenCaption() {
        for (auto* info : Scenes::FindObject("List", Scenes::Which::All)->GetAllInChildren<Garage_UI_Library_InfoPanel>())
            if (info->IsShowed()) return info->Object().Find("Caption")->Get<Text>()->GetText();
        return "";
    }
    /// Returns the number of models on display.
    int Shown() { return Scenes::FindObject("Cars")->GetTransform().ChildCount() + Scenes::FindObject("Items")->GetTransform().ChildCount(); }
    StartedGame play;
};
}

TEST_F(Library, PaysForEachEntryOnce) {
    Meet(ConfigLibrary::Enemies, 3, 9); // one kill too few
    Meet(Kind::Drone, 1, 1);
    const int rubies = Progress::game().Currency;
    Open();
    for (const char* next : {"Crawler", "Raider", "Saw Drone"}) { // every player knows the first two
        EXPECT_EQ(OpenCaption(), next);
        EXPECT_EQ(Shown(), 1);
        play.Press("Take", 1);
    }
    EXPECT_EQ(Progress::game().Currency, rubies + 30);
    EXPECT_FALSE(saved().IsHaveNottakenElement());

    const int paid = Progress::game().Currency;
    Open();
    EXPECT_EQ(OpenCaption(), "Crawler") << "opens the first entry if there are no rewards";
    EXPECT_EQ(Progress::game().Currency, paid);
    play.Key("Escape");
    EXPECT_TRUE(play.RunUntil([] { return Game::CurrentState() == Game::GameState::Map; }, 10));
    Game::LoadScene(Game::Scenes::Library);
    EXPECT_TRUE(play.RunUntil([] { return Scenes::FindFirst<Garage_UI_Library>() && !Scenes::Find("Preloader"); }, 10));
    play.Run(1);
    EXPECT_EQ(Game::States(), std::vector{Game::GameState::Library});
}

TEST_F(Library, CountsEnemiesMetAndEquipmentOwned) {
    play.Open("1_1");
    play.CountDown();
    constexpr auto Enemy = Pool::Enemy::enemy_03_01;
    AbstractLevelController::AliensFactory->CreateEnemyByType(Enemy, {}, {});
    EXPECT_EQ(saved().GetItemFromTypeAndId(ConfigLibrary::Enemies, EnemiesConfig::Instance().GetEnemyByType(Enemy)->id)->countKillsOrHaveItem, 1);
    Progress::equipments().Add(EquipmentType::Ram, 2);
    EXPECT_EQ(saved().GetItemFromTypeAndId(Kind::Ram, 2)->countKillsOrHaveItem, 1);
}

TEST_F(Library, EnemiesThatLookAlikeHaveDifferentNumerals) {
    for (const auto& enemy : EnemiesConfig::Instance().enemiesData) Meet(ConfigLibrary::Enemies, enemy.id, 1000);
    Open();
    std::set<std::string> tiles;
    for (const auto* tile : Scenes::FindAll<Garage_UI_Library_Equipment_But>())
        if (const LibraryEntry& entry = tile->Entry(); entry.IsEnemy())
            EXPECT_TRUE(tiles.insert(entry.Picture() + tile->Object().Find("Numeral")->Get<Text>()->GetText()).second) << entry.Name();
    EXPECT_EQ(tiles.size(), EnemiesConfig::Instance().enemiesData.size());
}

TEST_F(Library, ScrollsToARewardWithoutCuttingAHeadingInTwo) {
    for (const int gadget : {3, 5, 7}) {
        Meet(Kind::Gadget, gadget, 1);
        Open();
        while (OpenCaption() == "Crawler" || OpenCaption() == "Raider") play.Press("Take", 1); // every player knows these two
        const Widget& view = play.Find<Widget>("View");
        const auto top = [&](const Widget& widget) {
            return (view.CanvasTransform().Inverse() * (widget.CanvasTransform() * Vec2{0, widget.Height()})).y;
        };
        for (const auto* category : Scenes::FindObject("List")->GetAllInChildren<Garage_UI_Library_Equipment_Category>()) {
            const Widget& head = *category->Object().Find("Head")->Get<Widget>();
            const float upper = top(head), lower = upper - head.Height();
            EXPECT_TRUE(lower >= view.Height() - 1 || upper <= 1 || (upper <= view.Height() + 1 && lower >= -1)) << gadget << ": " << upper;
        }
        EXPECT_TRUE(Pointers::Reachable(play.Find("Take"))) << gadget;
        play.Press("Take", 1);
    }
}

TEST_F(Library, CategoriesAndEntriesFoldAndUnfold) {
    Open();
    EXPECT_NE(OpenCaption(), "");
    const auto lines = [&] {
        int count = 0;
        const Transform& category = Scenes::FindObject("Enemies")->GetTransform();
        for (int i = 0; i < category.ChildCount(); ++i) {
            const SceneObject& child = category.Child(i).Object();
            count += child.Name() == "Line" && child.IsActive();
        }
        return count;
    };
    const int all = int(EnemiesConfig::Instance().enemiesData.size() + 2) / 3; // three entries per row
    EXPECT_EQ(lines(), all);
    play.Press("Head");
    EXPECT_EQ(lines(), 0);
    EXPECT_EQ(OpenCaption(), "");
    play.Press("Head");
    EXPECT_EQ(lines(), all);
    play.Press("Entry");
    EXPECT_NE(OpenCaption(), "");
    play.Press("Entry");
    EXPECT_EQ(OpenCaption(), "") << "tapping the open entry closes it";
}

TEST_F(Library, ALockedTileStaysUnderTheFinger) {
    for (const Vec2 size : {Vec2{1280, 720}, Vec2{720, 1280}}) { // the portrait window enlarges the list
        const Offscreen window(int(size.x), int(size.y));
        Open();
        auto& list = play.Find<ScrollView>("View");
        list.SetOffset(list.Range() / 3);
        play.Run(0.5f);
        EXPECT_EQ(OpenCaption(), "Crawler") << "further up";
        for (const auto* tile : Scenes::FindAll<Garage_UI_Library_Equipment_But>()) {
            const Widget* widget = Pointers::Reachable(tile->Object());
            if (!widget || tile->Entry().IsOpen()) continue;
            const float before = widget->Center().y;
            EXPECT_TRUE(Pointers::Press(tile->Object()));
            play.Run(0.5f);
            EXPECT_NEAR(widget->Center().y, before, 1) << size.x;
            break;
        }
        EXPECT_EQ(OpenCaption(), "");
    }
}

TEST_F(Library, QuickTapsDontMakeTheStandJump) {
    Open();
    const auto tiles = Scenes::FindAll<Garage_UI_Library_Equipment_But>();
    const Transform& stand = play.Find("Flip").GetTransform();
    const auto shown = [&] { return play.Find("Cars").GetTransform().Child(0).Object().Name(); };
    const std::string first = shown();
    for (const float wait : {0.2f, 0.35f}) { // before the next model appears, and after
        EXPECT_TRUE(Pointers::Press(tiles.at(1)->Object()));
        play.Run(wait);
        EXPECT_TRUE(Pointers::Press(tiles.at(0)->Object()));
        for (int frame = 0; frame < 90; ++frame) {
            const Vec3 before = stand.Up();
            play.Frames();
            EXPECT_GT(Dot(stand.Up(), before), 0.7f) << wait << " " << frame;
        }
        EXPECT_EQ(shown(), first) << "the entry that was tapped last";
    }
}
