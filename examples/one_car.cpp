// One car, one invader, one bite: the game with nothing around it. It needs no window and no saved game.
//
//     tools/build release one_car && build/release/one_car

#include "engine/app/app.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "game/actors/car_enemy.h"
#include "game/actors/car_player.h"
#include "game/ai/drives.h"

#include <cstdio>

// A fight needs an object that lists the actors in play. Levels and arena matches implement the same interface.
class Field : public Tracked, public AbstractFight {
public:
    Field() {
        OpenFight();
        BeginPlay(); // cars drive and bites hurt from now on
    }
    ActorList GetActors() const override {
        ActorList actors;
        for (const auto& car : cars)
            if (car) car->ListActors(actors); // a train lists its wagons as well
        return actors;
    }
    std::vector<Ref<Car>> cars; // a `Ref` is false once its target is destroyed
};

// Creates a car from the template `assets/templates/PATH.xml`, which describes its objects and their components.
template<class T> T& Put(Field& field, const char* path, Vec3 position, Teams team) {
    SceneObject& object = *Templates::Make(path);
    object.GetTransform().SetPosition(position);
    object.SetActive(true);
    T& car = *object.Get<T>();
    car.SetTeam(team); // bites only hurt other teams
    car.Init();
    field.cars.push_back(&car);
    return car;
}

int main() {
    if (!App::OpenScene("flat")) return 1; // `assets/scenes/flat.xml`: even ground under a sun
    Frame::Advance(1.0f / 60);             // the scene is loaded at the start of a frame
    Field field;
    auto& player = Put<Car_Player>(field, "cars/beetle", {0, 0.1f, 0}, Teams::Team_1);
    auto& invader = Put<Car_Enemy>(field, "enemies/enemy_01_01", {0, 0.1f, 10}, Teams::Team_2);

    // Count the bites. Both handlers are removed when their owner, `field`, is destroyed.
    int bites = 0;
    invader.onTakeDamage().Add(field, [&](IActor*, Car::DamageType, float) { ++bites; });
    Fight::onKill().Add(
        field, [&](const Fight::Kill& kill) { std::printf("%s, after %d bites\n", kill.hit.attacker == &player ? "Eaten" : "Dead", bites); });

    // A drive controller steers a car in every step. Without one the car drives straight ahead, or stands still.
    player.SetDriveController(std::make_shared<DriveFollowTargetAI>(std::vector{ActorType::Enemy}));
    player.RunDrive();
    invader.Stop();

    // Frames of 1/60 s run as fast as the computer can. Physics steps are 1/50 s long.
    for (int frame = 0; frame < 60 * 20 && !invader.IsDeath(); ++frame) Frame::Advance(1.0f / 60);
    const bool isEaten = invader.IsDeath();
    Frame::Reset(); // destroys all objects
    return isEaten ? 0 : 1;
}
