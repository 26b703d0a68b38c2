#pragma once

#include <stdexcept>
#include <type_traits>
#include <utility>

class Tracked;

/// Thrown when a null reference is dereferenced.
class MissingObject : public std::runtime_error {
public:
    explicit MissingObject(bool wasSet = true)
        : std::runtime_error(wasSet ? "the object that this refers to is gone" : "a reference is used that was never set") {}
};

/// Shared by all references to one object. For the main thread only.
struct RefAnchor {
    Tracked* target;
    int users;
};

/// Base of everything that a `Ref` can point to or that owns event handlers: objects, components, timers, saved records. A class can
/// inherit from it only once.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {} // references stay with the original
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() { Forget(); }

    /// False once all references to this object have become null.
    bool IsAlive() const { return !_isDestroyed; }

protected:
    /// Turns every reference to this object null, including ones made later.
    void Forget();

private:
    friend class RefBase;
    RefAnchor* GetAnchor() const;

    mutable RefAnchor* _anchor = nullptr;
    bool _isDestroyed = false;
};

/// The part of a reference that doesn't depend on its type. File readers set references through it.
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
    /// The object, whatever the reference's type; null if it was destroyed.
    Tracked* Target() const { return _anchor ? _anchor->target : nullptr; }
    /// Makes this a reference to `target`. `typed` points to the same object, cast to the reference's type.
    void Assign(const Tracked* target, void* typed);
    /// The `typed` pointer given to `Assign`; null if the object was destroyed.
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

/// Weak reference to an object, component or interface. Becomes null when its target is destroyed. Don't keep plain pointers beyond a
/// single call.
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

    /// Null if the target was destroyed. Don't store the pointer.
    T* Get() const { return static_cast<T*>(Typed()); }
    T* operator->() const {
        if (T* target = Get()) return target;
        throw MissingObject(WasSet());
    }
    T& operator*() const { return *operator->(); }

    /// Two references are equal if they point to the same object, or if both are null.
    bool operator==(const Ref& other) const { return Target() == other.Target(); }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !*this; }

private:
    static void* Untyped(const T* target) { return const_cast<void*>(static_cast<const void*>(target)); }
};
