#pragma once

#include "engine/scene/scene_object.h"
#include "engine/sound/sound.h"

/// Plays a sound while the player's car is in its trigger volume. If several volumes overlap, only one plays.
class CustomStudioEventHandler : public Component {
public:
    FIELDS_OF(Component, _studioEventEmitter)

protected:
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    Ref<SoundEmitter> _studioEventEmitter;
};
