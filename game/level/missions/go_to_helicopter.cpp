#include "game/level/finish.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Survive until the helicopter has landed, then drive to the heliport.
class GoToHelicopterMission : public Mission {
    void Build(ObjectPlacer& placer) const override { placer.PutAt(placer.pads.at(0), "things/heliport"); }
    void Begin(Level_Controller& level) override {
        _heliport = LevelFinishAfterMission::Find();
        if (!_heliport) return;
        _heliport->HoldOut();
        _heliport->onReach.Add(*this, [this, &level] {
            level.Missions->MissionCompletedGoFinish = true;
            Count();
            _heliport->StartFlyCopterToPlayer();
        });
    }
    Objects Targets() override { return _heliport ? Objects{&_heliport->Object()} : Objects(); }

    Ref<LevelFinishAfterMission> _heliport;
};
const Mission::Registration<GoToHelicopterMission> registration("SubMission_GoToHelicopter");
}
