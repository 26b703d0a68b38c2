#include "game/level/test_level.h"

#include "engine/core/text.h"
#include "game/ai/drives.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/data/player_models.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/level/camera_controller.h"
#include "game/level/factories.h"
#include "game/level/spawn_points.h"
#include "game/shell/game.h"

COMPONENT(TestLevel)

void TestLevel::OnFirstFrame() {
    if (!place.empty()) Scenes::Load(place, LoadMode::Additive);
    Start(Begin());
}

Car_Player* TestLevel::Place(const ICarData& data, Teams team, const PlayerStartPoint& point) {
    Car_Player* car = PlayersFactory->Create(data, team);
    if (!car) return nullptr;
    car->GetTransform().SetPose(point.GetTransform().GetPose());
    car->Init();
    car->SetOnGround(true);
    car->isCanTakeDmg = true;
    return car;
}

EquipmentSlots TestLevel::MakeSlots() const {
    EquipmentSlots slots;
    for (const EquipmentData& item : items) {
        const auto before = std::ranges::count(slots, item.type, [](const auto& slot) { return slot->EquipmentData.type; });
        slots.push_back(std::make_shared<EquipmentSlot>(int(before), item.type, true, item));
    }
    return slots;
}
void TestLevel::Equip(std::vector<EquipmentData> with) {
    items = std::move(with);
    for (Car_Player* car : {_player.Get(), _bot.Get()}) {
        if (!car) continue;
        BasePlayerModel model(nullptr, car->Team());
        model.SetSlots(MakeSlots());
        car->ReInitEquipments(model);
    }
}

void TestLevel::LetDrive(Car_Player& car) {
    if (auto driver = CarBehaviourTree::MakeRunner(1, {{&car}, nullptr})) _drivers.push_back(std::move(driver));
}
void TestLevel::OnStep() {
    if (!Fight::IsGamePlay()) return;
    for (const auto& driver : _drivers) driver->Update();
}
std::vector<IBonus*> TestLevel::GetBonuses() const {
    std::vector<IBonus*> bonuses;
    for (const auto& bonus : _bonuses)
        if (bonus) bonuses.push_back(bonus.Get());
    return bonuses;
}

Routine TestLevel::Begin() {
    Game::OnStateChange(Game::GameState::Level);
    TeamsSpawnPoints* points = nullptr;
    while (!(points = Scenes::FindFirst<TeamsSpawnPoints>())) co_await NextFrame();

    for (auto* bonus : Scenes::FindAll<CollectibleObject>(Scenes::Which::All)) _bonuses.push_back(bonus);
    const auto addCar = [&](const ICarData& data, Teams team) {
        const auto at = points->PointsOf(team);
        return at.empty() || !at.front().point ? nullptr : Place(data, team, *at.front().point);
    };
    _bot = addCar(BaseCarData(14, 2), Teams::Team_2);
    if (_bot) LetDrive(*_bot);
    Equip(std::move(items));
    const auto saved = Progress::cars().GetCurrentCar();
    if (saved) _player = addCar(ProgressCarData(*saved), Teams::Team_1);
    if (_player) {
        _player->ReInitEquipments(ProgressPlayerModel(Teams::Team_1, *saved, Progress::equipments()));
        _keyboardCarController = std::make_unique<KeyboardCarController>(*_player);
        _keyboardCarController->Run();
        if (_cameraControllerSystem) _cameraControllerSystem->SetTrackObject(*_player);
    }

    AliensFactory->Init({}, _player.Get());
    // The invaders start in rows at the two free corners.
    const auto corner = [&](int i) {
        const auto at = points->PointsOf(i % 2 ? Teams::Team_4 : Teams::Team_3);
        return at.empty() || !at.front().point ? Pose{} : at.front().point->GetTransform().GetPose();
    };
    for (int i = 0; i < int(enemies.size()); ++i) {
        const Pose from = corner(i);
        const Vec3 side = from.rotation * Vec3{float(i / 2 % 5 - 2) * 2.5f, 0, -float(i / 10) * 3};
        if (auto* enemy = AliensFactory->CreateEnemyByType(enemies[size_t(i)], from.position + side, from.rotation)) enemy->SetTeam(Teams::Team_3);
    }
    std::vector<Car_Civil*> traffic;
    for (int i = 0; i < civils; ++i)
        if (auto* object = Templates::Make(Format("cars/civil_{}", i % 3 + 1))) {
            object->GetTransform().SetPosition({float(i % 4) * 4 - 6, 0.1f, float(i / 4) * 5 + 6});
            traffic.push_back(object->Get<Car_Civil>());
        }
    CivilFactory->InitCivils(traffic);
    BeginPlay();
}
