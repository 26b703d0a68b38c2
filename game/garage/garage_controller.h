#pragma once

#include "game/garage/car_platform.h"
#include "game/garage/equipment_stands.h"
#include "game/garage/garage_observer.h"
#include "game/garage/garage_screen.h"

#include <memory>

/// The garage: opens the category that the player came for, leads from one to the next, and puts the player's cars on the
/// stand. What a category does stands in its section.
///
/// How others join:
/// - a category: a `GarageSection` with its panels, in a template of its own that the scene takes in below its canvas;
/// - lists that keep out of each other's way: their lines in `Garage_UI`, by the names of their objects, and in `Garage_Observer`;
/// - badges: their lines in the scene's `GarageUIMarkersController`;
/// - the presentation of rewards and the test room: their templates stand in the scene before this, and are reached by
///   `RewardUnboxing()` and `TestRoom()`.
class Garage_Controller : public Component, public Screen {
public:
    CLASS_ENUM(ContentType, Garage, TestRoom)
    using Categories = GarageCategoriesV3::Categories;

    /// Null outside the garage.
    static Garage_Controller* Instance();

    /// The room with the car, or the one in which an item is tried out (chosen before: `Game::TestRoomSelectedGadgetType` and so on).
    void ShowContent(ContentType type);
    /// As if the player had pressed its button.
    void Press(Categories category) const { UI->GarageCategories->Press(category); }
    /// Badges and all panels, after something was won, bought or upgraded.
    void UpdateVisual();

    /// Mounts what the model carries, on the car on the stand.
    void ReInitAllEquipments(const IPlayerModel& model);
    /// `isSwap`: a ram is seen to leave before the next one comes.
    void ReInitAllEquipmentsByType(const IPlayerModel& model, EquipmentType type, bool isSwap);
    /// On any car that is on display.
    static void ReInitAllEquipmentsByType(Car_Player& car, const IPlayerModel& model, EquipmentType type);

    static std::shared_ptr<Progress::Cars::Car> ProgressSelectedCar() { return Progress::cars().GetCurrentCar(); }
    static ProgressPlayerModel PlayerModelSelectedCar() { return {Teams::Team_1, *ProgressSelectedCar(), Progress::equipments()}; }

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Garage; }
    std::optional<TopBarParts> BarParts() const override { return GarageScreen::Parts; }
    void OnTop() override;
    void MakeRoom(Cover) override;
    /// Closes a window of the category that is open, or asks whether to leave.
    void Back() override;

    Ref<Garage_UI> UI;
    Ref<Garage_CarPlatform> CarPlatform;

    FIELDS_OF(Component, UI, CarPlatform, TimeToCars, _garageMainCameraAnimator, _touchHandler, _bombStand, _droneDocks)

protected:
    void OnCreated() override;
    void OnFirstFrame() override;

private:
    void Init();
    GarageSection* SectionOf(Categories category) const;
    void OnCategory(Categories category);
    void ReOpenCategory();
    Routine StartDelayer();
    Routine SwapRams();
    /// A car that was won elsewhere.
    Routine PresentCar(int carId);
    Routine RemindOfOffer();
    /// To whom many boxes wait.
    Routine OfferKeys();

    float TimeToCars = 0.3f; // seconds
    Ref<Animator> _garageMainCameraAnimator;
    Ref<EquipmentStands> _bombStand, _droneDocks;
    Ref<TouchHandler> _touchHandler;

    std::vector<Ref<GarageSection>> _sections;
    std::unique_ptr<Garage_Observer> _garageObserver;
    RoutineHandle _swapping;
};
