#include "engine/input/input.h"
#include "engine/net/network.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/renderer.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "engine/ui/world_text.h"
#include "game/actors/car_body_art.h"
#include "game/actors/car_civil.h"
#include "game/actors/on_car_effect.h"
#include "game/arena/arena_controller.h"
#include "game/arena/leagues_manager.h"
#include "game/arena/no_internet_arena_view.h"
#include "game/arena/player_data_generator.h"
#include "game/arena/player_loot.h"
#include "game/contracts/arena.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/foundation/pool_v2.h"
#include "game/foundation/pools.h"
#include "game/hud/hud_facade.h"
#include "game/hud/hud_pause.h"
#include "game/hud/hud_pvp.h"
#include "game/hud/hud_results_arena.h"
#include "game/level/arrow_to_target.h"
#include "game/level/spawn_points.h"
#include "game/shell/game.h"
#include "game/weapons/car_gadget.h"
#include "game/weapons/gun_controller.h"
#include "tests/game/arena/arena_play.h"

namespace {
struct ArenaMatchTest : ArenaPlay {
    void SetUp() override {
        ArenaPlay::SetUp();
        Open("2_201");
    }
    void Begin(float seconds = 120) {
        GameConstants::Instance().delayEndGame = seconds;
        play->CountDown();
    }
    static ArenaController& Match() { return *Scenes::FindFirst<ArenaController>(); }
};
}

TEST_F(ArenaMatchTest, FourCarsFightForTwoMinutesAndRespawn) {
    Begin();
    ArenaController& match = Match();
    ASSERT_EQ(match.Models().size(), 4u);
    EXPECT_TRUE(match.Models().front()->IsPlayer);
    int deaths = 0;
    std::vector<Vec3> begins;
    for (const auto& model : match.Models()) {
        ASSERT_TRUE(model->Player);
        EXPECT_EQ(model->Player->IsThisPlayer, model->IsPlayer);
        begins.push_back(model->Player->Position());
        model->onDeathTimer.AddForever([&](float) { ++deaths; });
    }
    play->Run(60);
    for (size_t i = 1; i < begins.size(); ++i) EXPECT_GT(Distance(begins[i], match.Models()[i]->Player->Position()), 2) << i;
    const auto hasNamePlate = [](const Car_Player& car) { return car.Object().Find("NamePlate")->Find("Match")->ActiveSelf(); };
    for (const auto& model : match.Models()) { // living cars have a name plate, wrecks don't
        EXPECT_EQ(hasNamePlate(*model->Player), !model->Player->IsDeath());
        model->Player->KillCompletely();
        EXPECT_FALSE(hasNamePlate(*model->Player));
    }
    EXPECT_FALSE(play->RunUntil([] { return !Fight::IsGamePlay(); }, 57));
    EXPECT_TRUE(play->RunUntil([] { return !Fight::IsGamePlay(); }, 5));
    int kills = 0;
    for (const auto& model : match.Models()) kills += model->Kills;
    EXPECT_GT(kills, 2); // varies from 4 to 12
    EXPECT_GE(deaths, kills);
    play->Run(4); // no one respawns on the stands or jumps off them
    for (const auto& model : match.Models()) {
        EXPECT_FALSE(model->Player->IsDeath());
        EXPECT_FALSE(hasNamePlate(*model->Player));
        EXPECT_LT(model->Player->Position().x, -500);
    }
}

