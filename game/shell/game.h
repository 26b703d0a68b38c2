#pragma once

#include "engine/core/date_time.h"
#include "engine/scene/scenes.h"
#include "game/contracts/enum_forwards.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/users.h"
#include "game/foundation/instances.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

/// The persistent object behind all scenes: knows the open screens, the current scene, and the date and time.
class Game : public Component {
public:
    using Scenes = Contracts::Game::Scenes;
    using GameState = Contracts::Game::GameState;
    using OpenAfterLoadGarage = Contracts::Game::OpenAfterLoadGarage;
    using OpenAfterLoadMap = Contracts::Game::OpenAfterLoadMap;
    using GarageState = Contracts::Game::GarageState;

    /// A car of the catalog with its equipment slots.
    struct Car : Tracked {
        struct Slot {
            bool isNeedAnimatingUnlock = false; ///< set when the slot is unlocked, cleared when the garage has shown it
        };
        int id = 0;
        std::vector<std::pair<EquipmentType, std::vector<Slot>>> slots;
        std::vector<Slot>& GetSlotsBy(EquipmentType type);
    };
    struct Level : Tracked {
        struct Star {
            bool isNeedAnimAtMap = false; ///< set when the star is won for the first time, cleared when the map has shown it
        };
        int pack = 0, level = 0;
        std::vector<Star> stars;
    };

    static Game& Instance();
    /// Loads the tables, starts the services and adjusts the saved game. Throws when a table is missing, without changing the saved
    /// game.
    static void Init(const std::string& version);

    // The game clock. Set to server time as soon as that is known; advances with the physics steps.
    static DateTime timeNow() { return GameClock::Now(); }
    static void SetTimeNow(DateTime time) { GameClock::Value() = time; }
    /// Requests the time from the server. Without an answer, uses the device's clock, corrected by the last known difference.
    static void UpdateTimeFromServer();
    static inline bool isTimeKnown = false; ///< false until the latest request has ended
    static bool IsNeedReloadPremShop();

    // The open screens, bottom first; `Screens` opens and closes them. Listeners of `onChangedState` may open and close screens
    // themselves.
    /// Empties the stack of open screens, without hiding them. Then pushes `gs`, but only if it is `Level`.
    static void OnStateChange(GameState gs);
    static GameState CurrentState();
    static bool IsPause(); ///< a level's pause screen is open
    static const std::vector<GameState>& States();
    static Event<GameState>& onChangedState();

    static std::string GetSceneName(Scenes scene);
    static bool GetIsArena(Scenes scene);
    static bool GetIsLevel(Scenes scene);
    static bool IsArena() { return GetIsArena(currentGameScene); }
    static std::string GetLocation();
    static bool IsCanShowInvadersUFOCinematic();
    static bool TryGetSceneNeedLoad(Scenes& scene);
    static Scenes PreviousScene() { return _prevScene; }

    /// Loads a level, its HUD and its rules behind the loading screen. Ignored while another such load is running.
    static void LoadLevel(int pack, int level, Scenes sceneType);
    /// Loads the next pending cut scene or, if there is none, the map.
    static void LoadMapOrCutScene();
    /// Loads a scene behind the loading screen. Arenas are loaded as levels.
    static void LoadScene(Scenes scene);
    /// Loads the garage and opens the given section there, for a certain car if `carId` is given.
    static void OpenGarage(OpenAfterLoadGarage opens, int carId = -1);
    /// Loads the map and turns the globe to a level.
    static void OpenMap(OpenAfterLoadMap opens, int pack, int level);
    /// Loads a scene without the loading screen. If it is loaded on top of another scene, that one's screens stay open.
    static void LoadSceneAtOnce(Scenes scene, LoadMode mode = LoadMode::Single);
    /// Loads a scene by name, without the loading screen, while the old one keeps running.
    static std::shared_ptr<SceneLoad> LoadSceneAsync(const std::string& nextScene, Scenes scene);

    // Functions for the lists of all levels and cars. The lists also record what the map and the garage still have to animate.
    static void InitLevels();
    static void InitCars();
    static Car* GetCar(int id);
    static Level* GetLevel(int pack, int level);

    static void OffMusic();
    static void OnMusic();
    static void SetUrpScale(int levelQuality, bool changeQualityInProgress);
    /// Menus and cut scenes have a high resolution at any quality setting. Without a GPU, they are drawn in more detail than levels, except
    /// for the map.
    static void SetMenuScale();
    static void SetShadowsAndOutlines(); ///< applies the player's settings
    bool IsAvailableGameCheats() const { return countPressedOnBeetlee > TapsForCheats; }

    // The opponents in the next match
    std::vector<std::shared_ptr<IUserData>>& GetUsersForArena() { return usersArena; }
    std::vector<std::shared_ptr<IUserData>>& ResetUsersForArena();
    void SetElementUser(std::shared_ptr<IUserData> user);

    static inline Scenes currentGameScene{};
    static inline Scenes loadingScene{};
    static Event<>& onSceneLoad();
    static inline bool isInited = false;
    static inline std::string Version;
    static inline bool isTryConnectedToGameCenter = false;
    static inline bool isCanShowTutorialLogs = false;

    int CurrentCar = 1, CurrentTurbo = 0, CurrentCamEffect = 0;
    int CountWatchVideo = 0;
    int countPressedOnBeetlee = 0;
    bool configFromMoveProgressLoaded = false;
    DateTime TimeToStartMoveProgress = DateTime(2023, 10, 31);
    std::string LinkToNewGame;

    FIELDS_OF(Component)

protected:
    void OnCreated() override;
    void OnStep() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;

private:
    static constexpr int TapsForCheats = 9;

    /// Returns whether the scene exists. If it doesn't, loads the map, unless that is already open.
    static bool EnsureSceneExists(const std::string& name);
    /// Whether the scene exists and no other one is being loaded behind the loading screen.
    static bool CanPreload(const std::string& name);
    Routine Preload(std::string name, Scenes scene);
    /// Waits for `seconds`. Toward the end of that time, closes the jaws that hide the scene change (`SceneJaws`).
    Routine CloseAfter(float seconds);
    static void Enter(Scenes scene);
    /// Closes all screens and replaces all scenes with this one.
    static void Replace(const std::string& name);
    /// Used by all functions that load a scene.
    static std::shared_ptr<SceneLoad> Load(const std::string& name, LoadMode mode);
    void OnBack();

    static inline Scenes _prevScene{};
    static inline bool _isPreloading = false;
    static inline std::vector<std::shared_ptr<Car>> _cars;
    static inline std::vector<std::shared_ptr<Level>> _mapLevels;

    std::vector<std::shared_ptr<IUserData>> usersArena;
    TimeSpan _deviceIsBehind; // server time minus device time
    float _secondsPaused = 0; // real seconds since the time scale became 0
};

/// Counts how often each scene was entered in this run.
namespace LoadScenesLogger {
void Log(Game::Scenes scene);
int Count(Game::Scenes scene);
}
