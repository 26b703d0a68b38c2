#pragma once

#include "game/data/config/levels.h"
#include "game/data/config/missions.h"

#include <functional>

class Level_Controller;
class Road;
class SceneObject;

/// What a level asks for, and how far one is. Each kind is a class in a file of its own beside this one, which says what that puts on
/// the road, what counts, and what is left to do and where. Everybody else asks here and knows no kind.
class Mission : public Tracked {
public:
    using Type = Contracts::Missions_Level::Type;
    using Row = LevelsConfig::LevelClass::Stage::Mission;
    using Objects = std::vector<SceneObject*>;

    /// In the file of a kind, with the name by which `levels.json` and the row of its texts call it:
    ///
    ///     const Mission::Kind<RubyMission> kind("Ruby");
    template<class T> struct Kind {
        explicit Kind(const char* name) {
            Register(name, [] { return std::shared_ptr<Mission>(std::make_shared<T>()); });
        }
    };
    /// That which a level wants.
    static std::shared_ptr<Mission> Make(const Row& row);

    // While the level is built

    virtual void Build(Road&) const {}
    /// Invaders stand on watch all along the way, for whoever has somewhere to go.
    virtual bool IsOnTheWay() const { return false; }
    /// So many invaders come, and no more. Without end when there is none.
    virtual std::optional<int> Invaders() const { return std::nullopt; }

    // While it is played

    /// The level begins: listens to whatever counts.
    virtual void Begin(Level_Controller&) {}
    /// What is left to do at this moment; where it lies, one has to go.
    virtual Objects Targets() { return {}; }
    /// Otherwise one has to look for them.
    virtual bool HasArrow() const { return true; }
    /// A picture of what it wants next.
    virtual std::string Wish() const { return Picture(); }
    /// One sees how many are done of how many.
    virtual bool HasCount() const { return true; }

    /// Its picture on this level.
    const std::string& Picture() const { return MissionsConfig::Instance().GetIco(MissionType, _row.BossType); }
    /// Whom it is about, if it is about a boss.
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
    /// Something was done. The last one wins the level.
    void Count(float count = 1);

    Row _row;

private:
    static void Register(const char* name, std::shared_ptr<Mission> (*make)());
};
