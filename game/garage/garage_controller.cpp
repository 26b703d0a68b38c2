#include "game/garage/garage_controller.h"

#include "engine/ui/canvas.h"
#include "game/contracts/rewards.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/reconcile.h"
#include "game/data/progress/shop.h"
#include "game/foundation/localization.h"
#include "game/garage/markers.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/shell/scene_parameters.h"
#include "game/shell/screens.h"

COMPONENT(Garage_Controller)

using State = Game::GameState;

namespace {
Ref<Garage_Controller> theGarage;

/// True while a category is open and nothing covers it.
bool IsAtCategory() {
    constexpr State Categories[] = {State::Cars, State::CarsSlots, State::SlotsBoxUnlocking};
    return std::ranges::count(Categories, Game::CurrentState()) > 0 && !Screens::IsSceneCovered();
}
/// True while Settings or Credits is open. When they close, the selected category is opened again.
bool AreCategoriesCovered() {
    return std::ranges::any_of(Game::States(), [](State state) { return state == State::Settings || state == State::Credits; });
}
}

Garage_Controller* Garage_Controller::Instance() { return theGarage.Get(); }

// Entering the garage

void Garage_Controller::OnCreated() {
    theGarage = this;
    LoadScenesLogger::Log(Game::Scenes::Garage);
    Game::currentGameScene = Game::Scenes::Garage;
    UI_TopPane::Instance()->MoveMissionsToLeftPanel();
    _garageObserver = std::make_unique<Garage_Observer>(*UI);
    _garageObserver->Init();
    Screens::Open(*this);
}

void Garage_Controller::OnFirstFrame() {
    Init();
    CarPlatform->TryChangeCar(Progress::game().CurrentCarId); // shows the car before any category is open
    GarageMarkerSystem()->ReInit();
    Start(StartDelayer());
}

void Garage_Controller::Init() {
    for (GarageSection* section : UI->Object().GetAllInChildren<GarageSection>()) _sections.push_back(section);
    UI->GarageCategories->onChanging().Add(*this, &Garage_Controller::OnCategory);
    UI->GarageCategories->Init();

    _touchHandler->onDraging.Add(*this, [this](Vec2 delta) {
        if (UI->SectorTouchOverHandlerForRotateCar->IsTouchOver()) CarPlatform->Rotator().AddTorque({0, delta.x});
    });
    onExitTestRoom().Add(*this, [this] { ShowContent(ContentType::Garage); });

    // Refresh when something changes the saved game
    const auto update = [this] { UpdateVisual(); };
    const auto updateBy = [this](int) { UpdateVisual(); };
    StringTable::onChanged().Add(*this, update); // names depend on the language
    for (const auto& car : Progress::cars().List)
        car->onUpgraded.Add(*this, [this](int) {
            UpdateVisual();
            TopBar()->ReInitResources(true);
        });
    Progress::identifiedGiftBoxesManager().onAddedBox.Add(*this, [this](int) {
        UpdateVisual();
        Start(OfferKeys());
    });
    for (const auto& slot : Progress::slotsBoxUnlockingManager().slots) {
        slot->onUnlockedBox.Add(*this, updateBy);
        slot->onInsertedBox.Add(*this, updateBy);
    }
    Shop()->onPremiumBuy().Add(*this, [this](PremiumShopGoods::Sku) { UpdateVisual(); });
    Shop()->onCommonBuy().Add(*this, update);
    RewardUnboxing()->onHideUnboxing().Add(*this, &Garage_Controller::ReOpenCategory);
    RewardUnboxing()->onTakedLastReward().Add(*this, update);
    PanelOf(State::Settings)->onHide().Add(*this, [this] { // reopens the category, which the credits may have closed
        GameFuncs::Instance().DoActionAfterOneFrame([self = Ref(this)] {
            if (self && Game::CurrentState() == State::Garage) self->ReOpenCategory();
        });
    });
}

