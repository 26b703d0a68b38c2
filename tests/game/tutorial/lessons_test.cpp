#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/reconcile.h"
#include "game/garage/equipment_inventory.h"
#include "game/map/map_camera.h"
#include "game/map/map_controller.h"
#include "game/shell/every_frame_checker.h"
#include "game/tutorial/scene_tutorial.h"
#include "tests/game/started_game.h"
#include "tests/game/tutorial/free_buttons.h"
#include "tests/play/offscreen.h"

#include <gtest/gtest.h>

#include <optional>
#include <random>
#include <set>

namespace {
using Type = AbstractSceneTutorial::PatternType;
using State = Game::GameState;
using Kind = EquipmentType;

/// How a lesson is triggered, and what the player presses in it. "Tile 1" is the second item of the inventory.
struct Lesson {
    Type type;
    void (*prepare)();
    const char* opens; ///< the button that starts the lesson; empty if it starts by itself
    std::vector<std::string> touches;

    bool IsOnMap() const { return type == Type::Map_StartLevel_A1; }
    const char* Home() const { return IsOnMap() ? "BtnGarage" : "BtnLevels"; } ///< a button that can always be pressed outside of lessons
};

void MakeRich() { SetResources(1000); }

const std::vector<Lesson> All = {{Type::Map_StartLevel_A1, [] {}, "", {"A1", "BtnStart"}},
                                 {Type::Garage_Boxes,
                                  [] { Progress::identifiedGiftBoxesManager().Add(Contracts::GiftBoxesConfig::GiftBox_Type::Basic); },
                                  "",
                                  {"Add", "BoxItem", "Open", "BtnTake"}},
                                 {Type::Garage_UpgradeCar, MakeRich, "", {"BtnUpgradeCar", "BtnUpgrade"}},
                                 {Type::Garage_Equip_Equipment,
                                  [] {
                                      Progress::cars().GetCurrentCar()->Upgrade(); // unlocks the drone slot
                                      Progress::equipments().Add(Kind::Drone, 1);
                                  },
                                  "BtnEquipment",
                                  {"Tile 0", "Equip"}},
                                 {Type::Garage_Merge_Equipment,
                                  [] {
                                      MakeRich();
                                      for (int i = 0; i < 3; ++i) Progress::equipments().Add(Kind::Drone, 1);
                                  },
                                  "BtnMerge",
                                  {"Tile 0", "Tile 1", "Tile 2", "MergeNow", "Take"}}};

class Lessons : public testing::Test {
protected:
    /// Starts a lesson for a player who has completed all others.
    void Begin(const Lesson& lesson) {
        play.emplace();
        EveryFrameChecker::Instance().Run();
        Progress::tutorial().FindBy(lesson.type)->isComplete = false;
        lesson.prepare();
        play->Open(lesson.IsOnMap() ? "map_v3" : "garage_v6");
        play->Run(1.5f);
        if (*lesson.opens) play->Press("BtnEquipment");
        play->Run(1);
        if (lesson.type == Type::Garage_Merge_Equipment) play->Press("BtnMerge");
        play->Run(1);
        ASSERT_TRUE(IsActiveTutorial());
    }
    SceneObject* Find(const std::string& touch) {
        if (!touch.starts_with("Tile ")) {
            for (const SceneObject* free : Pressable()) // prefers a pressable object with that name
                if (free->Name() == touch) return Scenes::FindById(free->Id());
            return Scenes::FindObject(touch);
        }
        const auto tiles = play->Find<UIEquipmentsInventory>("EquipmentsInventory").Elements();
        const auto index = size_t(touch.back() - '0');
        return index < tiles.size() ? &tiles[index]->Object() : nullptr;
    }
    static std::set<const SceneObject*> Pressable() {
        std::set<const SceneObject*> free;
        for (const Button* button : FreeButtons()) free.insert(&button->Object());
        return free;
    }
    void Hold(Vec2 pixels, float seconds) {
        Input::TouchDown(pixels);
        play->Run(seconds);
        Input::TouchUp();
        play->Frames(2);
    }
    void HoldSkip(float seconds) { Hold(play->Find<Widget>("SkipTutorial").Center() * Canvas::Scale(), seconds); }
    void Touch(const std::string& touch) {
        if (touch == "A1") {
            const Vec3 level = Camera::Main()->WorldToScreen(Map_Controller::Instance()->Planet->GetLevel_ItemByPackAndLevel(1, 1)->Top());
            EXPECT_EQ(Pressable(), std::set<const SceneObject*>{Find("SkipTutorial")});
            Hold({level.x, level.y}, 0.05f);
        } else if (touch == "BtnTake") {
            play->TakeAll();
        } else {
            ASSERT_TRUE(play->RunUntil([&] { return Pressable().contains(Find(touch)); }, 15)) << touch;
            EXPECT_EQ(Pressable(), (std::set<const SceneObject*>{Find("SkipTutorial"), Find(touch)})) << touch;
            ASSERT_TRUE(Pointers::Press(*Find(touch)));
        }
        play->Run(0.6f);
    }
    /// Checks that the lesson is over and that the player can use everything again.
    void ExpectFree(const Lesson& lesson) {
        EXPECT_TRUE(Progress::tutorial().FindBy(lesson.type)->isComplete);
        EXPECT_FALSE(IsActiveTutorial());
        EXPECT_FALSE(Scenes::FindFirst<ShadeTutorial>()->IsShowed());
        play->Run(1);
        if (!Pressable().contains(Find(lesson.Home()))) play->Key("Escape"); // closes a window that is still open
        play->Run(0.5f);
        EXPECT_TRUE(Pressable().contains(Find(lesson.Home())));
        EXPECT_FALSE(Pressable().contains(Find("SkipTutorial")));
        if (auto* map = Map_Controller::Instance()) EXPECT_TRUE(map->Planet->MapCameraRotator->isCanRotateWithTouch);
    }
    std::optional<StartedGame> play;
};
}

