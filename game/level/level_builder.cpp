#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/collider.h"
#include "engine/store/json_document.h"
#include "game/actors/car_civil.h"
#include "game/actors/car_enemy.h"
#include "game/ai/car_train_drive_handler.h"
#include "game/contracts/cinematics.h"
#include "game/contracts/layers.h"
#include "game/data/config/cars.h"
#include "game/data/config/enemies.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/level_name.h"
#include "game/data/config/levels.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/level/check_points.h"
#include "game/level/ford.h"
#include "game/level/missions/mission.h"
#include "game/level/object_placer.h"
#include "game/level/secret_place.h"
#include "game/level/spawn_points.h"
#include "game/level/traps/damage_zones.h"
#include "game/level/way_back.h"
#include "game/places/place_builder.h"
#include "game/services/addressables_wrapper.h"

#include <random>

/// Builds the scenes of all levels. Each is named after its pack and its number: "1_4" is the fourth level of the first pack. The
/// level's row in levels.json sets its environment, its lighting and the objects in it.
namespace {
using Places::Child, Places::Use;

const JsonDocument* FindRow(const std::string& name) {
    const auto& tables = LevelLayout::Tables();
    if (const auto rows = tables.find("levels"); rows != tables.end())
        for (const auto& row : *rows)
            if (row.is_object() && row.contains("id") && row["id"] == name) return &row;
    return nullptr;
}

/// Returns the arena of the next match. Matches of a league take turns between its own arena and those listed in `also`.
const JsonDocument* TakeTurn(const JsonDocument& row) {
    const auto others = row.value("also", std::vector<std::string>());
    const Progress::User& user = Progress::user();
    const size_t turn = size_t(std::max(0, user.wins + user.looses)) % (others.size() + 1);
    return turn == 0 ? &row : FindRow(others[turn - 1]);
}

/// Adds the deadly water. The `Warning` colliders don't stop cars; they only keep computer drivers away.
void BuildPits(SceneObject& root, const LevelLayout& layout) {
    for (const auto& pit : layout.Pits()) {
        std::vector<Vec3> corners;
        for (const Vec3 point : pit.outline)
            for (const float height : {0.0f, 0.3f}) corners.push_back(point + Vec3::Up() * height);
        SceneObject& water = Child(root, "Water");
        auto& trigger = water.Add<HullCollider>();
        trigger.SetPoints(corners);
        trigger.SetTrigger(true);
        water.Add<DeadTrigger>().PointPosPlayerAfterRevive = &Child(water, "Revive", pit.revive.position, pit.revive.Rotation()).GetTransform();
        SceneObject& warning = Child(water, "Warning");
        warning.SetLayer(Layers::ObjectOff);
        for (Vec3& corner : corners) corner.y *= 3;
        warning.Add<HullCollider>().SetPoints(corners);
    }
}

/// Lets cars splash through rivers, which are curves in the layout. Polygons of water are left out, since they're behind walls.
void BuildFord(SceneObject& root, const LevelLayout& layout) {
    std::vector<LevelLayout::Region> rivers;
    std::ranges::copy_if(layout.ground, std::back_inserter(rivers), [](const auto& region) { return region.kind == "water" && !region.isArea; });
    if (!rivers.empty()) Child(root, "Ford").Add<Ford>().water = std::move(rivers);
}

/// Adds springboards on the road, other traps beside it, and guns and billboards along its edge.
void BuildTraps(SceneObject& root, const LevelLayout& layout, const JsonDocument& row, unsigned seed) {
    SceneObject& traps = Child(root, "Traps");
    auto trapSpots = layout.Spots("traps");
    std::mt19937 shuffle(seed);
    std::ranges::shuffle(trapSpots, shuffle);
    for (const std::string& name : row.value("traps", std::vector<std::string>())) {
        if (name == "springboard")
            for (const auto& spot : layout.Spots("boosts")) Use(traps, "traps/springboard", spot);
        else if (!trapSpots.empty()) {
            Use(traps, ("traps/" + name).c_str(), trapSpots.back());
            trapSpots.pop_back();
        }
    }
    const int guns = row.value("turrets", 0);
    const auto spots = layout.Spots("spots");
    int post = 0;
    for (const auto& mount : layout.Spots("posts")) {
        const auto isNear = [&](const LevelLayout::Spot& spot) { return Distance(spot.position, mount.position) < 2.6f; };
        if (post++ < guns) Use(traps, "things/alien_turret", mount);
        else if (layout.style->billboards && std::ranges::none_of(spots, isNear))
            Use(traps, "stat_billboard_02", {mount.position, 55}); // facing the camera
    }
}

/// Adds the track for all trains, and the train that some levels have from the start.
void BuildTrack(SceneObject& root, const LevelLayout& layout, bool hasTrain) {
    const auto rails = layout.Rails();
    if (rails.size() < 4) return;
    SceneObject& track = Child(root, "Track");
    std::vector<Ref<Transform>> points;
    for (const auto& spot : rails) points.push_back(&Child(track, "Point", spot.position).GetTransform());
    auto& path = track.Add<SmoothWayMono>();
    path.SetPoints(std::move(points));
    track.Add<CarTrainDriveHandler>()._smoothWayMono = &path;
    if (hasTrain) Use(root, "cars/train", rails.front());
}

/// Adds the invaders that are in the level before the first wave. If `onWatch` is true, they stand guard all along the route.
/// Otherwise they wait in front of the player's starting position, and hunt only the player.
void BuildGuards(SceneObject& kit, const LevelLayout& layout, const JsonDocument& row, const LevelsConfig::LevelClass& level, bool onWatch) {
    const auto start = layout.Start();
    const Vec3 ahead = start.position + start.Rotation() * Vec3{0, 0, 15};
    auto spots = layout.Route(row.value("route", "main"));
    std::erase_if(spots, [&](const auto& spot) { return Distance(spot.position, start.position) < 11; });
    const size_t count = std::min(row.value("guards", size_t(0)), spots.size());
    for (auto& spot : spots) spot.yaw += 180; // facing oncoming cars
    if (!onWatch) std::ranges::stable_sort(spots, {}, [&](const auto& spot) { return Distance(spot.position, ahead); });
    for (size_t i = 0; i < count; ++i) {
        const auto& kinds = level.Waves.at(0).Enemies;
        const std::string kind = "enemies/" + EnumName(kinds[i % kinds.size()].Type);
        auto& guard = *Use(kit, kind.c_str(), spots[onWatch ? i * spots.size() / count : i]).Get<Car_Enemy>();
        if (onWatch) guard._driveType = AbstractDrive::Type::none;
        else guard._targetsTypes = {ActorType::Player};
        guard.Object().SetActive(true);
    }
}

/// Adds turbo pickups along the route, halfway between its points, since gates may be at the points.
void BuildTurbo(SceneObject& kit, const LevelLayout& layout, const JsonDocument& row) {
    const auto route = layout.Route(row.value("route", "main"));
    const size_t count = std::min(row.value("turbo", size_t(0)), route.size());
    for (size_t i = 0; i < count; ++i) {
        const size_t at = i * route.size() / count;
        const Vec3 position = (route[at].position + route[(at + 1) % route.size()].position) * 0.5f;
        if (Distance(position, layout.Start().position) > 3) Use(kit, "bonuses/turbo", {position}); // or it would be collected before the start
    }
}

/// Returns the enemy that hatches from a caught civilian car: the most common one of the level's pack.
Pool::Enemy FindHatchling(const JsonDocument& row) {
    return ParseEnum<Pool::Enemy>(Format("enemy_0{}_01", row.value("id", std::string("1")).front())).value_or(Pool::Enemy::enemy_01_01);
}

std::vector<Ref<Car_Civil>> BuildBystanders(SceneObject& kit, const LevelLayout& layout, const JsonDocument& row) {
    std::vector<Ref<Car_Civil>> made;
    const auto spots = layout.Spots("civils");
    for (int i = 0; i < row.value("civils", 0) && i < int(spots.size()); ++i) {
        const LevelLayout::Spot& spot = spots[size_t(i)];
        SceneObject& civil = Use(kit, Format("cars/civil_{}", i % 3 + 1).c_str(), {spot.position + Vec3{0, 0.1f, 0}, spot.yaw});
        made.push_back(civil.Get<Car_Civil>());
        made.back()->CocoonTranformToEnemyType = FindHatchling(row);
    }
    return made;
}

/// Adds everything that a campaign level needs besides its environment: portals, the mission's objects, pickups, civilians and
/// guards.
void BuildKit(SceneObject& root, const LevelLayout& layout, const JsonDocument& row, const LevelsConfig::LevelClass& level, unsigned seed) {
    SceneObject& kit = Child(root, "Kit");
    ObjectPlacer placer(kit, layout, row, seed);
    Child(kit, "Start", placer.start.position, placer.start.Rotation()).Add<PlayerStartPoint>();
    Child(kit, "CheckPointsController").Add<CheckPointsController>();
    int number = 0;
    for (const auto& spot : layout.Spots("spawn")) Use(kit, "level/portal", spot).Get<SpawnEnemyPoint>()->PointIndex = ++number;

    const auto mission = Mission::Make(level.LevelMission);
    mission->Build(placer);
    for (const char* stand : {"bonuses/stand_health", "bonuses/stand_turbo", "bonuses/stand_bombs"}) placer.Put(stand);
    if (level.RocketPartID != -1) placer.PutFarFrom({placer.start.position}, "things/rocket_part");
    for (int spare = 0; spare < 4; ++spare) placer.Put("bonuses/ruby");
    BuildTurbo(kit, layout, row);

    if (const auto heap = row.find("heap"); heap != row.end()) Use(kit, "things/scrap_heap", {{heap->at(0), 0, heap->at(1)}});
    for (const auto& spot : layout.Spots("boxes3")) Use(kit, "level/gift_place", spot);
    if (row.value("lesson", false)) {
        SceneObject& lesson = Use(kit, "level/lesson", {});
        ObjectPlacer(*lesson.Find("Gates"), layout, row, seed).PutGates("level/lesson_gate", 3);
    }
    BuildBystanders(kit, layout, row);
    BuildGuards(kit, layout, row, level, mission->HasGuardsAlongRoute());
}

std::string FilmPath(const std::string& film) { return "cinematics/" + film; }
void AddCinematic(SceneObject& root, const std::string& film, Vec3 position, int pack, int number) {
    Use(root, FilmPath(film).c_str(), {position}).Get<ILevelCinematic>()->SetLevel(pack, number);
}
/// Adds the level's cut scenes that the player hasn't seen yet.
void BuildCinematics(SceneObject& root, const LevelsConfig::LevelClass& level, int pack, int number) {
    const auto add = [&](const std::string& film, Vec3 position) { AddCinematic(root, film, position, pack, number); };
    const auto isKnown = [](const std::string& film) {
        const SceneObject* original = Templates::Find(FilmPath(film));
        return original && original->Get<ILevelCinematic>()->HasBeenSeen();
    };
    if (level.Begin && !isKnown(level.Begin->name)) add(level.Begin->name, level.Begin->position);
    if (const auto saved = Progress::levels().GetLevel(pack, number); !level.IsBossLevel() || !saved || saved->IsKilledBoss) return;
    const auto* boss = EnemiesConfig::Instance().GetEnemyByType(level.LevelMission.BossType);
    for (const char* part : {"intro", "defeat"})
        if (boss) add(Format("boss_{}_{}", boss->bossIndex, part), level.BossPlace);
    if (CarsData::Instance().GetCarUnlockedByKillBoss(pack, number)) add("freed", level.BossPlace);
}

/// Builds a cut scene that the player watches again in the cinema, in the environment of its level. It is loaded on top of the map, so
/// it is placed far away from the globe.
void BuildReplay(SceneObject& root, const LevelLayout& layout, const JsonDocument& row, const LevelsConfig::Replay& replay) {
    const auto [pack, number, isSoon] = replay.level;
    Places::Build(root, layout, row.at("light"));
    AddCinematic(root, replay.film, LevelsConfig::Instance().GetLevelInfo(pack, number)->BossPlace, pack, number);
    root.GetTransform().SetLocalPosition({600, 0, 0});
}

/// Adds the triggers and rubies of the secret lane. Once the player has found the lane, later runs are built without it.
void BuildSecretPlace(SceneObject& root, const LevelLayout& layout) {
    const LevelLayout::SecretLane lane = layout.Secret();
    SceneObject& secret = Child(root, "SecretPlace");
    auto& controller = secret.Add<SecretPlace_Controller>();
    const auto addTrigger = [&](const LevelLayout::Spot& spot) {
        SceneObject& object = Child(secret, "Volume", spot.position + Vec3{0, 1, 0}, spot.Rotation());
        auto& trigger = object.Add<BoxCollider>();
        trigger.SetSize({lane.width, 2, 1});
        trigger.SetTrigger(true);
        return Ref<SecretPlace_Trigger>(&object.Add<SecretPlace_Trigger>());
    };
    LevelLayout::Spot farEnter = lane.exits.back();
    farEnter.position -= farEnter.Rotation() * Vec3{0, 0, Distance(lane.enter.position, lane.exits.front().position)};
    for (const auto& enter : {lane.enter, farEnter}) controller.EnterTriggers.push_back(addTrigger(enter));
    for (const auto& exit : lane.exits) controller.ExitTriggers.push_back(addTrigger(exit));
    for (const auto& spot : lane.prizes) Use(secret, "bonuses/ruby", spot);
}

void BuildArena(SceneObject& root, const LevelLayout& layout, const JsonDocument& row) {
    SceneObject& kit = Child(root, "Kit");
    auto& points = kit.Add<TeamsSpawnPoints>();
    const auto teams = layout.Spots("teams");
    for (size_t i = 0; i < teams.size() && i < 4; ++i) {
        auto& point = Child(kit, Format("Team{}", i + 1), teams[i].position + Vec3{0, 0.1f, 0}, teams[i].Rotation()).Add<PlayerStartPoint>();
        points._teamsPoints._keyValuePairs.push_back({Teams(i + 1), {{&point}}});
    }
    const auto stands = layout.Spots("stands");
    for (size_t i = 0; i < stands.size(); ++i) {
        SceneObject& stand = Use(kit, i < 4 ? "bonuses/stand_health" : i < 8 ? "bonuses/stand_turbo" : "bonuses/stand_bombs", stands[i]);
        Use(stand, "bonuses/lamps", stands[i]);
    }
    for (const auto& civil : BuildBystanders(kit, layout, row)) civil->SetTeam(Teams::Undefined); // in a match, their usual team belongs to a player
}

/// Reads the layout of a level. If its file is corrupt, returns nothing and deletes the file, so that it's downloaded again.
std::optional<LevelLayout> ReadLayout(const JsonDocument& row) {
    const std::string name = row.at("layout");
    try {
        return LevelLayout(row);
    } catch (const std::exception& error) {
        Log::Error("The place {} is damaged: {}", name, error.what());
        AddressablesWrapper::DeleteLayout(name);
        return std::nullopt;
    }
}

bool Provide(const std::string& scene, std::vector<std::unique_ptr<SceneObject>>& roots, bool checkOnly) {
    const auto* levels = LevelsConfig::Find();
    if (!levels) return false; // the first scene reports that the table is missing
    const auto& replays = levels->Replays;
    const auto replay = replays.find(scene);
    const std::string name = replay == replays.end() ? scene : LevelName::Of(replay->second.level.Pack, replay->second.level.Level);
    const JsonDocument* row = FindRow(name);
    if (row) row = TakeTurn(*row);
    if (!row || !AddressablesWrapper::FindLayout(row->at("layout"))) return false; // some environments have to be downloaded first
    std::optional<LevelLayout> read = ReadLayout(*row);
    if (!read || checkOnly) return read.has_value();
    LevelLayout& layout = *read;
    const auto [pack, number] = LevelName::Parse(name).value();
    const auto saved = Progress::levels().GetLevel(pack, number);
    const bool hasSecret = row->value("secret", false) && saved && !saved->IsSecretComplete;
    if (hasSecret) layout.OpenSecret();
    auto root = Scenes::MakeRoot("Level");
    if (replay != replays.end()) {
        BuildReplay(*root, layout, *row, replay->second);
        roots.push_back(std::move(root));
        return true;
    }
    Places::Build(*root, layout, row->at("light"));
    BuildPits(*root, layout);
    BuildFord(*root, layout);
    Child(*root, "WayBack").Add<WayBack>().walls = layout.walls;
    constexpr int Variants = 3; // arrangements of a campaign level's objects; each start picks one at random
    const bool isArena = row->value("type", "Level") == "Arena";
    const unsigned seed = row->value("seed", 1u) + (isArena ? 0 : 1000 * unsigned(Random::Range(0, Variants)));
    BuildTraps(*root, layout, *row, seed);
    BuildTrack(*root, layout, row->contains("train"));
    if (isArena) BuildArena(*root, layout, *row);
    else if (const auto* level = LevelsConfig::Instance().GetLevelInfo(pack, number)) {
        BuildKit(*root, layout, *row, *level, seed);
        BuildCinematics(*root, *level, pack, number);
    }
    if (hasSecret) BuildSecretPlace(*root, layout);
    root->Add<NavigationMesh>();
    roots.push_back(std::move(root));
    return true;
}
const bool provides = Scenes::AddProvider(Provide);
}
