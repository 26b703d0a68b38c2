#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/sound/sound.h"

/// Starts and stops a sound when a car drives in, out or against it.
class CustomStudioEventHandler : public Component {
public:
    CLASS_ENUM(EventType, None = -1, TriggerEnter = 0, TriggerExit = 1, CollisionEnter = 2, CollisionExit = 3)

    void Play();
    void Stop();

    FIELDS_OF(Component, _playEvent, _stopEvent, _isCheckPlayer, _isCheckEnemy, _isCheckCivil, _studioEventEmitter)

protected:
    void OnTriggerEnter(Collider& other) override { DoActionByEvent(EventType::TriggerEnter, other.Root()); }
    void OnTriggerExit(Collider& other) override { DoActionByEvent(EventType::TriggerExit, other.Root()); }
    void OnContactEnter(const Contact& contact) override { DoActionByEvent(EventType::CollisionEnter, contact.other); }
    void OnContactExit(const Contact& contact) override { DoActionByEvent(EventType::CollisionExit, contact.other); }
    void OnDestroyed() override { Stop(); }

private:
    void DoActionByEvent(EventType eventType, const SceneObject& other);

    EventType _playEvent = EventType::None, _stopEvent = EventType::None;
    bool _isCheckPlayer = false, _isCheckEnemy = false, _isCheckCivil = false; // which cars count
    Ref<SoundEmitter> _studioEventEmitter;
};
