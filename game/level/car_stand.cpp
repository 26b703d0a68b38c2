#include "game/level/car_stand.h"

#include "game/actors/car_wheels.h"
#include "game/actors/name_plates.h"
#include "game/weapons/drones/drons_system.h"
#include "game/weapons/gadgets/gadgets_system.h"
#include "game/weapons/turrets_system.h"

void PutOnStand(Car_Player& car, Transform& stand) {
    if (car.IsDeath()) car.Revive();
    car.SetEndGame();
    if (auto* gadgets = car.System<GadgetsEquipmentSystem>()) gadgets->DestroyShield();
    if (auto* drones = car.System<DronsEquipmentSystem>()) drones->DestroyAllDrone();
    if (auto* turrets = car.System<TurretsEquipmentSystem>()) turrets->StatePossZero();
    if (car.Trails_V2) car.Trails_V2->Object().Destroy(); // on a moving stand they would float in the air
    for (const char* light : {"Mark", "Headlights"})      // both light up the ground, and would float above it on a stand
        if (SceneObject* found = car.Object().Find(light)) found->SetActive(false);
    if (auto* plate = car.Object().GetInChildren<ActorHPBarArena>()) plate->Hide();
    if (Body* body = car.Rigidbody()) {
        body->SetVelocity({});
        body->SetKinematic(true);
    }
    Transform& transform = car.GetTransform();
    transform.SetParent(&stand, false);
    transform.SetLocalPosition({});
    transform.SetLocalRotation({});
    transform.SetLocalScale(Vec3::One());
}
