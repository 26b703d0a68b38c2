#include "engine/app/script.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/time.h"
#include "game/actors/car_player.h"
#include "game/bots/driver.h"
#include "game/contracts/fight.h"
#include "game/contracts/items.h"
#include "game/data/player_models.h"

#include <set>
#include <sstream>

//     weigh FILE [KIND ID]    measures the damage that the player does in a minute by biting, and with the item KIND ID if one
//                             is given. Writes both numbers to FILE. Used by tools/balance/items.py.

namespace {
struct Scale : Tracked {
    Teams own{};
    double bites = 0, item = 0;
    void Note(const IActor* attacker, Car::DamageType type, float damage) {
        using enum Car::DamageType;
        if (attacker ? attacker->Team() != own : type == Collision || type == Water || type == Undefine) return;
        const bool isBite = attacker && (type == Eat || type == EatTuboBite);
        (isBite ? bites : item) += damage;
    }
};

Routine Weigh(std::string what) {
    constexpr double Seconds = 60;
    std::istringstream words(what);
    std::string file, kind;
    EquipmentData item;
    words >> file >> kind >> item.id;
    while (!Fight::IsGamePlay()) co_await NextFrame();
    const Ref<Car_Player> car = dynamic_cast<Car_Player*>(Driver::FindCar());
    if (!car) {
        Log::Error("There is nobody to weigh");
        co_return;
    }
    BasePlayerModel model(nullptr, car->Team());
    if (const auto type = ParseEnum<EquipmentType>(kind)) {
        item.type = *type;
        model.SetSlots({std::make_shared<EquipmentSlot>(0, *type, true, item)});
    }
    car->ReInitEquipments(model);

    Scale scale;
    scale.own = car->Team();
    std::set<const IActor*> known;
    Driver driver({.bombs = item.type == EquipmentType::Bomb});
    for (const double begin = Time::Now(); car && Time::Now() < begin + Seconds; co_await NextFrame()) {
        for (IActor* actor : Fight::GetActors()) {
            if (!known.insert(actor).second) continue;
            if (auto* healed = dynamic_cast<Car*>(actor)) healed->TakeDamage(nullptr, Car::DamageType::Undefine, -1e6f); // keeps everyone alive
            if (actor->Team() != car->Team())
                actor->onTakeDamage().Add(scale, [&scale](IActor* attacker, Car::DamageType by, float damage) { scale.Note(attacker, by, damage); });
        }
        driver.Drive(*car);
    }
    if (!Files::Write(file, Format("{} {}", scale.bites, scale.item))) Log::Error("{} can't be written", file);
}
}

static const bool adds = AddScriptStep("weigh", Weigh);
