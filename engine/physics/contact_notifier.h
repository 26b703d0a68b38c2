#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"

#include <cstdint>
#include <vector>

class btCollisionDispatcher;

/// Keeps track of which colliders touch, from step to step. During a step contacts are only recorded. Components are notified
/// afterward, since they may disable, destroy and add whatever they like.
class ContactNotifier {
public:
    /// Gives a collider an index in `Colliders`. Indices of removed colliders can be reused from the next step on.
    void Enter(Collider& collider);
    /// Removes a collider. Those that it touches get no exit event.
    void Leave(Collider& collider);
    /// Null where a collider was removed.
    const std::vector<Collider*>& Colliders() const { return _table; }

    void BeginStep();
    void RecordOverlap(const Collider& trigger, const Collider& other);
    void RecordContacts(btCollisionDispatcher& dispatcher);
    void Notify();

private:
    using Pair = uint64_t; // two indices into the table, the smaller one first
    enum class Phase { Exit, Enter, Stay };
    struct ContactRecord {
        Pair pair;
        int first, count; // range in `_points`
        Vec3 normal;      // toward the pair's first collider
        Vec3 velocity;    // velocity of the pair's second collider, relative to the first
        float impulse;
    };
    struct History {
        std::vector<Pair> now, before; // sorted
    };

    static Pair PairOf(const Collider& a, const Collider& b);
    Collider* At(Pair pair, int side) const { return _table[size_t(side ? uint32_t(pair) : pair >> 32)]; }
    void Compare(History& history);
    void NotifyTriggers(Pair pair, Phase phase);
    void NotifyContact(const ContactRecord& record, Phase phase);
    template<class Call> static void NotifyObject(SceneObject& object, Call&& call);

    std::vector<Collider*> _table;
    std::vector<int> _free, _left;
    History _inside, _touching;
    std::vector<ContactRecord> _records;
    std::vector<Vec3> _points;
    std::vector<std::pair<Pair, Phase>> _changes;
};
