#include "engine/core/random.h"
#include "engine/render/model.h"
#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "engine/ui/world_text.h"
#include "game/contracts/rewards.h"
#include "game/data/config/equipment.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/config/tiers.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/garage/unboxing/reward_unboxing_controller.h"
#include "game/garage/unboxing/tier_outliner.h"
#include "game/map/map_ui.h"
#include "game/shell/scene_parameters.h"
#include "tests/game/started_game.h"

#include <gtest/gtest.h>

#include <map>

namespace {
using State = Game::GameState;
using BoxType = IRewardUnboxing::BoxType;
using Kind = Reward::Type;
using Equipment = EquipmentType;

/// Returns how much the player owns of everything that boxes can hold, keyed by the image on its tile.
std::map<std::string, int> Owned() {
    const auto& game = Progress::game();
    std::map<std::string, int> owned = {{"icon:diamond", game.Currency},
                                        {"icon:cubes", game.Alloy},
                                        {"icon:flask", game.Chems},
                                        {"icon:microchip", game.Electronics},
                                        {"icon:bolt", game.Energycell},
                                        {"icon:heartbeat", game.ReviveCount},
                                        {"icon:key", game.GoldenKeys + game.SilverKeys}};
    for (const auto& car : CarsData::Instance().Cars) owned[car.CardUpgIco] = Progress::cars().GetCarInfo(car.ID)->UpgradeCards_Count;
    for (const auto& item : Progress::equipments().GetAllElems())
        ++owned[EquipmentsManager::GetAbstractEquipmentBy(item->type, item->configElemID)->Ico];
    return owned;
}

/// Presents rewards on the map.
class Unboxing : public testing::Test {
protected:
    Unboxing() {
        _play.Open("map_v3");
        _play.Run(1);
        Show().onHideUnboxing().Add(*_ends, [this] { ++ends; });
    }
    StartedGame& Screen() { return _play; }
    IRewardUnboxing& Show() { return *RewardUnboxing(); }
    void GiveRubies(int count) { Show().ShowReward(BoxType::Resources, {Kind::Ruby, count}, true); }
    std::string Text(const char* name) { return _play.Find<::Text>(name).GetText(); }
    bool IsOn(const char* name) { return Scenes::FindObject(name, Scenes::Which::All)->IsActive(); }

    int ends = 0;

private:
    struct Listener : Tracked {};
    StartedGame _play;
    std::unique_ptr<Listener> _ends = std::make_unique<Listener>();
};
}

TEST_F(Unboxing, RewardsRequestedTogetherAreShownOneByOne) {
    const int rubies = Progress::game().Currency;
    std::string closed;
    Show().OnCloseFromColled = [&] { closed += "a"; };
    GiveRubies(5);
    Show().GiveAndShowRewardCar(3);
    Show().OnCloseFromColled = [&] { closed += "b"; };
    GiveRubies(7);
    EXPECT_EQ(Progress::game().Currency, rubies + 12) << "rewards are owned before they are shown";
    EXPECT_TRUE(Progress::cars().GetCarInfo(3)->Buyed);
    EXPECT_EQ(Game::CurrentState(), State::Unboxing);

    for (const auto& [amount, left] : {std::pair("×5", "2 MORE LEFT"), std::pair("×7", "1 MORE LEFT")}) {
        Screen().Run(1.7f);
        EXPECT_EQ(Screen().Find<WorldText>("Amount").text, amount);
        EXPECT_EQ(Text("Text_X_MoreLeft"), left);
        Screen().Press("BtnTake");
    }
    Screen().Run(0.2f);
    EXPECT_FALSE(IsOn("Text_X_MoreLeft"));
    EXPECT_EQ(Text("RewardName"), "Berserker") << "cars come last, without opening a box";
    EXPECT_EQ(ends, 0);
    Screen().Press("BtnTake");
    EXPECT_TRUE(Screen().RunUntil([] { return Game::CurrentState() == State::Garage || Game::CurrentState() == State::Cars; }, 10))
        << "the new car is in the garage";
    EXPECT_EQ(Progress::game().CurrentCarId, 3);
    EXPECT_TRUE(Progress::cars().GetCurrentCar()->IsEquipped(EquipmentType::Bomb)) << "the last car's";
}

TEST_F(Unboxing, ABoxGivesWhatItsTilesShow) {
    Random::Seed(2); // with this seed no car is drawn, which would lead to the garage
    for (const auto& box : GiftBoxesConfig::Instance().GiftBoxes) {
        SCOPED_TRACE(EnumName(box.GiftBoxType));
        auto expected = Owned();
        Show().ShowUnboxing(box.GiftBoxType, false);
        const auto owned = Owned();
        Screen().TakeAll();
        EXPECT_EQ(Owned(), owned) << "taking adds nothing more";

        const Transform& tiles = Scenes::FindObject("GridResources", Scenes::Which::All)->GetTransform();
        EXPECT_GE(tiles.ChildCount(), box.MinCountReward);
        for (int i = 0; i < tiles.ChildCount(); ++i) {
            const SceneObject& tile = tiles.Child(i).Object();
            const std::string amount = tile.Find("Amount")->Get<::Text>()->GetText();
            expected[tile.Find("Picture")->Get<Image>()->picture] += amount.empty() ? 1 : std::stoi(amount.substr(amount.find("×") + 2));
        }
        EXPECT_EQ(owned, expected);
    }
}

