#include "game/level/custom_studio_event_handler.h"

#include "game/level/abstract_level_controller.h"

COMPONENT(CustomStudioEventHandler)

void CustomStudioEventHandler::Play() {
    if (_studioEventEmitter) _studioEventEmitter->Play();
}
void CustomStudioEventHandler::Stop() {
    if (_studioEventEmitter) _studioEventEmitter->Stop();
}

void CustomStudioEventHandler::DoActionByEvent(EventType eventType, const SceneObject& other) {
    if (eventType != _playEvent && eventType != _stopEvent) return;
    if (!AbstractLevelController::TryGetCarByInstanceID(other.Id(), _isCheckEnemy, _isCheckCivil, _isCheckPlayer)) return;
    if (eventType == _playEvent) Play();
    else Stop();
}
