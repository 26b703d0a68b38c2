#pragma once

#include <stdexcept>
#include <type_traits>
#include <utility>

class Tracked;

/// Thrown when a reference is used that leads to nothing.
class MissingObject : public std::runtime_error {
public:
    explicit MissingObject(bool wasThere = true)
        : std::runtime_error(wasThere ? "the object that this refers to is gone" : "a reference is used that was never set") {}
};

/// What all references to one thing share. Belongs to the main loop's thread.
struct RefAnchor {
    Tracked* target;
    int users;
};

/// Base of everything that others may refer to or that owns event handlers: objects, components, timers, saved records.
/// A class must have it as a base only once.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {} // a copy is a thing of its own
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() { Forget(); }

    /// False from the moment at which references read "none".
    bool IsAlive() const { return !_gone; }

protected:
    /// From now on every reference to this reads "none", also those made later.
    void Forget();

private:
    friend class RefBase;
    RefAnchor* GetAnchor() const;

    mutable RefAnchor* _anchor = nullptr;
    bool _gone = false;
};

/// The part of a reference that doesn't depend on the type; readers of authored files fill references through it.
class RefBase {
public:
    RefBase() = default;
    RefBase(const RefBase& other) : _anchor(other._anchor), _target(other._target) {
        if (_anchor) ++_anchor->users;
    }
    RefBase& operator=(const RefBase& other) {
        RefBase copy(other);
        std::swap(_anchor, copy._anchor);
        std::swap(_target, copy._target);
        return *this;
    }
    ~RefBase() { Release(); }

    explicit operator bool() const { return _anchor && _anchor->target; }
    /// The thing itself, whatever type it is referred to as; null when gone.
    Tracked* Target() const { return _anchor ? _anchor->target : nullptr; }
    /// `typed` is the same thing as `target`, as a pointer to the type of this reference.
    void Assign(const Tracked* target, void* typed);
    /// The pointer that was assigned, as this reference's type; null when gone.
    void* Typed() const { return *this ? _target : nullptr; }
    void Clear() {
        Release();
        _anchor = nullptr;
        _target = nullptr;
    }

protected:
    bool WasSet() const { return _anchor != nullptr; }

private:
    void Release();

    RefAnchor* _anchor = nullptr;
    void* _target = nullptr;
};

/// The only way to keep an object, a component or an interface beyond one call. False when the target is gone.
template<class T> class Ref : public RefBase {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (!target) return;
        if constexpr (std::is_convertible_v<const T*, const Tracked*>) Assign(target, Untyped(target));
        else Assign(dynamic_cast<const Tracked*>(target), Untyped(target));
    }
    template<class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}

    /// Null when the target is gone. Don't store it.
    T* Get() const { return static_cast<T*>(Typed()); }
    T* operator->() const {
        if (T* target = Get()) return target;
        throw MissingObject(WasSet());
    }
    T& operator*() const { return *operator->(); }

    /// Two references are equal when they lead to the same thing, or both to none.
    bool operator==(const Ref& other) const { return Target() == other.Target(); }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !*this; }

private:
    static void* Untyped(const T* target) { return const_cast<void*>(static_cast<const void*>(target)); }
};
