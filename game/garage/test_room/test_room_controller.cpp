#include "game/garage/test_room/test_room_controller.h"

#include "engine/core/text.h"
#include "engine/scene/time.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"
#include "game/actors/car_enemy.h"
#include "game/actors/car_player.h"
#include "game/contracts/items.h"
#include "game/data/config/equipment_tables.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/foundation/localization.h"
#include "game/foundation/pool_v2.h"
#include "game/garage/car_platform.h"
#include "game/services/analytics_manager.h"
#include "game/shell/game.h"
#include "game/shell/scene_parameters.h"
#include "game/shell/screens.h"
#include "game/ui/equipment_views.h"
#include "game/weapons/bomb.h"

COMPONENT(TestRoomController)
COMPONENT(TestRoomMainFolder)

namespace {
constexpr float FallsFrom = 2; // height from which bombs drop, in units
}

// Opening and closing the room

void TestRoomMainFolder::OnFirstFrame() {
    if (!isTest) return;
    auto& parameters = SceneParameters::Instance();
    parameters.TestRoomSelectedGadgetType = forTest_GadgetType;
    parameters.TestRoomSelectedDeviceId = forTest_DeviceID;
    parameters.testRoomSelectedEqupmentTier = forTestEqupmentTier;
    SwitchTo(true);
}
void TestRoomMainFolder::SwitchTo(bool open) {
    if (_room) {
        Screens::Close(*_room->Get<TestRoomController>()); // reveals the screen below
        _room->Destroy();
    }
    _room = open ? Templates::Make("garage/test_room", &GetTransform()) : nullptr;
}

// Setting up the item and its targets

void TestRoomController::OnCreated() {
    const auto& parameters = SceneParameters::Instance();
    _type = parameters.TestRoomSelectedGadgetType;
    _id = parameters.TestRoomSelectedDeviceId;
    _tier = parameters.testRoomSelectedEqupmentTier;
    Screens::Open(*this);
    OpenFight();
    AutoRotate->onChanged.Add(*this, [this](bool on) { on ? RotatorAuto->StartRotate() : RotatorAuto->StopRotate(); });
    _touches->onDraging.Add(*this, [this](Vec2 delta) {
        if (!_around->IsTouchOver()) return;
        AutoRotate->SetOn(false);
        Transform& rig = RotatorAuto->GetTransform();
        rig.SetLocalRotation(rig.LocalRotation() * Quat::Euler(0, -360 * delta.x, 0));
    });
    ParrentBombs->IsSpending = false;
    ParrentBombs->AddBomb(1);
    ParrentBombs->onSpawnBomb.Add(*this, [this](Bomb& bomb) {
        _scriptBomb = &bomb;
        bomb.GetTransform().Translate({0, FallsFrom, 0});
    });
}

void TestRoomController::OnFirstFrame() {
    Progress::Equipments::EquipmentData item;
    item.type = _type;
    item.configElemID = _id;
    item.tier = _tier;
    Item->Insert(EquipmentModel(item));
    if (const auto* row = EquipmentsManager::GetAbstractEquipmentBy(_type, _id)) {
        ItemName->SetText(StringTable::Text(row->Name));
        using Analytics = AnalyticsManager;
        Analytics::LogEvent(Analytics::EventCategoty::testroom, Analytics::EventAction::testroom, ToLower(row->Name));
    }
    Spawn();
}

EquipmentSlots TestRoomController::ChosenSlots() const {
    const auto slot = [this](int slotId, int id) { return std::make_shared<EquipmentSlot>(slotId, _type, true, EquipmentData{_type, id, _tier}); };
    EquipmentSlots slots = {slot(0, _id)};
    const auto* drone = _type == EquipmentType::Drone ? DronsConfig::Instance().GetDron_ID(_id) : nullptr;
    if (drone && drone->GetUpgradeByTier(_tier).StatsMultiplier > 1) slots.push_back(slot(1, 3)); // adds a drone for this one to copy
    return slots;
}

void TestRoomController::Spawn() {
    _isStartedTest = false;
    EndFight();
    PutTargets();
    if (_car) _car->Object().Parent()->Destroy();
    if (_type == EquipmentType::Bomb) {
        ParrentBombs->Apply(ChosenSlots(), Teams::Team_1);
    } else {
        CarPlace->SetPosition((_type == EquipmentType::Ram      ? pointCarForTestRam_Start
                               : _type == EquipmentType::Gadget ? pointCarForTestGadget
                                                                : pointCarForTestGun)
                                  ->Position());
        BasePlayerModel model(std::make_shared<BaseCarData>(0, 0), Teams::Team_1);
        model.SetSlots(ChosenSlots());
        _car = Garage_CarPlatform::CarCreate(0, *CarPlace);
        _car->ReInitEquipments(model);
    }
    if (_type == EquipmentType::Gadget) BeginPlay(); // gadgets start working right away
    ShowButtons();
}

void TestRoomController::PutTargets() {
    _time = 0;
    _actors.clear();
    _poses.clear();
    if (_set) _set->Destroy();
    _set = _type == EquipmentType::Bomb     ? Templates::Make("garage/test_room_bombs", &GetTransform())
           : _type == EquipmentType::Ram    ? Templates::Make("garage/test_room_rams", &GetTransform())
           : _type == EquipmentType::Gadget ? nullptr
                                            : Templates::Make("garage/test_room_guns", &GetTransform());
    if (!_set) return;
    for (auto* actor : _set->GetAllInChildren<IActor>()) _actors.push_back(actor);
    for (auto* enemy : _set->GetAllInChildren<Car_Enemy>()) {
        enemy->Init(false);
        _poses.emplace_back(enemy, enemy->GetTransform().GetPose());
    }
}

