#pragma once

#include "engine/scene/scene_object.h"
#include "engine/sound/sound.h"

/// Sounds while the player's car is in its volume. Of several around him only one does.
class CustomStudioEventHandler : public Component {
public:
    FIELDS_OF(Component, _studioEventEmitter)

protected:
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    Ref<SoundEmitter> _studioEventEmitter;
};