TEST_F(ArenaMatchTest, FiresAndGadgetsScoreForTheirOwner) {
    Begin();
    const auto& models = Match().Models();
    const auto journal = [&] { return play->Find("Feed").GetAllInChildren<HUD_Arena_Journal_Item>().size(); };
    const size_t lines = journal();
    for (const auto type : {EquipmentType::Ram, EquipmentType::Gadget}) {
        const Weapon weapon = Weapon{models.front()->Player, type}.NotForWeek();
        models[type == EquipmentType::Ram ? 1 : 2]->Player->TakeDamage(nullptr, Contracts::Car::DamageType::Flame, 10'000, weapon);
    }
    models.back()->Player->TakeDamage(nullptr, Contracts::Car::DamageType::Collision, 10'000, {});
    EXPECT_EQ(models.front()->Kills, 2);
    EXPECT_EQ(journal(), lines + 2) << "a trap scores for nobody";
}

TEST_F(ArenaMatchTest, ALargeNumberCountsTheSecondsUntilThePlayersCarIsBack) {
    Begin();
    const SceneObject& notice = *play->Find<HUD_PVP>("ArenaBars").Object().Find("OwnWreck");
    Match().Models().back()->Player->KillCompletely();
    EXPECT_FALSE(notice.IsActive());
    Car_Player& car = *Match().Models().front()->Player;
    car.KillCompletely();
    for (const char* left : {"3", "2", "1"}) {
        play->Run(0.5f);
        EXPECT_TRUE(notice.IsActive());
        EXPECT_EQ(notice.Find("Left")->Get<Text>()->GetText(), left);
        play->Run(0.5f);
    }
    play->Frames(3);
    EXPECT_FALSE(notice.IsActive());
    EXPECT_FALSE(car.IsDeath());
}

TEST_F(ArenaMatchTest, EveryLeagueUsesAllCarsEquallyOften) {
    const size_t cars = CarsData::Instance().Cars.size();
    for (const auto& league : LeaguesConfig::Instance().Datas()) {
        std::map<int, int> drawn;
        for (size_t i = 0; i < 100 * cars; ++i) ++drawn[ArenaPlayerDataGenerator::Generate(league).CarData->CarId()];
        EXPECT_EQ(drawn.size(), cars) << league.id;
        for (const auto& [car, times] : drawn) EXPECT_NEAR(times, 100, 50) << league.id << ": " << car;
    }
}

TEST_F(ArenaMatchTest, TheLeadersBarShowsTheirIconAndCar) {
    Begin();
    const auto& leader = Match().Models().back();
    leader->AddKills(1);
    play->Frames();
    const SceneObject& bar = *play->Find<HUD_PVP>("ArenaBars").Object().Find("Bars")->GetTransform().Child(0).Object().Find("User");
    EXPECT_EQ(bar.Find("Picture")->Get<Image>()->picture, leader->userData->Ico());
    const int car = leader->PlayerModel->CarData().CarId();
    EXPECT_EQ(bar.Find("Face")->Get<Image>()->picture, "front:" + CarsData::Instance().GetCarData(car)->Ico.substr(6));
}

TEST_F(ArenaMatchTest, FullEquipmentWorksThroughoutTheMatch) {
    using Kind = EquipmentType;
    using Damage = Contracts::Car::DamageType;
    Begin(400);
    ArenaController& match = Match();
    std::map<Damage, float> damage;
    int back = 0;
    const auto mounted = [](const Car_Player& car) {
        std::vector<int> items;
        for (const auto& system : car.Systems())
            if (const auto* mounts = dynamic_cast<const AbstractMountsSystem*>(system.Get()))
                for (const auto& mount : mounts->Mounts)
                    if (mount.Gadget) items.push_back(mount.Gadget_ID);
        for (const auto* gun : car.Object().GetAllInChildren<Gun_Controller>()) items.push_back(int(gun->Object().IsActive()));
        return items;
    };
    std::map<const Car_Player*, std::vector<int>> before;
    const struct : Tracked {
    } listener;
    int next = 1;
    for (const auto& team : match.Models()) {
        Car_Player& car = *team->Player;
        BasePlayerModel model(nullptr, team->Team);
        EquipmentSlots slots;
        const auto add = [&](Kind kind, int id, int count, int kinds) {
            for (int i = 0; i < count; ++i)
                slots.push_back(std::make_shared<EquipmentSlot>(i, kind, true, EquipmentData{kind, (id + i) % kinds + 1, 3}));
        };
        add(Kind::Bomb, next, 1, 7);
        add(Kind::Turret, next, 3, 9);
        add(Kind::Drone, next, 2, 8);
        add(Kind::Ram, next * 2, 1, 9);
        add(Kind::Gadget, next * 2, 2, 8);
        ++next;
        model.SetSlots(slots);
        car.ReInitEquipments(model);
        car.onTakeDamage().Add(listener, [&](IActor*, Damage type, float points) { damage[type] += points; });
        car.onRevived().Add(listener, [&](IReviveble&) { ++back; });
    }
    play->Run(3);
    for (const auto& team : match.Models()) {
        before[team->Player.Get()] = mounted(*team->Player);
        EXPECT_GE(before[team->Player.Get()].size(), 6u) << "two parts of the ram, two gadgets and the turret's guns";
    }
    const auto countPooled = [] { return Scenes::FindAll<BasePoolElement>(Scenes::Which::All).size(); };
    play->Run(60);
    const size_t half = countPooled();
    play->Run(50);
    EXPECT_LT(countPooled(), half * 1.5) << "all objects return to their pools";
    EXPECT_GT(back, 3);
    for (const Damage type : {Damage::Eat, Damage::Bomb, Damage::Ram, Damage::Bullet}) // a ram seldom hits
        EXPECT_TRUE(play->RunUntil([&] { return damage[type] > 0; }, 200)) << EnumName(type);
    for (const auto& team : match.Models()) {
        play->RunUntil([&] { return !team->Player->IsDeath(); }, 6);
        EXPECT_EQ(mounted(*team->Player), before[team->Player.Get()]) << team->userData->Name();
    }
}

TEST_F(ArenaMatchTest, OnlyThePlayersCarMakesThePlayersSounds) {
    Begin();
    for (const auto& model : {Match().Models().back(), Match().Models().front()}) {
        SCOPED_TRACE(model->IsPlayer);
        Car_Player& car = *model->Player;
        Sound::TakePlayed();
        while (car.CurrentHP() > car.MaxHP() * 0.25f) car.TakeDamage(nullptr, Contracts::Car::DamageType::Bullet, car.MaxHP() * 0.05f);
        play->Make<CollectibleObject>("bonuses/health", car.Position());
        play->Run(0.2f);
        const auto heard = Sound::TakePlayed();
        for (const char* sound : {"event:/Actors/Player/Mechanics/hurt", "event:/UI/Pickups/health"})
            EXPECT_EQ(std::ranges::count(heard, sound) > 0, model->IsPlayer) << sound;
    }
}

TEST_F(ArenaMatchTest, OpponentsBombsAreMarkedInAnotherColor) {
    Begin();
    const auto count = [](const char* marker) {
        return std::ranges::count(Scenes::FindAll<GFX>(), marker, [](const GFX* each) { return each->Object().Name(); });
    };
    Match().Models().front()->Player->TryUseBomb();
    EXPECT_EQ(count("gfx_bombPlace_player"), 1);
    EXPECT_EQ(count("gfx_bombPlace_alien"), 0);
    Match().Models().back()->Player->TryUseBomb();
    EXPECT_EQ(count("gfx_bombPlace_player"), 1);
    EXPECT_EQ(count("gfx_bombPlace_alien"), 1);
}

TEST_F(ArenaMatchTest, MusicFollowsTheFightAndAFanfareEndsIt) {
    Begin(3);
    const auto& music = play->Find<SoundEmitter>("LevelMusic");
    EXPECT_EQ(music.Parameter("enemyCount"), 0);
    Car_Player &car = *Match().Models().front()->Player, &opponent = *Match().Models().back()->Player;
    opponent.GetTransform().SetPosition(car.Position() + car.Forward() * 4);
    play->Run(1.5f);
    EXPECT_GT(music.Parameter("enemyCount"), 0.3f);
    Sound::TakePlayed();
    play->Run(1);
    auto& calls = *Scenes::FindFirst<DoubleKill_Controller>(); // plays its announcements one after the other
    calls.EnemyDeath();
    calls.EnemyDeath();
    play->Run(0.2f);
    calls.EnemyDeath();
    play->Run(3);
    const auto heard = Sound::TakePlayed();
    EXPECT_EQ(std::ranges::count(heard, "event:/UI/win") + std::ranges::count(heard, "event:/UI/lose"), 1);
    EXPECT_EQ(std::ranges::count(heard, "event:/UI/shout_x2"), 1);
    EXPECT_EQ(std::ranges::count(heard, "event:/UI/shout_x3"), 0) << "plays only after the fanfare";
}

TEST_F(ArenaMatchTest, WinsIncreaseOnlyTheDamageToThePlayer) {
    RestartBackgroundHandlers();
    LeaguesManager::StartNewLeague(1);
    for (int win = 0; win < 3; ++win) ArenaMatch::onWin()();
    const float factor = LeaguesManager::DamageMultiply().Current();
    play->Open("2_201");
    Begin();
    float hurt = 0;
    for (const auto& model : Match().Models()) {
        Car_Player& car = *model->Player;
        car.onTakeDamage().Add(car, [&](IActor*, auto, float points) { hurt = points; });
        car.TakeDamage(nullptr, Contracts::Car::DamageType::Bullet, 10);
        EXPECT_FLOAT_EQ(hurt, model->IsPlayer ? 10 * factor : 10);
    }
    EXPECT_NE(factor, 1);
}

TEST_F(ArenaMatchTest, IsWonByTheMostKills) {
    struct Case {
        std::array<int, 4> kills; ///< one number for each car, beginning with the player's
        bool isWon;
        size_t winner;
    };
    float counted = 0; // toward the weekly mission
    Subscription counts = ServiceHooks::Get().onWeeklyAction.AddForever(
        [&](auto type, float count) { counted += type == Contracts::WeeklyMissions_Manager::Type::WinStages ? count : 0; });
    for (const Case& each : {Case{{3, 2, 1, 0}, true, 0}, Case{{3, 3, 1, 0}, true, 0}, Case{{0, 0, 0, 0}, true, 0}, Case{{2, 3, 3, 0}, false, 1}}) {
        play->Open("2_201");
        Begin(1);
        ArenaController& match = Match();
        for (size_t i = 0; i < 4; ++i)
            if (each.kills[i]) match.Models()[i]->AddKills(each.kills[i]);
        const auto before = Progress::user();
        const float factor = LeaguesManager::DamageMultiply().Current();
        const auto countPossessions = [] { return Progress::game().Alloy + int(Progress::equipments().GetAllElems().size()); };
        const int owned = countPossessions();
        std::vector<int> kills;
        ASSERT_TRUE(play->RunUntil([] { return !Fight::IsGamePlay(); }, 4));
        for (const auto& model : match.Models()) kills.push_back(model->Kills);
        EXPECT_EQ(Progress::user().wins, before.wins + each.isWon);
        EXPECT_EQ(Progress::user().looses, before.looses + !each.isWon);
        EXPECT_EQ(std::exchange(counted, 0), each.isWon);
        EXPECT_EQ(Progress::user().allKills, before.allKills + kills[0]);
        EXPECT_EQ(LeaguesManager::DamageMultiply().Current() > factor, each.isWon);
        EXPECT_EQ(match.GetWinTeam(), match.Models()[each.winner]->Team);
        EXPECT_EQ(PlayerLootController::GetModel().has_value(), each.isWon);
        if (each.isWon) EXPECT_EQ(PlayerLootController::GetModel()->Rewards.size(), 3u);
        EXPECT_EQ(countPossessions() - owned, each.isWon ? PlayerLootController::GetModel()->Won().count : 0) << "the prize is added at once";
        PlayerLootController::Reset();
        const auto after = Progress::user();
        play->Run(5);
        EXPECT_EQ(after.kills, Progress::user().kills);
    }
    counts.End();
}

TEST_F(ArenaMatchTest, TheFinalScoreIsVisibleBeforeTheResults) {
    Begin(2);
    ArenaController& match = Match();
    play->Run(1);
    match.Models().front()->Player->KillCompletely();
    EXPECT_TRUE(play->Find("OwnWreck").IsActive());
    ASSERT_TRUE(play->RunUntil([] { return Fight::IsOver(); }, 4));
    const auto& hud = *Scenes::FindFirst<HUD_Facade>();
    play->Run(1);
    EXPECT_LT(Time::Scale(), 1);
    EXPECT_TRUE(hud.PVP().Object().IsActive());
    EXPECT_FALSE(Scenes::FindObject("OwnWreck")) << "nobody respawns anymore";
    EXPECT_FALSE(hud.ArenaResults()->Object().IsActive());
    play->Run(1);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(hud.PVP().Object().IsActive());
    EXPECT_TRUE(hud.ArenaResults()->Object().IsActive());
}

TEST_F(ArenaMatchTest, TheArrowDoesntCoverTheNumbersBesideTheBars) {
    Begin();
    const auto& models = Match().Models();
    Car_Player& player = *models.front()->Player;
    for (const auto& model : models) model->Player->Rigidbody()->SetKinematic(true);
    BasePlayerModel model(nullptr, player.Team());
    model.SetSlots({std::make_shared<EquipmentSlot>(0, EquipmentType::Bomb, true, EquipmentData{EquipmentType::Bomb, 1, 1})});
    player.ReInitEquipments(model);
    const SceneObject& plate = *player.Object().Find("NamePlate");
    const auto& arrow = ArrowToTarget::Instance()->Arrow();
    for (float yaw = 0; yaw < 360; yaw += 10) {
        for (size_t i = 1; i < models.size(); ++i)
            models[i]->Player->GetTransform().SetPosition(player.Position() + Quat::Euler(0, yaw, 0) * Vec3{0, 0, 12 + 4 * float(i)});
        play->Run(0.6f);
        ASSERT_EQ(arrow.CurState, ArrowSmoothShowHide::State::Showed) << yaw;
        const Vec3 tip = Camera::Main()->WorldToScreen(arrow.GetTransform().Position());
        const float half = 0.02f * float(Renderer::Height()); // of the arrow
        for (const char* name : {"Bomb", "Number", "Kills"}) {
            const Rect area = plate.Find(name)->Get<WorldText>()->AreaOnScreen(*Camera::Main());
            const Vec2 apart{std::max(area.x - tip.x, tip.x - area.x - area.width), std::max(area.y - tip.y, tip.y - area.y - area.height)};
            EXPECT_GT(std::max(apart.x, apart.y), half) << name << ", " << yaw;
        }
    }
}

TEST_F(ArenaMatchTest, NoEffectsOfTheFightRemainOnTheStands) {
    play->Open("2_203"); // at night, with the cars' lights on
    Begin(3);
    ArenaController& match = Match();
    Car_Player& wreck = *match.Models().back()->Player;
    BasePlayerModel model(nullptr, wreck.Team());
    constexpr EquipmentData Drills{EquipmentType::Ram, 4, 1};
    model.SetSlots({std::make_shared<EquipmentSlot>(0, Drills.type, true, Drills)});
    wreck.ReInitEquipments(model);
    play->Run(1.5f); // until the drills have taken the place of another ram
    wreck.KillCompletely();
    match.Models().front()->Player->Shock(5, 0);
    play->Frames(10);
    const auto sparks = [] { return Scenes::FindAll<Car_OnCar_Effect>().size(); };
    EXPECT_EQ(sparks(), 1u);
    const Model* art = match.Models().front()->Player->Object().GetInChildren<CarBodyArt>()->Object().GetInChildren<Model>();
    EXPECT_GT(art->Material().ink.a, 0) << "no bright outline";
    ASSERT_TRUE(play->RunUntil([] { return !Fight::IsGamePlay(); }, 4));
    play->Run(3);
    EXPECT_EQ(sparks(), 0u);
    EXPECT_EQ(art->Material().ink.a, 0) << "bright outline";
    for (const auto* sound : wreck.Object().GetAllInChildren<SoundEmitter>()) EXPECT_FALSE(sound->IsPlaying()) << sound->Event();
    for (const auto& model : match.Models())
        for (const char* light : {"Mark", "Beams"}) EXPECT_FALSE(model->Player->Object().Find(light)->IsActive()) << light;
}

TEST_F(ArenaMatchTest, MatchesTakeTurnsBetweenArenas) {
    std::vector<Vec3> begins;
    for (int wins = 0; wins < 2; ++wins)
        for (int losses = 0; losses < 2; ++losses) {
            Progress::user().wins = wins * 2;
            Progress::user().looses = losses;
            play->Open("2_201");
            begins.push_back(Scenes::FindFirst<TeamsSpawnPoints>()->PointsOf(Teams::Team_1).front().point->GetTransform().Position());
        }
    for (size_t match = 0; match < 3; ++match) EXPECT_NE(begins[match], begins[match + 1]);
    EXPECT_EQ(begins[0], begins[3]) << "three arenas";
}

TEST_F(ArenaMatchTest, BystandersBelongToNoTeam) {
    play->Open("2_205");
    Begin();
    const auto civils = Scenes::FindAll<Car_Civil>();
    EXPECT_EQ(civils.size(), 3u);
    for (const auto* civil : civils) EXPECT_EQ(civil->Team(), Teams::Undefined);
    play->Key("Escape");
    play->Run(0.5f);
    EXPECT_EQ(Scenes::FindFirst<HUD_Pause_v2>()->Object().Find("Title")->Get<Text>()->GetText(), Localizator::ByKey("BRONZE LEAGUE"));
}

TEST_F(ArenaMatchTest, LeavingCountsAsNeitherWinNorLoss) {
    Begin(12);
    play->Run(10.8f); // the time would run out while the jaws of the transition close
    const auto before = Progress::user();
    const float factor = LeaguesManager::DamageMultiply().Current();
    play->Key("Escape");
    play->Run(0.5f);
    play->Press("Leave", 0.5f);
    play->Press("LeaveLevel");
    ASSERT_TRUE(play->RunUntil([] { return Game::CurrentState() == Game::GameState::ArenaLobby; }));
    play->Run(5);
    const auto& now = Progress::user();
    EXPECT_EQ(std::tie(now.wins, now.looses, now.kills, now.allKills), std::tie(before.wins, before.looses, before.kills, before.allKills));
    EXPECT_EQ(LeaguesManager::DamageMultiply().Current(), factor);
}

TEST_F(ArenaMatchTest, LosingTheConnectionLeadsBackToTheMap) {
    Begin(60);
    Servers::Stop();
    const auto before = Progress::user();
    auto& view = *Scenes::FindFirst<NoInternetArenaView>(Scenes::Which::All);
    Network::SetMaxFrameWait(20);
    Input::PressKey("Escape"); // opens the pause window
    ASSERT_TRUE(play->RunUntil([&] { return view.IsShowed(); }));
    Input::ReleaseKey("Escape");
    Network::SetMaxFrameWait(0);
    EXPECT_EQ(Sound::BusVolume("bus:/SFX"), 0);
    play->Run(0.5f);
    EXPECT_FALSE(Pointers::Press("Close")) << "closing the window would leave the player stuck";
    EXPECT_TRUE(Pointers::Reachable(*view.Object().Find("Yes")));
    ASSERT_TRUE(play->RunUntil([] { return Game::CurrentState() == Game::GameState::Map; }, 70));
    EXPECT_GT(Sound::BusVolume("bus:/SFX"), 0);
    EXPECT_EQ(Progress::user().wins + Progress::user().looses, before.wins + before.looses);
}

TEST_F(ArenaMatchTest, AConnectionLostAtTheEndDoesntCoverTheResults) {
    Begin(12);
    play->Run(9.5f);
    Servers::Stop();
    Network::SetMaxFrameWait(20);
    play->Run(8);
    Network::SetMaxFrameWait(0);
    EXPECT_TRUE(Scenes::FindFirst<HUD_NewResultsArena>());
    EXPECT_FALSE(Scenes::FindFirst<NoInternetArenaView>(Scenes::Which::All)->IsShowed());
}

TEST_F(ArenaMatchTest, EscapeGoesOneStepBack) {
    Begin();
    const auto& pause = *Scenes::FindFirst<HUD_Pause_v2>();
    const auto escape = [&] {
        play->Key("Escape");
        play->Run(0.3f);
        return pause.IsShowed();
    };
    EXPECT_TRUE(escape());
    play->Press("ToSettings", 0.3f);
    EXPECT_TRUE(escape());
    EXPECT_FALSE(escape());
    EXPECT_TRUE(escape());
    Scenes::FindFirst<NoInternetArenaView>(Scenes::Which::All)->Show(); // on top of the pause window
    play->Run(0.3f);
    play->Key("Escape"); // leaves the match
    EXPECT_TRUE(play->RunUntil([] { return Game::CurrentState() == Game::GameState::Map; }));
}