void TestRoomController::BringBack() {
    constexpr float Speed = 3, // units per second
        Turn = 3,              // rate at which the remaining angle shrinks, per second
        AtRest = 0.5f;         // units per second; slower cars count as being at rest
    for (const auto& [car, pose] : _poses) {
        if (!car || car->IsDeath() || car->Rigidbody()->Velocity().Length() > AtRest) continue;
        Transform& now = car->GetTransform();
        now.SetPose(
            {MoveTowards(now.Position(), pose.position, Speed * Time::Delta()), Slerp(now.Rotation(), pose.rotation, Clamp01(Turn * Time::Delta()))});
    }
}

void TestRoomController::EndFight() {
    OpenFight();
    PoolV2::FreeAll(); // removes bombs on the ground, shots and flames
}

ActorList TestRoomController::GetActors() const {
    ActorList actors;
    for (const auto& actor : _actors)
        if (actor) actors.push_back(actor.Get());
    return actors;
}
bool TestRoomController::IsTargetLeft() const {
    for (int i = 0; _set && i < _set->GetTransform().ChildCount(); ++i)
        if (EntitiesEnurableHandler::IsValid(_set->GetTransform().Child(i).Get<IActor>())) return true;
    return false;
}

// Running the test

void TestRoomController::StartVisual() {
    _isStartedTest = true;
    BeginPlay();
    if (_type == EquipmentType::Bomb) Start(DropBombs());
    if (_type == EquipmentType::Ram) Start(RamTargets());
    ShowButtons();
}
void TestRoomController::StopVisual() {
    StopRoutines();
    Spawn();
}
void TestRoomController::OnPressRefresh() {
    if (_type != EquipmentType::Ram) return PutTargets();
    StopVisual(); // puts the car back first: it may be where a target has to appear
    StartVisual();
}

Routine TestRoomController::DropBombs() {
    constexpr float WithoutFuse = 2; // seconds until a bomb without a fuse goes off
    for (;;) {
        ParrentBombs->TryUseBomb();
        for (float lies = 0; _scriptBomb && _scriptBomb->IsUsing(); lies += Time::Delta()) {
            if (_scriptBomb->LifeTime <= 0 && lies > WithoutFuse) _scriptBomb->Boom(true);
            co_await NextFrame();
        }
        co_await Seconds(TimeToSpawnBomb);
    }
}

Routine TestRoomController::RamTargets() {
    constexpr float Forward = 10, Back = 2; // units per second
    const auto* row = Gadgets_RamsConfig::Instance().GetRam_ID(_id);
    const float reload = row && !row->Upgrades.empty() ? row->GetUpgradeByTier(_tier).TimeReload : 0; // 0 for rams that shoot
    const Ref<SceneObject> effects = _car->Object().Find("TurboEffects");
    for (;;) {
        while (!IsTargetLeft()) co_await NextFrame();
        effects->SetActive(true);
        co_await Start(DriveTo(pointCarForTestRam_End_NearTarget, Forward));
        co_await Seconds(2.25f); // the car keeps pushing with its turbo
        effects->SetActive(false);
        co_await Seconds(0.25f);
        co_await Start(DriveTo(pointCarForTestRam_Start, Back));
        co_await Seconds(std::max(4.0f, reload));
    }
}
Routine TestRoomController::DriveTo(Ref<Transform> point, float maxSpeed) {
    constexpr float Acceleration = 12;
    for (float speed = 0; CarPlace->Position() != point->Position(); co_await NextFrame()) {
        speed = std::min(maxSpeed, speed + Acceleration * Time::Delta());
        CarPlace->SetPosition(MoveTowards(CarPlace->Position(), point->Position(), speed * Time::Delta()));
    }
}

// Updating the timer and the buttons

void TestRoomController::OnFrame() {
    if (_isStartedTest && IsTargetLeft()) _time += Time::Delta();
    ShowTime();
    BringBack();
}
void TestRoomController::ShowTime() {
    const bool isOver = _time >= maxTimeTesting_Bomb;
    const int time = int(_time * 1000); // milliseconds
    char text[16];
    std::snprintf(text, sizeof text, "%02d:%02d:%03d", time / 60000 % 100, time / 1000 % 60, time % 1000);
    txtTimer->SetText(isOver ? StringTable::Text("TIME IS UP") : text);
    txtTimer->color = isOver ? Color::Hex(0xFF9D8F) : Color::Hex(0xFFD21F);
}
void TestRoomController::ShowButtons() {
    Idle->SetActive(!_isStartedTest && _type != EquipmentType::Gadget);
    Running->SetActive(_isStartedTest);
    txtTimer->Object().SetActive(_type != EquipmentType::Gadget);
}
void TestRoomController::ChangeTimeScale() {
    _timeScaleCount = _timeScaleCount == 4 ? 1 : _timeScaleCount * 2;
    const float pace = 1 / float(_timeScaleCount);
    _pace.Set({.timeScale = pace});
    TextTimeScale->SetText("X" + StringTable::Number(pace));
}
