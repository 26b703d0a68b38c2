#include "game/actors/car_civil_train.h"

#include "engine/core/log.h"
#include "engine/scene/scenes.h"
#include "engine/sound/sound.h"
#include "game/actors/bar_system.h"
#include "game/contracts/fight.h"
#include "game/data/config/levels.h"
#include "game/data/config/train_wagons.h"

COMPONENT(CarCivilTrain)

void CarCivilTrain::OnEnabled() {
    Car_Civil::OnEnabled();
    Body_RB->SetKinematic(true);
    if (hpBarSystem) hpBarSystem->Show(false);
}
void CarCivilTrain::OnFirstFrame() {
    Car_Civil::OnFirstFrame();
    for (const auto& wagon : _wagons) wagon->Run();
}
void CarCivilTrain::OnFrame() {
    Car_Civil::OnFrame();
    if (Rolling) Rolling->SetPlaying(canMove && Fight::IsGamePlay());
}

void CarCivilTrain::Init() {
    Car_Civil::Init();
    for (const auto& wagon : _wagons) {
        wagon->SetTargetsTypes(TargetsTypes());
        wagon->SetTeam(Team());
        wagon->Init();
    }
}
void CarCivilTrain::SetTeam(Teams team) {
    Car_Civil::SetTeam(team);
    for (const auto& wagon : _wagons) wagon->SetTeam(team);
}

void CarCivilTrain::MakeWagons(const LevelsConfig::LevelClass::Train& config) {
    canMove = config.CanMove;
    if (config.Wagons.empty()) Log::Error("Zero wagons, configurate this lvl");
    std::vector<CivilWagonDrop*> made;
    for (const auto& entry : config.Wagons) {
        const auto* kind = TrainWagonsConfig::Instance().GetByType(TrainWagonsConfig::Wagon::Type(entry.Type));
        SceneObject* object = kind ? Templates::Make(kind->prefab, canMove ? nullptr : &GetTransform()) : nullptr;
        auto* wagon = object ? object->Get<CivilWagonDrop>() : nullptr;
        if (!wagon) continue;
        wagon->hp.SetMax(float(entry.Health));
        wagon->hp.SetCurrent(float(entry.Health));
        // The wagons of a stationary train are lined up behind the locomotive.
        if (!canMove)
            wagon->GetTransform().SetLocalPosition({0, 0, 0.25f - offsetBeetwenWagons - float(made.size()) * (0.17f + offsetBeetwenWagons)});
        made.push_back(wagon);
        _wagons.push_back(wagon);
    }
    if (TrainDrop()) TrainDrop()->GenerateDropInWagons(made);
}

void CarCivilTrain::ListActors(ActorList& actors) {
    Car_Civil::ListActors(actors);
    for (const auto& wagon : _wagons)
        if (wagon) actors.push_back(wagon.Get());
}
std::vector<Ref<Transform>> CarCivilTrain::GetMoveTransforms() const {
    std::vector<Ref<Transform>> transforms = {&GetTransform()};
    for (const auto& wagon : _wagons) transforms.push_back(&wagon->GetTransform());
    return transforms;
}
