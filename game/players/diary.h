#pragma once

#include "engine/core/fields.h"
#include "game/contracts/actors.h"

#include <string>
#include <vector>

class AbstractLevelController;
class Car;

/// What somebody lived through in one game: who bit whom for how long, what he saw, where he stood. A text of one line an event,
/// with the seconds of play before it; the last one sums up the game as JSON.
class Diary : public Tracked {
public:
    struct Summary {
        bool won = false;
        int stars = 0;
        float time = 0;              ///< seconds of play
        float clock = 0;             ///< those in which the clock of stars ran
        float health = 0;            ///< share that was left
        float seen = -1, bite = -1;  ///< seconds until an enemy was in the picture, until the first bite; -1: never
        int kills = 0, teeth = 0;    ///< the second are part of the first
        float stood = 0, pinned = 0; ///< seconds without getting on, all of them and the longest
        float damage = 0, damageStanding = 0;
        bool drowned = false; ///< by water or a fall
        bool wrecked = false; ///< at least once
        // How well one could read the fight
        std::vector<float> near;      ///< seconds with nobody, one, two, ... hunters within 4 units
        float heaped = 0, hidden = 0; ///< seconds in which two of them were one heap, in which they hid the own car
        int bites = 0;                ///< on the own car, 50 a second for each who has it between his teeth
        float turbo = 0, empty = 0;   ///< mean of what was left of it, in per cent, and seconds with less than 10
        FIELDS(won, stars, time, clock, health, seen, bite, kills, teeth, stood, pinned, damage, damageStanding, drowned, wrecked, near, heaped,
               hidden, bites, turbo, empty)
    };

    Diary(AbstractLevelController& level, Car& own);
    /// One frame of play.
    void Note(float seconds);
    std::string Text() const;
    const Summary& GetSummary() const { return _summary; }
    bool HasEnded() const { return _hasEnded; }

private:
    /// Somebody at somebody else's throat, from the first bite on.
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
    Ref<Car> _own;
    std::vector<Meal> _meals;
    std::string _text;
    Summary _summary;
    float _standing = 0; // seconds
    bool _hasEnded = false;
};
