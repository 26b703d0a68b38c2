#include "engine/physics/contact_teller.h"

#include "engine/scene/world.h"

template<class Call> void ContactTeller::Tell(SceneObject& object, Call&& call) {
    // By position: a hook may add and remove components.
    for (size_t i = 0; i < object.Components().size() && object.IsAlive() && object.IsActive(); ++i) {
        Component& component = *object.Components()[i];
        if (component._created) Guarded(component, [&] { call(component); });
    }
}

void ContactTeller::TriggerEnter(Collider& volume, Collider& other) {
    Tell(volume.Object(), [&](Component& component) { component.OnTriggerEnter(other); });
}
void ContactTeller::TriggerStay(Collider& volume, Collider& other) {
    Tell(volume.Object(), [&](Component& component) { component.OnTriggerStay(other); });
}
void ContactTeller::TriggerExit(Collider& volume, Collider& other) {
    Tell(volume.Object(), [&](Component& component) { component.OnTriggerExit(other); });
}
void ContactTeller::ContactEnter(const Contact& contact) {
    Tell(contact.collider.Root(), [&](Component& component) { component.OnContactEnter(contact); });
}
void ContactTeller::ContactStay(const Contact& contact) {
    Tell(contact.collider.Root(), [&](Component& component) { component.OnContactStay(contact); });
}
void ContactTeller::ContactExit(const Contact& contact) {
    Tell(contact.collider.Root(), [&](Component& component) { component.OnContactExit(contact); });
}
