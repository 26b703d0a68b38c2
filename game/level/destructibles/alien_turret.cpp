#include "game/level/destructibles/alien_turret.h"

#include "game/actors/car.h"
#include "game/level/level_controller.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/weapons/gun_rotate_platform.h"

COMPONENT(AlienTurret)

void AlienTurret::OnFirstFrame() { Start(Arm()); }
Routine AlienTurret::Arm() {
    while (!Level_Controller::Instance()) co_await NextFrame();
    Level_Controller::Instance()->AddActor(*this);
    Init(AbstractLevelController::FuncGetActors);
    gun_Rotate_Platform->Init(_funcGetActors, Team());
    gun_Rotate_Platform->Show();
}
void AlienTurret::OnContactEnter(const Contact& contact) {
    if (!IsDeath() && contact.other.Get<Car>()) Kill();
}
void AlienTurret::Kill() {
    Actor::Kill();
    _destructObject->Destruct();
}
