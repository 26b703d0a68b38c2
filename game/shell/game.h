#pragma once

#include "engine/core/date_time.h"
#include "engine/scene/scenes.h"
#include "game/contracts/game_clock.h"
#include "game/contracts/kinds.h"
#include "game/contracts/users.h"
#include "game/foundation/instances.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

/// What one scene leaves for the next, which takes it and puts it back. It concerns the game that is played: another one that is taken
/// up begins without it.
struct SceneErrands {
    using OpenAfterLoadGarage = Contracts::Game::OpenAfterLoadGarage;
    using OpenAfterLoadMap = Contracts::Game::OpenAfterLoadMap;

    OpenAfterLoadGarage openAfterLoadScene_Garage{};
    EquipmentType selectFilerAfterLoadSceneGarage{};
    int selectCarAfterLoadGarage = -1;
    bool isPresentsCar = false;
    OpenAfterLoadMap openAfterLoadScene_Map{};
    int openAfterLoadScene_Map_Pack = -1, openAfterLoadScene_Map_Level = -1;
    bool isShowRocketAfterLevelCinematicWithGator = false;
    EquipmentType TestRoomSelectedGadgetType{};
    int TestRoomSelectedDeviceId = 1, testRoomSelectedEqupmentTier = 1;
};

/// The one long-lived object of the shell: which screen is open, which scene is loaded, what time it is, and what one scene
/// leaves for the next.
class Game : public Component, public SceneErrands {
public:
    using Scenes = Contracts::Game::Scenes;
    using GameState = Contracts::Game::GameState;
    using GarageState = Contracts::Game::GarageState;

    /// A car of the catalogue with its places for equipment.
    struct Car : Tracked {
        struct Slot {
            bool isNeedAnimatingUnlock = false; ///< set when it is unlocked, cleared when the garage has shown it
        };
        int id = 0;
        std::vector<std::pair<EquipmentType, std::vector<Slot>>> slots;
        std::vector<Slot>& GetSlotsBy(EquipmentType type);
    };
    /// A level of the world map.
    struct Level : Tracked {
        struct Star {
            bool isNeedAnimAtMap = false; ///< set when it is won first, cleared when the map has shown it
        };
        int pack = 0, level = 0;
        std::vector<Star> stars;
    };

    static Game& Instance();
    /// Brings tables, saved game and services together. Throws when a table is missing; nothing is saved then.
    static void Init(const std::string& version);

    // The clock. Server time as soon as it is known; moves with the physics steps.
    static DateTime timeNow() { return GameClock::Now(); }
    static void SetTimeNow(DateTime time) { GameClock::Value() = time; }
    /// Asks for the true time. Without an answer the device's counts, put right as the last answer did it.
    static void UpdateTimeFromServer();
    static inline bool isTimeKnown = false; ///< since it was asked for last
    static bool IsNeedReloadPremShop();

    // The screens that are open, the lowest first: `Screens` opens and closes them. Every change may call itself through its
    // listeners.
    /// A scene begins: everything closes, and only a level is a state from the start.
    static void OnStateChange(GameState gs);
    static GameState CurrentState();
    static bool IsPause(); ///< a level's pause screen is open
    static const std::vector<GameState>& States();
    static Event<GameState>& onChangedState();

    // Scenes
    static std::string GetSceneName(Scenes scene);
    static bool GetIsArena(Scenes scene);
    static bool GetIsLevel(Scenes scene);
    static bool IsArena() { return GetIsArena(currentGameScene); }
    static std::string GetLocation();
    static bool IsCanShowInvadersUFOCinematic();
    static bool TryGetSceneNeedLoad(Scenes& scene);
    static Scenes PreviousScene() { return _prevScene; }

    /// Through the loading screen, which puts level, HUD and rules together. Refused while another such load runs.
    static void LoadLevel(int pack, int level, Scenes sceneType);
    /// The way out to the levels: the map, or first a cut scene that is due.
    static void LoadMapOrCutScene();
    /// Through the loading screen as well. An arena is a level.
    static void LoadScene(Scenes scene);
    /// The garage, with what the player comes for: perhaps a car, by its id.
    static void OpenGarage(OpenAfterLoadGarage opens, int carId = -1);
    /// The map, with the globe turned to a level.
    static void OpenMap(OpenAfterLoadMap opens, int pack, int level);
    /// Without the loading screen. On top of another scene it leaves that one's screens open.
    static void LoadSceneAtOnce(Scenes scene, LoadMode mode = LoadMode::Single);
    /// The same for a scene by its name, while the old one plays on.
    static std::shared_ptr<SceneLoad> LoadSceneAsync(const std::string& nextScene, Scenes scene);

    // The catalogue as the screens see it
    static void InitLevels();
    static void InitCars();
    static Car* GetCar(int id);
    static Level* GetLevel(int pack, int level);

    static void OffMusic();
    static void OnMusic();
    static void SetUrpScale(int levelQuality, bool changeQualityInProgress);
    static void SetOutlines(); ///< as they were chosen
    bool IsAvailableGameCheats() const { return countPressedOnBeetlee > TapsForCheats; }

    // The users of the coming match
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

    /// When there is no such scene, one is led to the map, unless that is open.
    static bool Opens(const std::string& name);
    /// Whether the loading screen can lead there now.
    static bool CanPreload(const std::string& name);
    Routine Preload(std::string name, Scenes scene);
    /// The loading screen stays for so long; its jaws are shut at the end.
    Routine CloseAfter(float seconds);
    static void Enter(Scenes scene);
    /// Closes all screens and opens that scene in place of the others.
    static void Replace(const std::string& name);
    /// The end of all these ways.
    static std::shared_ptr<SceneLoad> Load(const std::string& name, LoadMode mode);
    void OnBack();

    static inline Scenes _prevScene{};
    static inline bool _isPreloading = false;
    static inline std::vector<std::shared_ptr<Car>> _cars;
    static inline std::vector<std::shared_ptr<Level>> _mapLevels;

    std::vector<std::shared_ptr<IUserData>> usersArena;
    TimeSpan _deviceIsBehind; // the true time
    float _stoodStill = 0;    // real seconds
};

/// How often each scene was entered in this run.
namespace LoadScenesLogger {
void Log(Game::Scenes scene);
int Count(Game::Scenes scene);
}
