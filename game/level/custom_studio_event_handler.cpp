#include "game/level/custom_studio_event_handler.h"

#include "engine/physics/collider.h"
#include "game/actors/car_player.h"
#include "game/level/level_controller.h"

COMPONENT(CustomStudioEventHandler)

namespace {
Ref<SoundEmitter> heard; // the emitter that is playing; a second one would play the same tune out of sync
}

void CustomStudioEventHandler::OnTriggerStay(Collider& other) {
    if ((heard && heard->IsPlaying()) || !Level_Controller::PlayerIn(other)) return;
    heard = _studioEventEmitter;
    heard->Play();
}
void CustomStudioEventHandler::OnTriggerExit(Collider& other) {
    if (other.Object().Get<Car_Player>()) _studioEventEmitter->Stop();
}
