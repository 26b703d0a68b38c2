#pragma once

#include "game/data/config/levels.h"
#include "game/data/config/missions.h"

#include <functional>

class Level_Controller;
class ObjectPlacer;
class SceneObject;

/// The goal of a level, and its progress. Each kind of mission is a class in its own file in this folder, which defines what the
/// mission adds to the level, what counts toward its goal, and where the player has to go. All other code uses only this interface.
class Mission : public Tracked {
public:
    using Type = Contracts::Missions_Level::Type;
    using Row = LevelsConfig::LevelClass::Stage::Mission;
    using Objects = std::vector<SceneObject*>;

    /// Registers a kind of mission under its name in `levels.json` and `Missions_Config.json`. Each kind does this in its own file:
    ///
    ///     const Mission::Registration<RubyMission> registration("Ruby");
    template<class T> struct Registration {
        explicit Registration(const char* name) {
            Register(name, [] { return std::shared_ptr<Mission>(std::make_shared<T>()); });
        }
    };
    /// Creates the mission that a level's row in `levels.json` describes.
    static std::shared_ptr<Mission> Make(const Row& row);

    // Used while the level is built

    virtual void Build(ObjectPlacer&) const {}
    /// True if the player has a route to follow: invaders then stand guard all along it.
    virtual bool HasGuardsAlongRoute() const { return false; }
    /// Returns the total number of invaders; empty: unlimited.
    virtual std::optional<int> InvaderLimit() const { return std::nullopt; }

    // Used during play

    /// Called when play begins: subscribes to the events that advance the mission.
    virtual void Begin(Level_Controller&) {}
    /// Returns the objects that the player has to go to next.
    virtual Objects Targets() { return {}; }
    /// True if an arrow points to the targets; otherwise the player has to find them.
    virtual bool HasArrow() const { return true; }
    /// Returns the icon of the next goal, or "front:" and the name of its model.
    virtual std::string HintIcon() const { return Picture(); }
    /// True if the HUD shows a count, such as 2/5.
    virtual bool HasCount() const { return true; }

    /// Returns the mission's icon in this level.
    const std::string& Picture() const { return MissionsConfig::Instance().GetIco(MissionType, _row.BossType); }
    /// Returns the boss to defeat, or `none`.
    Pool::Enemy Boss() const { return _row.BossType; }

    void AddCounter(float count) { SetCounter(Counter + count); }
    void SetCounter(float count) {
        Counter = count;
        if (OnChengCounter) OnChengCounter(Counter);
    }

    Type MissionType{};
    float Counter = 0, TargetCount = 0;
    bool IsCompleted = false, IsActive = false;
    std::function<void(float)> OnChengCounter;

protected:
    /// Adds to the counter. The level is won when the counter reaches its target.
    void Count(float count = 1);

    Row _row;

private:
    static void Register(const char* name, std::shared_ptr<Mission> (*make)());
};
