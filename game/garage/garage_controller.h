#pragma once

#include "game/garage/car_platform.h"
#include "game/garage/equipment_stands.h"
#include "game/garage/garage_observer.h"
#include "game/garage/garage_screen.h"

#include <memory>

/// The garage: opens the category that the player came for, switches between categories, and puts the player's cars on the
/// stand. The logic of a category is in its section.
///
/// How to add:
/// - a category: a `GarageSection` with its panels, in a template of its own that the scene includes below its canvas;
/// - panels that hide each other: members of `Garage_UI`, named like their objects, and rules in `Garage_Observer`;
/// - badges: entries in the scene's `GarageUIMarkersController`.
///
/// The presentation of rewards and the test room have templates of their own, which come before this in the scene. Use
/// `RewardUnboxing()` and `TestRoom()` to reach them.
class Garage_Controller : public Component, public Screen {
public:
    CLASS_ENUM(ContentType, Garage, TestRoom)
    using Categories = GarageCategoriesV3::Categories;

    /// Null outside the garage.
    static Garage_Controller* Instance();

    /// Shows the garage, or the test room with the item chosen before (`SceneParameters::TestRoomSelectedGadgetType` and so on).
    void ShowContent(ContentType type);
    /// Opens a category, as if the player had pressed its button.
    void Press(Categories category) const { UI->GarageCategories->Press(category); }
    /// Refreshes the badges and all panels. Call after something was won, bought or upgraded.
    void UpdateVisual();

    /// Mounts the model's equipment on the car on the stand.
    void ReInitAllEquipments(const IPlayerModel& model);
    /// Mounts only the equipment of that type. With `isSwap`, the player sees the old ram come off before the new one appears.
    void ReInitAllEquipmentsByType(const IPlayerModel& model, EquipmentType type, bool isSwap);
    /// Mounts the equipment of that type on any car on display.
    static void ReInitAllEquipmentsByType(Car_Player& car, const IPlayerModel& model, EquipmentType type);

    static std::shared_ptr<Progress::Cars::Car> ProgressSelectedCar() { return Progress::cars().GetCurrentCar(); }
    static ProgressPlayerModel PlayerModelSelectedCar() { return {Teams::Team_1, *ProgressSelectedCar(), Progress::equipments()}; }

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Garage; }
    std::optional<TopBarParts> BarParts() const override { return GarageScreen::Parts; }
    void OnTop() override;
    void OnCovered(Cover) override;
    /// Closes the current category's pop-up if one is open; otherwise asks whether to quit the game or to go to the map.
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
    /// Presents a car that was won elsewhere.
    Routine PresentCar(int carId);
    Routine RemindOfOffer();
    /// Offers keys to players with many boxes.
    Routine OfferKeys();

    float TimeToCars = 0.3f; // seconds before the cars are shown, if the player came for one of them
    Ref<Animator> _garageMainCameraAnimator;
    Ref<EquipmentStands> _bombStand, _droneDocks;
    Ref<TouchHandler> _touchHandler;

    std::vector<Ref<GarageSection>> _sections;
    std::unique_ptr<Garage_Observer> _garageObserver;
    RoutineHandle _swapping;
    int _selectedCar = -1; // the car that was selected when the current category opened
};
