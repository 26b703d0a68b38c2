#pragma once

#include "engine/core/tracked.h"

#include <functional>
#include <memory>
#include <vector>

/// A handle that can remove an event handler before its owner is destroyed. Destroying the handle doesn't remove the handler; calling
/// `End` twice is harmless.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::weak_ptr<bool> active) : _active(std::move(active)) {}

    void End() {
        if (const auto active = _active.lock()) *active = false;
        _active.reset();
    }
    bool IsActive() const {
        const auto active = _active.lock();
        return active && *active;
    }

private:
    std::weak_ptr<bool> _active;
};

/// Calls its handlers in the order in which they were added. Handlers added during a call wait for the next one; removed handlers, and
/// those whose owner was destroyed, are skipped. A copy of an event starts without handlers.
template<class... Args> class Event {
public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    /// Adds a handler that is removed when its owner is destroyed.
    Subscription Add(const Tracked& owner, Handler handler) { return Insert(Ref<const Tracked>(&owner), true, std::move(handler)); }
    template<class T> Subscription Add(T& owner, void (T::*method)(Args...)) {
        return Add(owner, Handler([target = &owner, method](Args... args) { (target->*method)(args...); }));
    }
    /// Adds a handler without an owner, for listeners that live as long as the program.
    Subscription AddForever(Handler handler) { return Insert({}, false, std::move(handler)); }

    void Remove(const Tracked& owner) {
        if (!_list) return;
        const std::shared_ptr<List> list = _list; // destroying a handler may destroy the event itself
        for (auto& entry : list->entries)
            if (entry->owner == &owner) entry->active = false;
        list->Tidy();
    }
    void Clear() {
        if (!_list) return;
        const std::shared_ptr<List> list = _list;
        for (auto& entry : list->entries) entry->active = false;
        list->Tidy();
    }
    bool IsEmpty() const {
        if (_list)
            for (const auto& entry : _list->entries)
                if (entry->IsActive()) return false;
        return true;
    }

    void Raise(Args... args) const {
        if (!_list || _list->entries.empty()) return;
        const std::shared_ptr<List> list = _list; // a handler may destroy the event itself
        const typename List::Raising raising(*list);
        for (size_t i = 0, count = list->entries.size(); i < count; ++i) {
            const std::shared_ptr<Entry> entry = list->entries[i];
            if (entry->IsActive()) entry->handler(args...);
        }
    }
    void operator()(Args... args) const { Raise(args...); }

private:
    struct Entry {
        Ref<const Tracked> owner;
        bool hasOwner;
        bool active = true;
        Handler handler;

        bool IsActive() const { return active && (!hasOwner || owner); }
    };
    struct List {
        std::vector<std::shared_ptr<Entry>> entries;
        int raising = 0;

        void Tidy() {
            if (raising > 0) return;
            size_t kept = 0;
            for (size_t i = 0; i < entries.size(); ++i)
                if (entries[i]->IsActive()) std::swap(entries[kept++], entries[i]);
            // One at a time: destroying a handler destroys its captures, and their destructors may call this again.
            while (!entries.empty() && !entries.back()->IsActive()) {
                const std::shared_ptr<Entry> gone = std::move(entries.back());
                entries.pop_back();
            }
        }
        struct Raising {
            explicit Raising(List& list) : list(list) { ++list.raising; }
            ~Raising() {
                if (--list.raising == 0) list.Tidy();
            }
            List& list;
        };
    };

    Subscription Insert(Ref<const Tracked> owner, bool hasOwner, Handler handler) {
        if (!_list) _list = std::make_shared<List>();
        _list->Tidy();
        auto entry = std::make_shared<Entry>(Entry{std::move(owner), hasOwner, true, std::move(handler)});
        _list->entries.push_back(entry);
        return Subscription(std::shared_ptr<bool>(entry, &entry->active));
    }

    std::shared_ptr<List> _list;
};
