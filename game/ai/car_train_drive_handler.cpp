#include "game/ai/car_train_drive_handler.h"

#include "game/actors/bosses.h"
#include "game/actors/car_civil_train.h"
#include "game/ai/drive_train_points.h"
#include "game/contracts/fight.h"

COMPONENT(CarTrainDriveHandler)

void CarTrainDriveHandler::OnCreated() { Fight::onNewActor().Add(*this, &CarTrainDriveHandler::OnNewActor); }

void CarTrainDriveHandler::OnNewActor(IActor& actor) {
    if (!_smoothWayMono) return;
    if (auto* boss = dynamic_cast<CarBossTrain*>(&actor)) {
        boss->SetPosition({});
        boss->SetDriveController(
            std::make_shared<DriveTrainPoints>(_smoothWayMono->GetSmoothWayPoints(), boss->GetMoveTransforms(), boss->offsetBeetwenWagons, false));
        boss->RunDrive();
    } else if (auto* civil = dynamic_cast<CarCivilTrain*>(&actor)) {
        // A stationary train gets a drive that does nothing, since every car starts its drive in its first frame.
        if (!civil->CanMove()) return civil->SetDriveController(std::make_shared<DriveDontDoAnyThink>());
        civil->SetDriveController(std::make_shared<DriveTrainPoints>(_smoothWayMono->GetSmoothWayPoints(), civil->GetMoveTransforms(),
                                                                     civil->offsetBeetwenWagons, _smoothWayMono->IsReverse()));
        civil->RunDrive();
    }
}
