#include "engine/physics/contact_notifier.h"

#include "engine/physics/physics_world.h"
#include "engine/scene/world.h"

#include <algorithm>

void ContactNotifier::Enter(Collider& collider) {
    int& index = collider.GetImpl().index;
    if (_free.empty()) {
        index = int(_table.size());
        _table.push_back(&collider);
    } else {
        index = _free.back();
        _free.pop_back();
        _table[size_t(index)] = &collider;
    }
}

void ContactNotifier::Leave(Collider& collider) {
    int& index = collider.GetImpl().index;
    const auto has = [index](Pair pair) { return int(pair >> 32) == index || int(uint32_t(pair)) == index; };
    std::erase_if(_inside.before, has);
    std::erase_if(_touching.before, has);
    _table[size_t(index)] = nullptr;
    _left.push_back(index);
    index = -1;
}

void ContactNotifier::BeginStep() {
    _free.insert(_free.end(), _left.begin(), _left.end());
    _left.clear();
}

ContactNotifier::Pair ContactNotifier::PairOf(const Collider& a, const Collider& b) {
    const auto [low, high] = std::minmax(a.GetImpl().index, b.GetImpl().index);
    return uint64_t(low) << 32 | uint32_t(high);
}

void ContactNotifier::RecordOverlap(const Collider& trigger, const Collider& other) { _inside.now.push_back(PairOf(trigger, other)); }

void ContactNotifier::RecordContacts(btCollisionDispatcher& dispatcher) {
    const auto colliderOf = [](const btCollisionObject& object, int child) -> const Collider& {
        if (KindOf(object) != ObjectKind::Body) return *static_cast<const Collider*>(object.getUserPointer());
        return *static_cast<const Body*>(object.getUserPointer())->GetImpl().children.at(size_t(std::max(child, 0)));
    };
    const auto speedAt = [](const btCollisionObject& object, Vec3 point) {
        if (KindOf(object) != ObjectKind::Body) return Vec3{};
        const auto& body = static_cast<const Body*>(object.getUserPointer())->GetImpl();
        return body.lastVelocity + Cross(body.lastAngularVelocity, point - FromBullet(object.getWorldTransform().getOrigin()));
    };
    _records.clear();
    _points.clear();
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0) continue;
        const btCollisionObject &a = *manifold.getBody0(), &b = *manifold.getBody1();
        const Collider& first = colliderOf(a, manifold.getContactPoint(0).m_index0);
        const Collider& second = colliderOf(b, manifold.getContactPoint(0).m_index1);
        ContactRecord record{PairOf(first, second), int(_points.size()), manifold.getNumContacts(), {}, {}, 0};
        for (int p = 0; p < record.count; ++p) {
            const btManifoldPoint& point = manifold.getContactPoint(p);
            _points.push_back(FromBullet(point.getPositionWorldOnB()));
            record.normal += FromBullet(point.m_normalWorldOnB); // points from `second` to `first`
            record.impulse += point.getAppliedImpulse();
        }
        const Vec3 point = _points[size_t(record.first)];
        const float sign = first.GetImpl().index < second.GetImpl().index ? 1.0f : -1.0f;
        record.normal = record.normal.Normalized() * sign;
        record.velocity = (speedAt(b, point) - speedAt(a, point)) * sign;
        _records.push_back(record);
    }
    // Keeps only one record per pair of colliders: the one with the points of their first manifold.
    std::ranges::sort(_records,
                      [](const ContactRecord& a, const ContactRecord& b) { return a.pair != b.pair ? a.pair < b.pair : a.first < b.first; });
    const auto duplicates = std::ranges::unique(_records, {}, &ContactRecord::pair);
    _records.erase(duplicates.begin(), duplicates.end());
    for (const ContactRecord& record : _records) _touching.now.push_back(record.pair);
}

void ContactNotifier::Compare(History& history) {
    const auto isAmong = [](auto& it, const std::vector<Pair>& list, Pair pair) {
        while (it != list.end() && *it < pair) ++it;
        return it != list.end() && *it == pair;
    };
    _changes.clear();
    auto it = history.now.cbegin();
    for (const Pair pair : history.before)
        if (!isAmong(it, history.now, pair)) _changes.emplace_back(pair, Phase::Exit);
    it = history.before.cbegin();
    for (const Pair pair : history.now) _changes.emplace_back(pair, isAmong(it, history.before, pair) ? Phase::Stay : Phase::Enter);
    std::swap(history.now, history.before);
    history.now.clear();
}

void ContactNotifier::Notify() {
    std::ranges::sort(_inside.now);
    const auto duplicates = std::ranges::unique(_inside.now);
    _inside.now.erase(duplicates.begin(), duplicates.end());
    Compare(_inside);
    for (size_t i = 0; i < _changes.size(); ++i) NotifyTriggers(_changes[i].first, _changes[i].second);

    Compare(_touching);
    size_t next = 0;
    for (size_t i = 0; i < _changes.size(); ++i) {
        const auto [pair, phase] = _changes[i];
        NotifyContact(phase == Phase::Exit ? ContactRecord{pair, 0, 0, {}, {}, 0} : _records[next++], phase);
    }
}

template<class Call> void ContactNotifier::NotifyObject(SceneObject& object, Call&& call) {
    // Iterates by index, since a hook may add and remove components. New components are first notified in the next step.
    const auto& all = object.Components();
    for (size_t i = 0, left = all.size(); left > 0 && i < all.size() && object.IsAlive() && object.IsActive(); --left) {
        Component& component = *all[i];
        if (component._created) Guarded(component, [&] { call(component); });
        if (i < all.size() && all[i].get() == &component) ++i; // otherwise the component was removed, and the next one has taken its index
    }
}

void ContactNotifier::NotifyTriggers(Pair pair, Phase phase) {
    for (int side = 0; side < 2; ++side) {
        Collider *trigger = At(pair, side), *other = At(pair, 1 - side);
        if (!trigger || !other) return; // a callback has disabled or destroyed one of them
        if (!trigger->IsTrigger()) continue;
        NotifyObject(trigger->Object(), [&](Component& component) {
            if (At(pair, side) != trigger || At(pair, 1 - side) != other) return;
            if (phase == Phase::Enter) component.OnTriggerEnter(*other);
            else if (phase == Phase::Stay) component.OnTriggerStay(*other);
            else component.OnTriggerExit(*other);
        });
    }
}

void ContactNotifier::NotifyContact(const ContactRecord& record, Phase phase) {
    const std::span<const Vec3> points = std::span(_points).subspan(size_t(record.first), size_t(record.count));
    for (int side = 0; side < 2; ++side) {
        Collider *own = At(record.pair, side), *other = At(record.pair, 1 - side);
        if (!own || !other) return;
        const float sign = side ? -1.0f : 1.0f;
        const Contact contact{*own, *other, other->Root(), record.normal * sign, points, record.velocity * sign, record.impulse};
        NotifyObject(own->Root(), [&](Component& component) {
            if (At(record.pair, side) != own || At(record.pair, 1 - side) != other) return;
            if (phase == Phase::Enter) component.OnContactEnter(contact);
            else if (phase == Phase::Stay) component.OnContactStay(contact);
            else component.OnContactExit(contact);
        });
    }
}
