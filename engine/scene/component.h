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

/// A part of a scene object that does something. The engine calls its hooks; those that a class doesn't override cost
/// nothing. An exception that leaves a hook is logged and ends only that call.
class Component : public Tracked {
public:
    ~Component() override;

    SceneObject& Object() const { return *_object; }
    Transform& GetTransform() const;
    const std::string& Name() const;

    /// The component's own switch: its step and frame hooks stop, its routines and contacts go on.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    /// True while it gets hooks: it is enabled and its object is active in the hierarchy.
    bool IsRunning() const { return _running; }

    // Look-ups on its object; see SceneObject.
    template<class T> T* Get() const;
    template<class T> T* GetInChildren() const;
    template<class T> T* GetInParents() const;

    /// Runs the routine up to its first wait. It ends with the component, and when the object is switched off.
    RoutineHandle Start(Routine routine);
    void StopRoutines();

    /// Removes this component alone; references read "none" at once, the memory stays valid until the frame ends.
    void Destroy();

    /// Calls a method listed in METHODS_OF; false when there is none of that name.
    bool Call(std::string_view method, std::string_view argument = {});
    /// Whether it has that method. Throws, as the call would, when the argument doesn't fit.
    bool CanCall(std::string_view method, std::string_view argument = {});

    using FieldsBase = void;
    /// The fields of whatever class it is, as long as that is known to files.
    void VisitAllFields(FieldVisitor& visitor);
    virtual bool TryCall(MethodCall&) { return false; }

protected:
    Component() = default;
    template<class = void> void VisitFields(FieldVisitor&) {} // has none itself

    // In the order of a life. Don't call the versions of this class: they tell the engine that there is no hook.
    virtual void OnCreated() {} ///< once, when the object is active for the first time
    virtual void OnEnabled() {}
    virtual void OnFirstFrame() {} ///< once, before its first step, frame or late hook
    virtual void OnStep();         ///< before each physics step, 50 a second
    virtual void OnFrame();
    virtual void OnLateFrame(); ///< after routines and animators
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {} ///< only if it was created; references still work

    virtual void OnTriggerEnter(Collider&) {} ///< volumes tell the components on their own object
    virtual void OnTriggerStay(Collider&) {}  ///< once a step, also at rest
    virtual void OnTriggerExit(Collider&) {}
    virtual void OnContactEnter(const Contact&) {}
    virtual void OnContactStay(const Contact&) {}
    virtual void OnContactExit(const Contact&) {}

    virtual void OnPause(bool) {} ///< the phone put the game aside, or took it up again
    virtual void OnFocus(bool) {}
    virtual void OnQuit() {}

private:
    friend class SceneObject;
    friend class Transform;
    friend class World;
    friend class ContactTeller; // of the physics

    SceneObject* _object = nullptr;
    const ComponentType* _type = nullptr; // how copies are made
    bool _enabled = true;
    bool _created = false;
    bool _running = false;
    bool _started = false;
    bool _hasRoutines = false;
    int _places[3] = {-1, -1, -1}; // in the world's lists of step, frame and late hooks
    bool _without[3] = {};         // hooks that its class doesn't have
};

/// What files know of a component class or interface by its name.
struct ComponentType {
    std::string name;
    const std::type_info* info;
    Component* (*make)();                                       ///< null for an interface
    void (*visit)(Component& component, FieldVisitor& visitor); ///< its fields; null for an interface
    void* (*cast)(Tracked* thing);                              ///< to this type, null when it isn't one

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
        ComponentType::Register({name, &typeid(T), make, visit, [](Tracked* thing) -> void* { return dynamic_cast<T*>(thing); }});
    }
};
}

/// In the source file of each component class and of each interface that references in files may lead to.
#define COMPONENT(Class) static const detail::Registration<Class> registered##Class(#Class);
#define INTERFACE(Class) COMPONENT(Class)
