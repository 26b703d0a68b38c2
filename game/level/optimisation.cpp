#include "game/level/optimisation.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/scene/scenes.h"
#include "game/actors/car_civil_train.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"

COMPONENT(OptimizeCivilCarByDist)
COMPONENT(DisablingRotatorByDistance)

void OptimizeCivilCarByDist::OnStep() {
    const auto* level = Level_Controller::Instance();
    if (!level || !level->Player() || Fight::IsOver() || ++_steps <= MaxCountFixedFrame_CalcDist) return; // a cut scene then hides the cars
    const auto civils = AbstractLevelController::CivilFactory->GetAll();
    if (civils.empty()) return; // checks again in the next physics step
    _steps = 0;
    for (Car_Civil* civil : civils) {
        if (dynamic_cast<CarCivilTrain*>(civil)) continue; // a train's last wagon may still be in sight
        civil->Object().SetActive(!civil->IsDeath() && Distance(civil->Position(), level->Player()->Position()) < MinDistToDisableCarCivil);
    }
}

void DisablingRotatorByDistance::OnFirstFrame() {
    if (auto* level = Level_Controller::Instance()) level->onEndGame.Add(*this, [this] { Disable(); });
}
void DisablingRotatorByDistance::OnFrame() {
    const auto* level = Level_Controller::Instance();
    if (!level || !level->Player()) return;
    if (!std::exchange(_hasLooked, true))
        for (Rotator* rotator : Scenes::FindAll<Rotator>(Scenes::Which::All)) _rotatorsList.push_back(rotator);
    for (size_t i = _iterator; i < _rotatorsList.size(); i += 60)
        if (const auto& rotator = _rotatorsList[i])
            rotator->SetEnabled(Distance(rotator->GetTransform().Position(), level->Player()->Position()) < distance);
    _iterator = (_iterator + 1) % 60;
}
void DisablingRotatorByDistance::Disable() {
    SetEnabled(false);
    for (Rotator* rotator : Scenes::FindAll<Rotator>(Scenes::Which::All))
        if (rotator->NeedOffAfterFinishGame) rotator->SetEnabled(false);
}