TEST_F(Lessons, AreCompletedByFollowingTheirSteps) {
    for (const Lesson& lesson : All) {
        SCOPED_TRACE(EnumName(lesson.type));
        Begin(lesson);
        for (const auto& touch : lesson.touches) {
            ASSERT_TRUE(IsActiveTutorial()) << touch;
            play->Key("Escape");
            Touch(touch);
        }
        if (lesson.IsOnMap()) EXPECT_TRUE(play->RunUntil([] { return Game::CurrentState() == State::Level; }, 20));
        else ExpectFree(lesson);
        EXPECT_FALSE(IsActiveTutorial());
    }
}

TEST_F(Lessons, CanBeSkippedAtAnyStepAndUnlockEverything) {
    for (const Lesson& lesson : All)
        for (size_t done = 0; done < lesson.touches.size() && lesson.touches[done] != "BtnTake"; ++done) {
            SCOPED_TRACE(EnumName(lesson.type) + " before " + lesson.touches[done]);
            Begin(lesson);
            for (size_t i = 0; i < done; ++i) Touch(lesson.touches[i]);
            HoldSkip(1.4f);
            EXPECT_TRUE(IsActiveTutorial()) << "the skip button has to be held longer";
            HoldSkip(1.6f);
            EXPECT_FALSE(IsActiveTutorial());
            SceneObject* wanted = lesson.IsOnMap() ? nullptr : Find(lesson.touches[done]);
            if (wanted && Pressable().contains(wanted)) Pointers::Press(*wanted);
            play->Frames(3);
            ExpectFree(lesson);
        }
}

TEST_F(Lessons, DontGetStuckIfAButtonIsMissing) {
    for (const Lesson& lesson : All)
        for (size_t done = lesson.IsOnMap(); done < lesson.touches.size() && lesson.touches[done] != "BtnTake"; ++done) {
            SCOPED_TRACE(EnumName(lesson.type) + " without " + lesson.touches[done]);
            Begin(lesson);
            for (size_t i = 0; i < done; ++i) Touch(lesson.touches[i]);
            SceneObject* missing = Find(lesson.touches[done]);
            for (const char* around : {"BoxSlot", "PickBoxModal"}) // the lesson highlights these as a whole
                for (SceneObject* above = missing; above; above = above->Parent())
                    if (above->Name() == around) missing = above;
            if (missing) missing->SetActive(false);
            for (int i = 0; i < 40 && IsActiveTutorial(); ++i) { // presses everything that can be pressed, then waits for the result
                play->Run(2);
                for (const SceneObject* free : IsActiveTutorial() ? Pressable() : std::set<const SceneObject*>())
                    if (free != Find("SkipTutorial")) Pointers::Press(*Scenes::FindById(free->Id()));
            }
            if (missing) missing->SetActive(true);
            ExpectFree(lesson);
        }
}

TEST_F(Lessons, LetTheReturnKeyLeadToTheLevelsAfterwards) {
    const Lesson& lesson = All[3];
    Begin(lesson);
    play->Key("Down");
    play->Frames(2);
    ASSERT_EQ(Focus::Get(), Find(lesson.touches[0]));
    for (size_t i = 0; i < lesson.touches.size(); ++i) {
        EXPECT_TRUE(IsActiveTutorial()) << lesson.touches[i];
        play->Key("Return");
        play->Run(1.5f);
    }
    EXPECT_FALSE(IsActiveTutorial());
    play->Key("Return");
    EXPECT_TRUE(play->ComesTo("map_v3"));
}

