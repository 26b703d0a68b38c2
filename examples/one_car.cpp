// One car, one invader, one bite: the game with nothing around it. It needs no window and no saved game.
//
//     tools/build release one_car && build/release/one_car

#include "engine/app/app.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "game/actors/car_enemy.h"
#include "game/actors/car_player.h"

#include <cstdio>

// Whoever lets others fight says who is on the field. A level and a match do the same, with more to tell.
class Field : public Tracked, public AbstractFight {
public:
    Field() {
        OpenFight();
        BeginPlay(); // from now on cars drive and teeth hurt
    }
    ActorList GetActors() const override {
        ActorList actors;
        for (const auto& car : cars)
            if (car) car->ListActors(actors); // a train lists its wagons as well
        return actors;
    }
    std::vector<Ref<Car>> cars; // a `Ref` tests false when its target is gone
};

// An object, its parts and what its components can do stand in a template. Here it is `assets/templates/PATH.xml`.
template<class T> T& Put(Field& field, const char* path, Vec3 place, Teams team) {
    SceneObject& object = *Templates::Make(path);
    object.GetTransform().SetPosition(place);
    object.SetActive(true);
    T& car = *object.Get<T>();
    car.SetTeam(team); // teeth are for other teams
    car.Init();
    field.cars.push_back(&car);
    return car;
}

int main() {
    if (!App::Open("flat")) return 1; // `assets/scenes/flat.xml`: even ground under a sun
    Frame::Advance(1.0f / 60);        // scenes change between two frames
    Field field;
    auto& player = Put<Car_Player>(field, "cars/beetle", {0, 0.1f, 0}, Teams::Team_1);
    auto& invader = Put<Car_Enemy>(field, "enemies/enemy_01_01", {0, 0.1f, 10}, Teams::Team_2);

    // Events end with their owner, here the field.
    int bites = 0;
    invader.onTakeDamage().Add(field, [&](IActor*, Car::DamageType, float) { ++bites; });
    Fight::onKill().Add(
        field, [&](const Fight::Kill& kill) { std::printf("%s, after %d bites\n", kill.hit.attacker == &player ? "Eaten" : "Dead", bites); });

    // Somebody has to drive: a drive controller is asked in every step. Without one a car goes straight on, if it may.
    player.MoveForward();
    invader.Stop();

    // Frames of a sixtieth of a second run as fast as the machine can. Physics takes a step every fiftieth.
    for (int frame = 0; frame < 60 * 20 && !invader.IsDeath(); ++frame) Frame::Advance(1.0f / 60);
    const bool isEaten = invader.IsDeath();
    Frame::Reset(); // all objects go
    return isEaten ? 0 : 1;
}
