#include "game/level/custom_studio_event_handler.h"

#include "engine/physics/collider.h"
#include "game/level/level_controller.h"

COMPONENT(CustomStudioEventHandler)

void CustomStudioEventHandler::OnTriggerStay(Collider& other) {
    if (!_studioEventEmitter->IsPlaying() && Level_Controller::PlayerIn(other)) _studioEventEmitter->Play();
}
void CustomStudioEventHandler::OnTriggerExit(Collider& other) {
    if (other.Object().Get<Car_Player>()) _studioEventEmitter->Stop();
}