Routine Garage_Controller::StartDelayer() {
    using Open = Game::OpenAfterLoadGarage;
    using Lesson = ModifierProgressForTutorial::Pattern;
    const auto isBoxWaiting = [] { return MarkerSystem::CheckMarkerSlotsForBoxes(); };
    const auto isLearned = [](Lesson lesson) { return ModifierProgressForTutorial::IsCompleted(lesson); };
    const auto isHere = [] { return Game::CurrentState() == State::Garage || Game::CurrentState() == State::Cars; };

    // Tutorial lessons come first, if there is something to practice on.
    if (!isLearned(Lesson::Garage_Boxes) && isBoxWaiting()) {
        Press(Categories::Boxes);
        co_await Until([&] { return isLearned(Lesson::Garage_Boxes); });
    }
    if (!isLearned(Lesson::Garage_UpgradeCar) && CarInfoModel(Progress::game().CurrentCarId).IsForLesson()) {
        Press(Categories::Cars);
        co_await Until([&] { return isLearned(Lesson::Garage_UpgradeCar); });
        co_await Until(isHere); // the player may be in the shop
        co_await Seconds(1.5f); // time to look at the result
        co_await Until(isHere);
    }

    auto& parameters = SceneParameters::Instance();
    switch (parameters.openAfterLoadScene_Garage) {
    case Open::Equipments: Press(Categories::Equipment); break;
    case Open::GiftBoxes: Press(Categories::Boxes); break;
    case Open::Cars:
        if (parameters.selectCarAfterLoadGarage < 0) break;
        if (!parameters.isPresentsCar) co_await Seconds(TimeToCars);
        co_await Until(isHere);
        Press(Categories::Cars);
        break;
    default: Press(isBoxWaiting() ? Categories::Boxes : Categories::Cars);
    }
    parameters.openAfterLoadScene_Garage = Open::None;
    const int car = std::exchange(parameters.selectCarAfterLoadGarage, -1);
    if (std::exchange(parameters.isPresentsCar, false) && car >= 0) co_await Start(PresentCar(car));
    if (LoadScenesLogger::Count(Game::Scenes::Garage) == 1) Start(RemindOfOffer());
    Start(OfferKeys());
}

Routine Garage_Controller::RemindOfOffer() {
    co_await Frames(2);
    co_await Until([] { return IsAtCategory() && !IsActiveTutorial(); });
    PremiumShopGoods::Sku offer;
    if (!PremiumShopGoods::TryGetOfferToRemind(offer)) co_return;
    if (const auto running = Progress::premShop().GetItemVisual_SpecOfferByType(offer)) running->isShowedAsNewSpecOffer = true;
    PanelNewSpecOffer()->Show();
    PanelNewSpecOffer()->ReInit(offer);
}

Routine Garage_Controller::OfferKeys() {
    co_await Until([] { return IsAtCategory() && !IsActiveTutorial(); });
    PremiumShopGoods::CheckSpecialOffers_KeysPack();
}

Routine Garage_Controller::PresentCar(int carId) {
    co_await Seconds(1);
    co_await Until(IsAtCategory); // doesn't interrupt what the player has opened
    RewardUnboxing()->GiveAndShowRewardCar(carId);
    co_await Until([] { return Game::CurrentState() != State::Unboxing; });
    co_await Seconds(0.5f);
    if (UI->CarsManager->IsShowed()) UI->CarsManager->SimulatePressCarItem(carId); // unless the player has gone elsewhere
}

// Switching categories

GarageSection* Garage_Controller::SectionOf(Categories category) const {
    for (const auto& section : _sections)
        if (section->OwnCategory() == category) return section.Get();
    return nullptr;
}

