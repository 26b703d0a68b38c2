#pragma once

#include "game/contracts/actors.h"
#include "game/contracts/kinds.h"

#include <limits>
#include <utility>

class Car_Enemy;

/// Damage as its attacker deals it: who, how, how much, with what.
struct Hit {
    IActor* attacker = nullptr; ///< traps, fire, shocks and rams name none
    Contracts::Car::DamageType type{};
    float damage = 0;
    Weapon weapon;
};

/// Whoever lets others fight: a level, a match, the test room. It says who is on the field, and it alone begins and ends play.
class AbstractFight {
public:
    virtual ~AbstractFight() = default;
    /// Everybody, the dead included, anew at each call.
    virtual ActorList GetActors() const = 0;
    virtual std::vector<IBonus*> GetBonuses() const { return {}; }
    /// Null where there are none.
    virtual Car_Enemy* CreateEnemyByType(Pool::Enemy, Vec3, const Quat&) { return nullptr; }

protected:
    /// Everybody asks this one from now on, until it is gone or another one opens.
    void OpenFight();
    void BeginPlay();
    /// For good: play begins again only in a fight that opens anew.
    void EndPlay();
};

/// What everybody asks of the fight that runs, without knowing who lets him fight. Outside of one nobody plays, and the field is
/// empty.
namespace Fight {
/// Cars drive, weapons hurt and clocks run only while this is true: play has begun, it hasn't ended, and nobody holds it.
bool IsGamePlay();
/// Play has ended; what is left stands behind the result.
bool IsOver();
/// The clock of the stars stands still, though one plays.
bool IsFreezeTime();
/// It runs, and with it all that has to be done in time.
inline bool IsClockRunning() { return IsGamePlay() && !IsFreezeTime(); }

/// Holds something of the fight for as long as it lives, as a member or as a variable of a routine. Holders never undo each
/// other: play goes on when the last one lets go, and time keeps the pace of the slowest.
///
///     const Fight::Hold carried({.play = true});
///     _pause.Set({.play = true, .pace = 0});
class Hold {
public:
    struct What {
        bool play = false;
        bool freezeTime = false;
        float pace = 1;                                       ///< of time; 0 stops it, and 50 physics steps a real second remain
        float light = std::numeric_limits<float>::infinity(); ///< the sun is no stronger
    };

    Hold() = default;
    explicit Hold(const What& what) { Set(what); }
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    ~Hold() { Release(); }

    /// This and nothing else from now on.
    void Set(const What& what);
    void Release();
    const What& Held() const { return _what; }

private:
    friend bool Fight::IsGamePlay();
    friend bool Fight::IsFreezeTime();
    static void Apply();
    static Hold* _first;
    static What _all; // by all together

    What _what;
    bool _isHolding = false;
    Hold* _next = nullptr; // all of them are one chain
};

ActorList GetActors();
std::vector<IBonus*> GetBonuses();
Car_Enemy* CreateEnemyByType(Pool::Enemy type, Vec3 position, const Quat& rotation);
/// For what no level made. It stays on the field until it is destroyed.
void AddActor(IActor& actor);
/// Somebody has joined.
Event<IActor&>& onNewActor();

/// Somebody was killed, or drowned. Told once, whoever fights; pooled cars need no care.
struct Kill {
    IActor& victim;
    Hit hit;
};
Event<const Kill&>& onKill();

/// All cars but the players' slow down by that much, or are themselves again.
void SetDecelerating(bool on, float deltaSpeed);
/// Strength of the sun when nobody holds it.
float GetLightStart();

/// What every collected quantity passes through, one after the other, before it counts. Each ends with its owner.
using AddResourceHandler = std::function<int(ResourcesType, int)>;
inline std::vector<std::pair<Ref<const Tracked>, AddResourceHandler>> handlersOnAddResource;
}

/// Where everything that blows up tells of it; the camera shakes.
namespace BoomsHandler {
struct Data {
    Vec3 position;
    float power;
};
Event<Data>& onBoom();
inline void OnBoom(Vec3 position, float power) { onBoom()({position, power}); }
}
