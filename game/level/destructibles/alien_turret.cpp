#include "game/level/destructibles/alien_turret.h"

#include "engine/sound/sound.h"
#include "game/actors/car.h"
#include "game/contracts/fight.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/weapons/drones/dron.h"
#include "game/weapons/gun_rotate_platform.h"

COMPONENT(AlienTurret)

void AlienTurret::OnFirstFrame() {
    Fight::AddActor(*this);
    Init();
    gun_Rotate_Platform->Init(Team());
    gun_Rotate_Platform->Show();
}
void AlienTurret::OnContactEnter(const Contact& contact) {
    if (!IsDeath() && (contact.other.Get<Car>() || contact.other.Get<Dron>())) Kill();
}
void AlienTurret::Kill() {
    Actor::Kill();
    Sound::PlayOnce("event:/Actors/Enemies/turret/dead", Position());
    _destructObject->Destruct();
}
