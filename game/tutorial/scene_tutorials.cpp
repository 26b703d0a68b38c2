#include "game/contracts/rewards.h"
#include "game/data/car_info_model.h"
#include "game/data/progress/boxes.h"
#include "game/data/progress/profile.h"
#include "game/data/progress/reconcile.h"
#include "game/garage/garage_controller.h"
#include "game/garage/markers.h"
#include "game/map/daily_bonus.h"
#include "game/services/analytics_manager.h"
#include "game/shell/game.h"
#include "game/shell/screens.h"
#include "game/tutorial/garage_tutorial.h"
#include "game/tutorial/map_tutorial.h"

COMPONENT(MapTutorial)
COMPONENT(GarageTutorial)

using Lesson = AbstractSceneTutorial::PatternType;

void MapTutorial::OnFirstFrame() {
    if (TryUniqueRunPattern(Lesson::Map_StartLevel_A1)) AnalyticsManager::TryLogEventIfUniqueFA("tutorial_05_level1_start");
}

void GarageTutorial::OnFirstFrame() {
    auto& ui = *Garage_Controller::Instance()->UI;
    ui.CarsManager->onClickCarItem.Add(*this, [this](UIGarageCarItem& item) { CarsManager_onClickCarItem(item.CarId); });
    for (const auto& car : Progress::cars().List) // players who find upgrades by themselves don't need the lesson
        car->onUpgraded.Add(*this, [this](int carId) {
            if (!IsRunning()) CarsManager_onClickCarItem(carId);
        });
    if (RewardUnboxing()) {
        RewardUnboxing()->OnShowUnboxing().Add(*this, [this] { _tutorialUI->Gizmo->Panel().Hide(); });
        RewardUnboxing()->onHideUnboxing().Add(*this, [this] { _tutorialUI->Gizmo->Panel().Show(); });
    }
    _equipmentsFunctionalCategories->onChanging().Add(*this, &GarageTutorial::EquipmentsFunctionalCategories_onChanging);
    ui.GarageCategories->onChanged().Add(*this, &GarageTutorial::GarageCategories_onChanged);
    if (auto* bonus = dynamic_cast<UI_DailyBonus*>(PanelOf(Game::GameState::DailyBonus)))
        bonus->ReInitTutorial = [this, self = Ref<GarageTutorial>(this), bonus = Ref<UI_DailyBonus>(bonus)] {
            if (!self || ModifierProgressForTutorial::IsCompleted(Lesson::Garage_Boxes)) return; // no lesson follows, so the daily rewards stay open
            bonus->Hide();
            GarageCategories_onChanged(Garage_Controller::Instance()->UI->GarageCategories->Current());
        };
}

void GarageTutorial::TryRun(PatternType type, const char* eventName) {
    if (TryUniqueRunPattern(type)) AnalyticsManager::TryLogEventIfUniqueFA(eventName);
}

void GarageTutorial::GarageCategories_onChanged(IGarageCategories::Category category) {
    using Category = IGarageCategories::Category;
    switch (category) {
    case Category::Boxes:
        if (IsRunning() || Progress::identifiedGiftBoxesManager().giftBoxes.empty()) break;
        ModifierProgressForTutorial::Modify(); // empties the box slots, in case the player left this lesson halfway
        Garage_Controller::Instance()->UpdateVisual();
        TryRun(Lesson::Garage_Boxes, "tutorial_09_garage_chest_reward");
        break;
    case Category::Cars: // treats the car on display as if it had been pressed
        if (const auto* item = Garage_Controller::Instance()->UI->CarsManager->GetCurrentSelectedElement()) CarsManager_onClickCarItem(item->CarId);
        break;
    case Category::Equipment:
        BeginWith(MarkerSystem::GetEquipmentsCanEquip(), Lesson::Garage_Equip_Equipment, 0.2f, "tutorial_16_garage_equipment_start");
        break;
    case Category::Levels: break;
    }
}

void GarageTutorial::EquipmentsFunctionalCategories_onChanging(EquipmentsTab tab) {
    if (tab == EquipmentsTab::Merge)
        BeginWith(MarkerSystem::GetUniqueEquipmentsCanMerge(), Lesson::Garage_Merge_Equipment, 0, "tutorial_17_garage_merge_start");
}

void GarageTutorial::BeginWith(const Items& items, PatternType type, float delay, const char* eventName) {
    if (items.empty() || IsRunning() || ModifierProgressForTutorial::IsCompleted(type)) return;
    _tutorialUI->Shade->ShowShade();
    Start(Begin(items.front()->type, type, delay, eventName));
}

Routine GarageTutorial::Begin(UIEquipmentsInventory::FilterType filter, PatternType type, float delay, const char* eventName) {
    co_await RealSeconds(delay);
    if (IsRunning()) co_return;
    _tutorialUI->Shade->HideShade(); // if the lesson starts, it shows its own backdrop
    _equipmentsInventory->ChangeFilter(filter);
    TryRun(type, eventName);
}

void GarageTutorial::CarsManager_onClickCarItem(int carId) {
    const auto saved = Progress::tutorial().FindBy(Lesson::Garage_UpgradeCar);
    if (!saved || saved->isComplete) return;
    if (Progress::cars().IsWasUpgradedAnyCars()) saved->Complete();
    else Start(TeachUpgrade(carId));
}

Routine GarageTutorial::TeachUpgrade(int carId) {
    co_await NextFrame();
    const auto state = Game::CurrentState();
    if (state == Game::GameState::PremiumShop || state == Game::GameState::Unboxing) co_return;
    if (CarInfoModel(carId).IsForLesson()) TryRun(Lesson::Garage_UpgradeCar, "tutorial_10_garage_car_upgrade");
}