void Garage_Controller::OnCategory(Categories category) {
    if (category == Categories::Levels) {
        Game::LoadMapOrCutScene();
        return;
    }
    if (AreCategoriesCovered()) return;
    _selectedCar = Progress::game().CurrentCarId;
    _garageMainCameraAnimator->SetFloat(NameId("ROOM_STATE"), category == Categories::Equipment ? 1 : 0);
    _garageMainCameraAnimator->SetBool("is_BOXES", category == Categories::Boxes);
    UI->CircleFlyingDrones->SwitchTo(category == Categories::Equipment);
    _droneDocks->Object().Find("Parked")->SetActive(category != Categories::Equipment); // while equipment is shown, the drones fly instead
    SectionOf(category)->Open();
    GarageMarkerSystem()->ReInit();
}

void Garage_Controller::ReOpenCategory() {
    const auto category = UI->GarageCategories->Current();
    if (category == Categories::Levels || AreCategoriesCovered()) return; // nothing to reopen, or closing Settings will do that
    const Ref<UIGarageCarItem> shown = UI->CarsManager->GetCurrentSelectedElement();
    const bool isUnchanged = _selectedCar == Progress::game().CurrentCarId; // otherwise the player has a new car to see
    UI->GarageCategories->Panel().Show();
    OnCategory(category);
    if (category == Categories::Cars && shown && isUnchanged) UI->CarsManager->SimulatePressCarItem(shown->CarId);
}

void Garage_Controller::UpdateVisual() {
    GarageMarkerSystem()->ReInit();
    for (const auto& section : _sections) section->Refresh();
}

void Garage_Controller::ShowContent(ContentType type) {
    const bool isTest = type == ContentType::TestRoom;
    UI->Get<Canvas>()->SetEnabled(!isTest);
    TestRoom()->SwitchTo(isTest);
}

// Equipping the car on the stand

void Garage_Controller::ReInitAllEquipments(const IPlayerModel& model) {
    for (const auto type : EnumValues<EquipmentType>())
        if (type != EquipmentType::None) ReInitAllEquipmentsByType(model, type, false);
}
void Garage_Controller::ReInitAllEquipmentsByType(const IPlayerModel& model, EquipmentType type, bool isSwap) {
    if (type == EquipmentType::Bomb) _bombStand->ReInit(model.GetSlotsBy(type));
    if (type == EquipmentType::Drone) _droneDocks->ReInit(model.GetSlotsBy(type));
    auto* car = CarPlatform->CarPlayer();
    if (!car) return;
    if (type == EquipmentType::Ram) _swapping.Stop();
    if (type == EquipmentType::Ram && isSwap) _swapping = Start(SwapRams());
    else ReInitAllEquipmentsByType(*car, model, type);
}
void Garage_Controller::ReInitAllEquipmentsByType(Car_Player& car, const IPlayerModel& model, EquipmentType type) {
    if (type == EquipmentType::Bomb || type == EquipmentType::Drone) return; // these aren't visible on the car
    for (const auto& system : car.Systems())
        if (system && system->Type() == type) system->Apply(model.GetSlotsBy(type), model.Team());
}
Routine Garage_Controller::SwapRams() {
    const Ref<Car_Player> car = CarPlatform->CarPlayer();
    float leaving = 0; // seconds until the old ram is gone
    for (const auto& system : car->Systems())
        if (system && system->Type() == EquipmentType::Ram) leaving = system->TakeOff();
    co_await Seconds(leaving + 0.2f);
    ReInitAllEquipmentsByType(*car, PlayerModelSelectedCar(), EquipmentType::Ram); // the equipment may have changed meanwhile
}

// Overrides of `Screen`

void Garage_Controller::OnTop() { UI->GarageCategories->Panel().Show(); }

void Garage_Controller::OnCovered(Cover cover) {
    if (cover == Cover::Scene) _garageObserver->HideScreens();
}

void Garage_Controller::Back() {
    auto* section = SectionOf(UI->GarageCategories->Current());
    if (section && section->GoBack()) return;
    PanelOf(State::Exit)->Show();
}
