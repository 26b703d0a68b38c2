#include "engine/physics/contact_teller.h"

#include "engine/physics/physics_world.h"
#include "engine/scene/world.h"

#include <algorithm>

void ContactTeller::Enter(Collider& collider) {
    int& index = collider.Inner().index;
    if (_free.empty()) {
        index = int(_table.size());
        _table.push_back(&collider);
    } else {
        index = _free.back();
        _free.pop_back();
        _table[size_t(index)] = &collider;
    }
}

void ContactTeller::Leave(Collider& collider) {
    int& index = collider.Inner().index;
    const auto has = [index](Pair pair) { return int(pair >> 32) == index || int(uint32_t(pair)) == index; };
    std::erase_if(_inside.before, has);
    std::erase_if(_touching.before, has);
    _table[size_t(index)] = nullptr;
    _left.push_back(index);
    index = -1;
}

void ContactTeller::BeginStep() {
    _free.insert(_free.end(), _left.begin(), _left.end());
    _left.clear();
}

ContactTeller::Pair ContactTeller::PairOf(const Collider& a, const Collider& b) {
    const auto [low, high] = std::minmax(a.Inner().index, b.Inner().index);
    return uint64_t(low) << 32 | uint32_t(high);
}

void ContactTeller::NoteInside(const Collider& volume, const Collider& other) { _inside.now.push_back(PairOf(volume, other)); }

void ContactTeller::NoteContacts(btCollisionDispatcher& dispatcher) {
    const auto colliderOf = [](const btCollisionObject& object, int child) -> const Collider& {
        if (StandOf(object) != Stand::Body) return *static_cast<const Collider*>(object.getUserPointer());
        return *static_cast<const Body*>(object.getUserPointer())->Inner().children.at(size_t(std::max(child, 0)));
    };
    const auto speedAt = [](const btCollisionObject& object, Vec3 point) {
        if (StandOf(object) != Stand::Body) return Vec3{};
        const auto& body = static_cast<const Body*>(object.getUserPointer())->Inner();
        return body.lastVelocity + Cross(body.lastSpin, point - FromBullet(object.getWorldTransform().getOrigin()));
    };
    _touches.clear();
    _points.clear();
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0) continue;
        const btCollisionObject &a = *manifold.getBody0(), &b = *manifold.getBody1();
        const Collider& first = colliderOf(a, manifold.getContactPoint(0).m_index0);
        const Collider& second = colliderOf(b, manifold.getContactPoint(0).m_index1);
        Touch touch{PairOf(first, second), int(_points.size()), manifold.getNumContacts(), {}, {}, 0};
        for (int p = 0; p < touch.count; ++p) {
            const btManifoldPoint& point = manifold.getContactPoint(p);
            _points.push_back(FromBullet(point.getPositionWorldOnB()));
            touch.normal += FromBullet(point.m_normalWorldOnB); // points from the second to the first
            touch.impulse += point.getAppliedImpulse();
        }
        const Vec3 point = _points[size_t(touch.first)];
        const float sign = first.Inner().index < second.Inner().index ? 1.0f : -1.0f;
        touch.normal = touch.normal.Normalized() * sign;
        touch.velocity = (speedAt(b, point) - speedAt(a, point)) * sign;
        _touches.push_back(touch);
    }
    // One call per pair, with the points of its first manifold.
    std::ranges::sort(_touches, [](const Touch& a, const Touch& b) { return a.pair != b.pair ? a.pair < b.pair : a.first < b.first; });
    const auto doubles = std::ranges::unique(_touches, {}, &Touch::pair);
    _touches.erase(doubles.begin(), doubles.end());
    for (const Touch& touch : _touches) _touching.now.push_back(touch.pair);
}

void ContactTeller::Compare(Memory& memory) {
    const auto isAmong = [](auto& it, const std::vector<Pair>& list, Pair pair) {
        while (it != list.end() && *it < pair) ++it;
        return it != list.end() && *it == pair;
    };
    _news.clear();
    auto it = memory.now.cbegin();
    for (const Pair pair : memory.before)
        if (!isAmong(it, memory.now, pair)) _news.emplace_back(pair, What::Exit);
    it = memory.before.cbegin();
    for (const Pair pair : memory.now) _news.emplace_back(pair, isAmong(it, memory.before, pair) ? What::Stay : What::Enter);
    std::swap(memory.now, memory.before);
    memory.now.clear();
}

void ContactTeller::Tell() {
    std::ranges::sort(_inside.now);
    const auto doubles = std::ranges::unique(_inside.now);
    _inside.now.erase(doubles.begin(), doubles.end());
    Compare(_inside);
    for (size_t i = 0; i < _news.size(); ++i) TellVolumes(_news[i].first, _news[i].second);

    Compare(_touching);
    size_t next = 0;
    for (size_t i = 0; i < _news.size(); ++i) {
        const auto [pair, what] = _news[i];
        TellContact(what == What::Exit ? Touch{pair, 0, 0, {}, {}, 0} : _touches[next++], what);
    }
}

template<class Call> void ContactTeller::TellObject(SceneObject& object, Call&& call) {
    // By index, since a hook may add and remove components. Added ones are first notified in the next step.
    const auto& all = object.Components();
    for (size_t i = 0, left = all.size(); left > 0 && i < all.size() && object.IsAlive() && object.IsActive(); --left) {
        Component& component = *all[i];
        if (component._created) Guarded(component, [&] { call(component); });
        if (i < all.size() && all[i].get() == &component) ++i; // otherwise it was removed, and the next one has moved up
    }
}

void ContactTeller::TellVolumes(Pair pair, What what) {
    for (int side = 0; side < 2; ++side) {
        Collider *volume = At(pair, side), *other = At(pair, 1 - side);
        if (!volume || !other) return; // disabled or destroyed by an earlier call
        if (!volume->IsTrigger()) continue;
        TellObject(volume->Object(), [&](Component& component) {
            if (At(pair, side) != volume || At(pair, 1 - side) != other) return;
            if (what == What::Enter) component.OnTriggerEnter(*other);
            else if (what == What::Stay) component.OnTriggerStay(*other);
            else component.OnTriggerExit(*other);
        });
    }
}

void ContactTeller::TellContact(const Touch& touch, What what) {
    const std::span<const Vec3> points = std::span(_points).subspan(size_t(touch.first), size_t(touch.count));
    for (int side = 0; side < 2; ++side) {
        Collider *own = At(touch.pair, side), *other = At(touch.pair, 1 - side);
        if (!own || !other) return;
        const float sign = side ? -1.0f : 1.0f;
        const Contact contact{*own, *other, other->Root(), touch.normal * sign, points, touch.velocity * sign, touch.impulse};
        TellObject(own->Root(), [&](Component& component) {
            if (At(touch.pair, side) != own || At(touch.pair, 1 - side) != other) return;
            if (what == What::Enter) component.OnContactEnter(contact);
            else if (what == What::Stay) component.OnContactStay(contact);
            else component.OnContactExit(contact);
        });
    }
}
