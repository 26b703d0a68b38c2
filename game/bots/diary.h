#pragma once

#include "engine/core/fields.h"
#include "game/contracts/actors.h"

#include <string>
#include <vector>

class AbstractLevelController;
class Car;

/// Records one game from one car's point of view: who bit whom for how long, what was in sight, where the car stood still. Each event
/// is a line of text that starts with the seconds of play; the last line sums up the game as JSON.
class Diary : public Tracked {
public:
    struct Summary {
        bool won = false;
        int stars = 0;
        float time = 0;              ///< seconds of play
        float clock = 0;             ///< seconds for which the star clock ran; a star is lost when it runs out
        float health = 0;            ///< fraction left at the end
        float seen = -1, bite = -1;  ///< seconds until an enemy came into view, and until the first bite; -1: never
        int kills = 0, teeth = 0;    ///< `teeth`: kills by biting, included in `kills`
        float stood = 0, pinned = 0; ///< seconds spent standing still: in total, and the longest stretch
        float damage = 0, damageStanding = 0;
        bool drowned = false; ///< the car died in deep water or a chasm
        bool wrecked = false; ///< the car was wrecked at least once
        // How well the player could see what happened
        std::vector<float> near;      ///< seconds with 0, 1, 2, ... hunters within 4 units
        float heaped = 0, hidden = 0; ///< seconds in which hunters hid each other, and in which they hid the car
        int bites = 0;                ///< bites that the car took: 50 per second from each enemy biting it
        float turbo = 0, empty = 0;   ///< average turbo left, in percent; seconds with less than 10 percent
        FIELDS(won, stars, time, clock, health, seen, bite, kills, teeth, stood, pinned, damage, damageStanding, drowned, wrecked, near, heaped,
               hidden, bites, turbo, empty)
    };

    Diary(AbstractLevelController& level, Car& own);
    /// Call once per frame of play.
    void Note(float seconds);
    std::string Text() const;
    const Summary& GetSummary() const { return _summary; }
    bool HasEnded() const { return _hasEnded; }

private:
    /// A series of bites: one car eating another.
    struct Meal {
        int eater = 0, victim = 0;
        std::string what;
        float begin = 0, last = 0, eaten = 0;
    };

    void Watch(IActor& actor);
    void NoteDamage(IActor& victim, IActor* attacker, Contracts::Car::DamageType type, float amount);
    void NoteBite(const IActor& eater, const IActor& victim, float amount);
    void EndMeals(float silence);
    void NoteCrowd(float seconds);
    void End();
    template<class... Arguments> void Write(std::string_view pattern, const Arguments&... arguments);

    Ref<AbstractLevelController> _level;
    Ref<Car> _car;
    std::vector<Meal> _meals;
    std::string _text;
    Summary _summary;
    float _standing = 0; // seconds that the car has been standing still
    bool _hasEnded = false;
};
