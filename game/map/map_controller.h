#pragma once

#include "game/contracts/game_states.h"
#include "game/map/map_cinematics.h"
#include "game/map/map_planet.h"
#include "game/map/new_content.h"

/// The world map: connects the globe with its screens, from a tap on a level to the start of that level.
class Map_Controller : public Component, public Screen {
public:
    /// Null outside the map.
    static Map_Controller* Instance();

    /// Opens the briefing of a level, or the arena.
    void OnLevelPress(int pack, int level);
    /// Turns the globe to a level, even to a closed one, and opens it as if it had been pressed.
    void GoToLevel(int pack, int level);
    /// Called by the briefing's start button.
    void OnPressLevelPlayFromBreiffing();
    void LoadCurrentPackLevel();

    void OnClickButtonGarage();
    void OnClickButtonCinema();
    void OnClickButtonLaunchPad();
    void OnClickButtonLibrary();
    void OnClickButtonArena();
    void OnClickCenteringToCar();
    /// Turns the globe to the first level of a country.
    void TurnToCountry(int pack);

    /// Selects the level: moves the player's car there and turns the globe to it.
    void DriveTo(int pack, int level);
    /// Turns the globe to the player's car.
    void TurnToCar() const;
    /// Returns the arena if the player's car is there, otherwise null.
    Map_PlaceMarker* ArenaOfCar() const;
    /// If the last level played has been won, opens the next one. Does nothing if the player has turned the globe or chosen a level.
    /// Returns whether a level was opened.
    bool OpenNextLevel();
    /// Returns the level itself if it isn't locked, otherwise the one that the player has to win next on the way there.
    static LevelsConfig::PackAndLevel NextOnTheWayTo(LevelsConfig::PackAndLevel level);
    void OnRoadRepaired(int blockId);
    /// Called when the player has used keys for a level or cleared its road. Moves their car there if the level is open now.
    void OnLevelOpened(int pack, int level);

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Map; }
    std::optional<TopBarParts> BarParts() const override;
    void OnTop() override;
    void OnCovered(Cover) override;
    /// Returns to the garage.
    void Back() override;

    Map_Planet& GetCurrentPlanet() const { return *Planet; }
    int GetCurrentPack() const { return _currentPack; }
    int GetCurrentLevel() const { return _currentLevel; }

    Ref<Map_UI> UI;
    Ref<Map_Planet> Planet;

    FIELDS_OF(Component, UI, Planet, _cinematics, _timeWaitShowingCompleteLevel, _timeToGoToNextLevel)

protected:
    void OnCreated() override;
    void OnFirstFrame() override { Start(Begin()); }

private:
    using Place = Map_PlaceMarker::Place;
    static constexpr float TIME_TO_ACTION_ON_START_ROTATE = 0.5f;

    Routine Begin();
    void BindButtons();
    void FollowBriefing();
    Routine ShowOffers();
    /// Announces one place that has just opened. Returns the announcement, or null if there is none.
    Pane_NewContent* OpenNewContent();
    Routine GoOnFromLastLevel();
    Routine NextLevel_Animation();
    Routine NextLevels_AnimationIfBug();
    Routine CheckContent(int pack, int level);
    void CreatePlayerCarOnMap();
    void AfterTurnTo(Place place, std::function<void()> action);
    /// Whether nothing covers the map and no chosen place is about to open.
    bool IsIdle() const;
    void LoadLevels(int pack, int level);
    void AskForRating();
    static void SubmitScores();

    float _timeWaitShowingCompleteLevel = 1.2f; // seconds
    float _timeToGoToNextLevel = 1.8f;
    int _currentPack = 0, _currentLevel = 0;
    bool _isUntouched = true; ///< false once the player has turned the globe or chosen a level
    RoutineHandle _openingPlace;
    Ref<Map_CarOnMap> _carOnMap;
    Ref<Map_Cinematics> _cinematics;
};
