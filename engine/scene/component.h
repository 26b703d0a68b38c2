#pragma once

#include "engine/core/fields.h"
#include "engine/scene/methods.h"
#include "engine/scene/routine.h"

#include <string>
#include <typeinfo>
#include <vector>

class Collider;
class SceneObject;
struct ComponentType;
class Transform;
struct Contact;

/// Base of everything that gives a scene object its behavior. The engine calls its hooks; those that a class doesn't override cost
/// nothing. An exception thrown by a hook is logged and ends only that call.
class Component : public Tracked {
public:
    ~Component() override;

    SceneObject& Object() const { return *_object; }
    Transform& GetTransform() const;
    const std::string& Name() const;

    /// A disabled component gets no step or frame hooks, but its routines keep running and it is still notified of contacts.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    /// True while the component is enabled and its object is active in the hierarchy.
    bool IsRunning() const { return _running; }

    // Shortcuts to the look-ups of SceneObject.
    template<class T> T* Get() const;
    template<class T> T* GetInChildren() const;
    template<class T> T* GetInParents() const;

    /// Runs a routine up to its first wait. The routine ends when the component is destroyed or its object becomes inactive.
    RoutineHandle Start(Routine routine);
    void StopRoutines();

    /// Destroys only this component. References to it become null immediately; its memory stays valid until the frame ends.
    void Destroy();

    /// Calls one of the methods listed with METHODS_OF. Returns false if none has this name.
    bool Call(std::string_view method, std::string_view argument = {});
    /// True if the component has this method. Throws, as `Call` does, if the argument doesn't fit.
    bool CanCall(std::string_view method, std::string_view argument = {});

    using FieldsBase = void;
    /// Visits the fields of the actual class, if it is registered with COMPONENT.
    void VisitAllFields(FieldVisitor& visitor);
    virtual bool TryCall(MethodCall&) { return false; }

protected:
    Component() = default;
    template<class = void> void VisitFields(FieldVisitor&) {} // this class has no fields

    // Hooks, in the order of a component's life. Don't call Component's own OnStep, OnFrame and OnLateFrame: they tell the engine that
    // the class doesn't override the hook.
    virtual void OnCreated() {} ///< once, when the object is active for the first time
    virtual void OnEnabled() {}
    virtual void OnFirstFrame() {} ///< once, before the first OnStep, OnFrame or OnLateFrame
    virtual void OnStep();         ///< before each physics step, 50 times per second
    virtual void OnFrame();
    virtual void OnLateFrame(); ///< after routines and animators
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {} ///< only if `OnCreated` was called; references to the component are still valid

    virtual void OnTriggerEnter(Collider&) {} ///< called on the trigger's own object, with the collider that entered
    virtual void OnTriggerStay(Collider&) {}  ///< every physics step, even at rest
    virtual void OnTriggerExit(Collider&) {}
    virtual void OnContactEnter(const Contact&) {}
    virtual void OnContactStay(const Contact&) {}
    virtual void OnContactExit(const Contact&) {}

    virtual void OnPause(bool) {} ///< true: the game was suspended; false: it was resumed
    virtual void OnFocus(bool) {}
    virtual void OnQuit() {}

private:
    friend class SceneObject;
    friend class Transform;
    friend class World;
    friend class ContactNotifier; // in engine/physics

    SceneObject* _object = nullptr;
    const ComponentType* _type = nullptr; // for copying the component
    bool _enabled = true;
    bool _created = false;
    bool _running = false;
    bool _started = false;
    bool _hasRoutines = false;
    int _hookIndices[3] = {-1, -1, -1}; // indices in the world's lists of step, frame and late hooks
    bool _lacksHook[3] = {};            // true for hooks that the component's class doesn't override
};

/// A component class or interface that files can refer to by name.
struct ComponentType {
    std::string name;
    const std::type_info* info;
    Component* (*make)();                                       ///< null for interfaces and abstract classes
    void (*visit)(Component& component, FieldVisitor& visitor); ///< visits the component's fields; null for an interface
    void* (*cast)(Tracked* object);                             ///< casts to this type; returns null if the object has another type

    static const ComponentType* Find(std::string_view name);
    static const ComponentType* Find(const std::type_info& info);
    static void Register(ComponentType type);
    static const std::vector<const ComponentType*>& All();
};

namespace detail {
template<class T> constexpr bool NamesItsBases() {
    if constexpr (std::is_same_v<T, Component>) return true;
    else if constexpr (std::is_void_v<typename T::FieldsBase>) return false;
    else return NamesItsBases<typename T::FieldsBase>();
}

template<class T> struct Registration {
    explicit Registration(const char* name) {
        Component* (*make)() = nullptr;
        void (*visit)(Component&, FieldVisitor&) = nullptr;
        if constexpr (std::is_base_of_v<Component, T>) {
            static_assert(NamesItsBases<T>(), "use FIELDS_OF with the direct base class");
            visit = [](Component& component, FieldVisitor& visitor) { static_cast<T&>(component).VisitFields(visitor); };
        }
        if constexpr (std::is_base_of_v<Component, T> && !std::is_abstract_v<T>) make = []() -> Component* { return new T(); };
        ComponentType::Register({name, &typeid(T), make, visit, [](Tracked* object) -> void* { return dynamic_cast<T*>(object); }});
    }
};
}

/// Registers a class. Belongs in the source file of each component class, and of each interface that files can refer to.
#define COMPONENT(Class) static const detail::Registration<Class> registered##Class(#Class);
#define INTERFACE(Class) COMPONENT(Class)
