#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"

/// Hands what the physics noticed to the components that it concerns.
class ContactTeller {
public:
    static void TriggerEnter(Collider& volume, Collider& other);
    static void TriggerStay(Collider& volume, Collider& other);
    static void TriggerExit(Collider& volume, Collider& other);
    static void ContactEnter(const Contact& contact);
    static void ContactStay(const Contact& contact);
    static void ContactExit(const Contact& contact);

private:
    template<class Call> static void Tell(SceneObject& object, Call&& call);
};
