#include "game/level/traps/trap.h"

#include "game/actors/car_civil.h"
#include "game/actors/car_enemy.h"
#include "game/actors/car_player.h"
#include "game/contracts/game_states.h"
#include "game/shell/game.h"

INTERFACE(Trap)
COMPONENT(Trigger)
COMPONENT(TrapTrigger)

Car* FindCar(const Collider& collider, bool isPlayer, bool isEnemy, bool isCivil) {
    Car* car = collider.Object().Get<Car>();
    const bool counts = dynamic_cast<Car_Enemy*>(car)   ? isEnemy
                        : dynamic_cast<Car_Civil*>(car) ? isCivil
                                                        : dynamic_cast<Car_Player*>(car) && isPlayer;
    return counts ? car : nullptr;
}
void Toggle(const Ref<SceneObject>& on, const Ref<SceneObject>& off) {
    if (off) off->SetActive(false);
    if (on) on->SetActive(true);
}

Car* Trigger::FindCar(const Collider& other) const {
    const bool isEverybody = Game::CurrentState() == Game::GameState::TestRoom;
    return ::FindCar(other, TriggerOnPlayer || isEverybody, TriggerOnEnemy || isEverybody, TriggerOnCivil || isEverybody);
}

void Trigger::OnCreated() {
    if (auto* collider = Get<Collider>()) collider->SetTrigger(UseOnTriggerEnter || UseOnTriggerStay);
}
void Trigger::OnTriggerEnter(Collider& other) {
    const Ref<Car> car = FindCar(other);
    if (!car) return;
    if (auto* player = dynamic_cast<Car_Player*>(car.Get())) onTriggerEnterPlayerAction(other, *player);
    else if (auto* civil = dynamic_cast<Car_Civil*>(car.Get())) onTriggerEnterCivilAction(other, *civil);
    else if (auto* enemy = dynamic_cast<Car_Enemy*>(car.Get())) onTriggerEnterEnemyAction(other, *enemy);
    if (car) OnCarEnter(*car);
}
void Trigger::OnTriggerStay(Collider& other) {
    if (!UseOnTriggerStay) return;
    if (Car* car = FindCar(other)) OnCarStay(*car);
}
void Trigger::OnTriggerExit(Collider& other) {
    if (Car* car = FindCar(other)) OnCarExit(*car);
}

void TrapTrigger::OnCarEnter(Car& car) {
    if (trap) trap->OnCarEnter(car, Param);
}
void TrapTrigger::OnCarStay(Car& car) {
    if (trap) trap->OnCarStay(car, Param);
}
void TrapTrigger::OnCarExit(Car& car) {
    if (trap) trap->OnCarExit(car);
}