TEST_F(Lessons, PointAtAButtonWithoutCoveringIt) {
    for (const Vec2 size : {Vec2{1280, 720}, Vec2{600, 1066}}) { // the portrait window enlarges the button
        const Offscreen window(int(size.x), int(size.y));
        Begin(All[2]);
        const Vec2 hand = Scenes::FindFirst<ArrowTutorial>()->Object().Find("Sign")->Get<Widget>()->Center();
        const auto& button = play->Find<Widget>("BtnUpgradeCar");
        EXPECT_FALSE(button.Contains(hand)) << size.x;
        EXPECT_TRUE(button.Contains(hand, {300, 0})) << size.x;
        play.reset();
    }
}

TEST_F(Lessons, StartAgainAfterTheSceneWasLeft) {
    Begin(All[1]);
    play->Open("flat");
    EXPECT_FALSE(IsActiveTutorial());
    play->Open("garage_v6");
    EXPECT_TRUE(play->RunUntil([] { return IsActiveTutorial(); }, 3));
}

TEST_F(Lessons, TheNextStartContinuesWhereThePlayerLeft) {
    using Scene = Game::Scenes;
    const struct {
        bool isMapLearned, hasWon, hasBox;
        Scene leadsTo; ///< `none` if it leads nowhere
        bool areBoxesLearned;
    } cases[] = {{false, false, false, Scene::Map, false},
                 {true, false, false, Scene::none, false}, // game closed in the first level
                 {true, true, true, Scene::Garage, false},
                 {true, true, false, Scene::none, true}}; // closed while the content of the box was shown
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        play.emplace();
        const auto boxes = Progress::tutorial().FindBy(All[1].type);
        Progress::tutorial().FindBy(All[0].type)->isComplete = each.isMapLearned;
        boxes->isComplete = false;
        if (each.hasWon) Win(1, 1, 1);
        if (each.hasBox) All[1].prepare();
        ModifierProgressForTutorial::Modify();
        Scene scene = Scene::none;
        EXPECT_EQ(ModifierProgressForTutorial::TryGetSceneForTutorial(scene) ? scene : Scene::none, each.leadsTo);
        EXPECT_EQ(boxes->isComplete, each.areBoxesLearned);
    }
}

TEST_F(Lessons, AnUpgradeThatThePlayerCantAffordBlocksNothing) {
    play.emplace();
    const auto upgrade = Progress::tutorial().FindBy(All[2].type);
    upgrade->isComplete = false;
    All[1].prepare();
    Game::OpenGarage(Game::OpenAfterLoadGarage::GiftBoxes);
    ASSERT_TRUE(play->ComesTo("garage_v6"));
    play->Run(2);
    EXPECT_EQ(Game::CurrentState(), State::SlotsBoxUnlocking) << "the player came for the gift boxes";
    Progress::cars().GetCurrentCar()->UpgradeCards_Count = 1;
    for (const char* button : {"BtnCars", "BtnUpgradeCar", "BtnUpgrade"}) play->Press(button, 1);
    EXPECT_TRUE(upgrade->isComplete) << "upgrading without the lesson completes it";
}

TEST_F(Lessons, RandomPressesNeverGetStuck) {
    play.emplace();
    EveryFrameChecker::Instance().Run();
    std::mt19937 rng(3);
    std::string last;
    int learned = 0;
    const std::initializer_list<std::string_view> without = {"SkipTutorial", "Running", "ResetYes", "btnYes", "BtnLevels", "BtnSetting"};
    for (int press = 0; press < 250 && !HasFailure(); ++press) {
        if (press % 25 == 0) { // all lessons start again
            if (press > 0)
                learned += int(std::ranges::count_if(Progress::tutorial().patterns, [](const auto& each) { return each->isComplete; })) - 1;
            for (const Lesson& lesson : All) lesson.prepare();
            for (const auto& pattern : Progress::tutorial().patterns) pattern->isComplete = pattern->type == All[0].type;
            Game::OnStateChange(State::Garage);
            play->Open("garage_v6");
        }
        std::string pressed; // may stay empty for 10 s, while a box opens
        EXPECT_TRUE(play->RunUntil([&] { return !(pressed = play->PressAny(rng, without)).empty(); }, 13)) << last;
        last += " " + pressed;
        play->Frames(2 + int(rng() % 60));
    }
    EXPECT_GE(learned, 9) << last;
}