TEST_F(Unboxing, ACustomHandlerGivesTheRewardWhenItIsTaken) {
    const int rubies = Progress::game().Currency;
    int given = 0;
    Show().OnTakeRewardFromColled = [&] { ++given; };
    GiveRubies(5);
    GiveRubies(7); // the handler was only for the previous reward
    EXPECT_EQ(Progress::game().Currency, rubies + 7);
    EXPECT_EQ(given, 0);
    EXPECT_EQ(Screen().TakeAll(), 2);
    EXPECT_EQ(given, 1);
    EXPECT_EQ(Progress::game().Currency, rubies + 7);
}

TEST_F(Unboxing, AnExtraTapDoesntSkipTheLastReward) {
    dynamic_cast<RewardUnboxingController&>(Show()).ShowOpened(BoxType::Bronze, true,
                                                               {{Reward::Type::Ruby, 5}, {Reward::Type::Alloy, 20}, {Reward::Type::Revive, 1}});
    Screen().Run(1.7f);
    EXPECT_EQ(Text("Text_X_MoreLeft"), "2 MORE LEFT");
    Screen().Key("Return");
    Screen().Frames(2);
    EXPECT_EQ(Text("Text_X_MoreLeft"), "1 MORE LEFT");
    Screen().Press("TapZone_Btn");
    EXPECT_FALSE(IsOn("Text_X_MoreLeft"));
    EXPECT_FALSE(IsOn("TapZone_Btn")) << "only the button takes the last reward";
    Screen().Key("Return");
    Screen().Run(1);
    EXPECT_EQ(ends, 1);
}

TEST_F(Unboxing, EveryKindOfRewardIsShownOnTheMapAndInTheGarage) {
    struct Shown {
        Kind type;
        Equipment item = Equipment::None;
        int count = 3, id = 1;
    };
    std::vector<Shown> all;
    for (const Kind type : EnumValues<Kind>())
        if (type != Kind::Equipment && type != Kind::Car) all.push_back({type});
    for (const Equipment item : EnumValues<Equipment>())
        if (item != Equipment::None) all.push_back({Kind::Equipment, item, 1});

    for (const char* scene : {"map_v3", "garage_v6"}) {
        Screen().Open(scene);
        Screen().Run(1);
        const auto states = Game::States();
        for (const auto& [type, item, count, id] : all) {
            SCOPED_TRACE(std::string(scene) + " " + EnumName(type) + " " + EnumName(item));
            int given = 0, closed = 0;
            for (const bool givesByHimself : {false, true}) {
                const auto before = Owned();
                if (givesByHimself) Show().OnTakeRewardFromColled = [&] { ++given; };
                Show().OnCloseFromColled = [&] { ++closed; };
                Show().ShowReward(BoxType::Cards, {.type = type, .count = count, .id = id, .equipment = item, .tier = 2}, true);
                const bool givesNothing = givesByHimself || type == Kind::Ticket || type == Kind::PremiumAccount;
                EXPECT_EQ(Owned() == before, givesNothing);
                EXPECT_EQ(Screen().TakeAll(), 1);
                Screen().Run(0.2f);
                EXPECT_EQ(Game::States(), states) << "back to the previous state";
            }
            EXPECT_EQ(given, 1);
            EXPECT_EQ(closed, 2);
        }
    }
    const int owned = Progress::game().CurrentCarId;
    Show().GiveAndShowRewardCar(3);
    EXPECT_EQ(Screen().TakeAll(), 1);
    EXPECT_EQ(Game::currentGameScene, Game::Scenes::Garage) << "the player is already in the garage";
    EXPECT_EQ(SceneParameters::Instance().openAfterLoadScene_Garage, Game::OpenAfterLoadGarage::None) << "doesn't affect the next visit";
    EXPECT_EQ(Progress::game().CurrentCarId, owned);
}

TEST_F(Unboxing, ABoxIsHeardLandingThenOpening) {
    for (const bool withKey : {false, true}) {
        Sound::TakePlayed();
        Show().ShowUnboxing(BoxType::Silver, withKey);
        Screen().Run(0.5f);
        auto heard = Sound::TakePlayed();
        EXPECT_EQ(std::ranges::count(heard, "event:/UI/box_land"), 1);
        EXPECT_EQ(std::ranges::count(heard, "event:/UI/box_open"), 0);
        Screen().Run(1);
        heard = Sound::TakePlayed();
        EXPECT_EQ(std::ranges::count(heard, "event:/UI/box_open"), 1);
        Screen().TakeAll();
    }
}

TEST_F(Unboxing, NoTickingIsHeardWithoutAVisibleCounter) {
    GiveRubies(50);
    Screen().TakeAll();
    Sound::TakePlayed();
    Screen().Run(2);
    EXPECT_EQ(std::ranges::count(Sound::TakePlayed(), "event:/UI/count_tick"), 0) << "the map's bar shows only stars";
}

TEST(Prize, HasAnOutlineInTheColorOfItsTier) {
    Play play("flat");
    SceneObject& prize = play.MakeObject("art/magnet");
    auto& outliner = prize.Add<MeshsesTierOutliner>();
    outliner.Do(3);
    const Color blue = TiersConfig::Instance().GetTierByLevel(3).colorOutline;
    EXPECT_EQ(prize.Get<Model>()->Part("body")->Get<MeshRenderer>()->material.ink, blue);
    EXPECT_TRUE(prize.Find("tier_glow"));
    EXPECT_THROW(outliner.Do(6), std::out_of_range);
}
