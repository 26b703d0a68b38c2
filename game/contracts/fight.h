#pragma once

#include "game/contracts/actors.h"
#include "game/contracts/enum_forwards.h"

#include <limits>
#include <utility>

class Car_Enemy;

/// Describes one hit: the attacker, and the type, amount and weapon of the damage.
struct Hit {
    IActor* attacker = nullptr; ///< null for traps, fire, shocks, rams, gadgets and the guns of enemies
    Contracts::Car::DamageType type{};
    float damage = 0;
    Weapon weapon;
};

/// Runs a fight: a level, a match or the test room. Knows which actors are in play. Nothing else starts or ends play.
class AbstractFight {
public:
    virtual ~AbstractFight() = default;
    /// All actors, including dead ones, collected again at each call.
    virtual ActorList GetActors() const = 0;
    virtual std::vector<IBonus*> GetBonuses() const { return {}; }
    /// Returns null in fights that can't create enemies.
    virtual Car_Enemy* CreateEnemyByType(Pool::Enemy, Vec3, const Quat&) { return nullptr; }

protected:
    /// Makes this the current fight, until it's destroyed or another one opens.
    void OpenFight();
    void BeginPlay();
    /// Ends play for good: it can only start again after another `OpenFight`.
    void EndPlay();
};

/// The current fight, for code that doesn't know whether a level, a match or the test room runs it. Outside a fight, `IsGamePlay` is
/// false and there are no actors.
namespace Fight {
/// True while cars drive, weapons hurt and clocks run: play has started, hasn't ended, and no `Hold` stops it.
bool IsGamePlay();
/// Whether play has ended. The fight then continues only as a background for the results screen.
bool IsOver();
/// Whether the star clock is stopped, even though play goes on. The star clock is the countdown that costs the player a star each time
/// it runs out.
bool IsFreezeTime();
/// True while time limits run down, such as the countdown to the loss of a star.
inline bool IsClockRunning() { return IsGamePlay() && !IsFreezeTime(); }

/// Stops or slows parts of the fight for as long as this object exists, as a member or as a local variable of a routine. Holds never
/// undo each other: play resumes when the last one is released, and time runs at the lowest scale.
///
///     const Fight::Hold carried({.stopsPlay = true});
///     _pause.Set({.stopsPlay = true, .timeScale = 0});
class Hold {
public:
    struct What {
        bool stopsPlay = false;
        bool stopsClock = false; ///< stops only the time limits
        float timeScale = 1;     ///< 0 stops time. Slow motion shortens physics steps, but skips none
        float maxSunStrength = std::numeric_limits<float>::infinity();
    };

    Hold() = default;
    explicit Hold(const What& what) { Set(what); }
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    ~Hold() { Release(); }

    /// Sets what this object stops or slows, in place of its earlier settings.
    void Set(const What& what);
    void Release();
    const What& Held() const { return _what; }

private:
    friend bool Fight::IsGamePlay();
    friend bool Fight::IsFreezeTime();
    static void Apply();
    static Hold* _first;
    static What _all; // all holds combined

    What _what;
    bool _isHolding = false;
    Hold* _next = nullptr; // linked list of all holds
};

ActorList GetActors();
std::vector<IBonus*> GetBonuses();
Car_Enemy* CreateEnemyByType(Pool::Enemy type, Vec3 position, const Quat& rotation);
/// Adds an actor that the level didn't create. It stays in play until destroyed.
void AddActor(IActor& actor);
Event<IActor&>& onNewActor();

/// An actor's death, by damage or by drowning. `onKill` reports each death once, in any kind of fight, so there's no need to subscribe
/// to pooled cars.
struct Kill {
    IActor& victim;
    Hit hit;
};
Event<const Kill&>& onKill();

/// Lowers the top speed of all cars except the players' by `deltaSpeed`, or restores it.
void SetDecelerating(bool on, float deltaSpeed);
/// Strength of the sun when no `Hold` dims it.
float GetLightStart();

/// Handlers that can change the amount of a collected resource before it's credited. Each gets the result of the one before. A handler
/// is ignored once its owner is destroyed.
using AddResourceHandler = std::function<int(ResourcesType, int)>;
inline std::vector<std::pair<Ref<const Tracked>, AddResourceHandler>> handlersOnAddResource;
}

/// Reports everything that explodes, so that the camera shakes.
namespace BoomsHandler {
struct Data {
    Vec3 position;
    float power;
};
Event<Data>& onBoom();
inline void OnBoom(Vec3 position, float power) { onBoom()({position, power}); }
}
