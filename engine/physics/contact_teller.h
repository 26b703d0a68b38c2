#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"

#include <cstdint>
#include <vector>

class btCollisionDispatcher;

/// Who touches whom, from step to step. A step only notes it; afterwards the components that it concerns are told, since they
/// may switch, destroy and add whatever they like.
class ContactTeller {
public:
    /// Gives a collider its place in the table. Nobody else gets that before the step after it left.
    void Enter(Collider& collider);
    /// There will be no exit for those that it touches.
    void Leave(Collider& collider);
    /// Null where one is gone.
    const std::vector<Collider*>& Colliders() const { return _table; }

    void BeginStep();
    void NoteInside(const Collider& volume, const Collider& other);
    void NoteContacts(btCollisionDispatcher& dispatcher);
    void Tell();

private:
    using Pair = uint64_t; // two places in the table, the smaller first
    enum class What { Exit, Enter, Stay };
    struct Touch {
        Pair pair;
        int first, count; // in _points
        Vec3 normal;      // towards the first of the pair
        Vec3 velocity;    // of the second, seen from the first
        float impulse;
    };
    struct Memory {
        std::vector<Pair> now, before; // sorted
    };

    static Pair PairOf(const Collider& a, const Collider& b);
    Collider* At(Pair pair, int side) const { return _table[size_t(side ? uint32_t(pair) : pair >> 32)]; }
    void Compare(Memory& memory);
    void TellVolumes(Pair pair, What what);
    void TellContact(const Touch& touch, What what);
    template<class Call> static void TellObject(SceneObject& object, Call&& call);

    std::vector<Collider*> _table;
    std::vector<int> _free, _left;
    Memory _inside, _touching;
    std::vector<Touch> _touches;
    std::vector<Vec3> _points;
    std::vector<std::pair<Pair, What>> _news;
};
