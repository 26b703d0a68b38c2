#pragma once

#include "game/contracts/game_states.h"
#include "game/map/map_cinematics.h"
#include "game/map/map_planet.h"
#include "game/map/new_content.h"

/// The world map: brings the globe and its screens together and leads from a tap on a level into that level.
class Map_Controller : public Component, public Screen {
public:
    /// Null outside the map.
    static Map_Controller* Instance();

    /// The briefing of a level, or the arena.
    void OnLevelPress(int pack, int level);
    /// The same for whom the game leads there: the globe turns also to a closed one.
    void LeadTo(int pack, int level);
    /// The briefing's start button.
    void OnPressLevelPlayFromBreiffing();
    void LoadCurrentPackLevel();

    void OnClickButtonGarage();
    void OnClickButtonCinema();
    void OnClickButtonLaunchPad();
    void OnClickButtonLibrary();
    void OnClickButtonArena();
    void OnClickCenteringToCar();
    /// To its first level.
    void TurnToCountry(int pack);

    /// The level is the player's from now on: his car drives there, and the globe turns to it.
    void DriveTo(int pack, int level);
    /// Back to where his car stands.
    void TurnToCar() const;
    /// The arena while the car stands there; null elsewhere.
    Map_PlaceMarker* ArenaOfCar() const;
    /// To the level after the last one, once that is won. Not for a player who has looked around: he chooses himself.
    bool GoOn();
    void OnRoadRepaired(int blockId);
    /// What kept it closed is gone.
    void OnLevelOpened(int pack, int level);

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Map; }
    std::optional<TopBarParts> BarParts() const override;
    void OnTop() override;
    void MakeRoom(Cover) override;
    /// The map is the middle of the house: it leads to the garage.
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
    /// Announces one place that is new to the player; null when there is none.
    Pane_NewContent* OpenNewContent();
    Routine GoOnFromLastLevel();
    Routine NextLevel_Animation();
    Routine NextLevels_AnimationIfBug();
    Routine CheckContent(int pack, int level);
    void CreatePlayerCarOnMap();
    void AfterTurnTo(Place place, std::function<void()> action);
    /// Nothing lies above the map, and no place that was chosen opens in a moment.
    bool IsFree() const;
    void LoadLevels(int pack, int level);
    void AskForRating();
    static void SubmitScores();

    float _timeWaitShowingCompleteLevel = 1.2f; // seconds
    float _timeToGoToNextLevel = 1.8f;
    int _currentPack = 0, _currentLevel = 0;
    bool _isLed = true; ///< the player hasn't turned the globe or chosen a level himself
    RoutineHandle _placeOpens;
    Ref<Map_CarOnMap> _carOnMap;
    Ref<Map_Cinematics> _cinematics;
};
