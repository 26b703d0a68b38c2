#include "engine/scene/scenes.h"
#include "game/level/check_points.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Drive through gates along the route, one after the other.
class CheckPointMission : public Mission {
    void Build(ObjectPlacer& placer) const override { placer.PutGates("level/gate", int(TargetCount)); }
    bool HasGuardsAlongRoute() const override { return true; }
    void Begin(Level_Controller& level) override {
        auto* gates = Scenes::FindFirst<CheckPointsController>();
        if (!gates) return;
        const auto show = [this, &level](SceneObject& gate) {
            _gate = &gate;
            level.Missions->onNextTarget();
        };
        gates->onActiveNextCheckPoint.Add(*this, show);
        gates->onTriggerCheckPoint.Add(*this, [this](int) { Count(); });
        if (SceneObject* first = gates->GetCurrentCheckPointAndActive()) show(*first);
    }
    Objects Targets() override { return _gate ? Objects{_gate.Get()} : Objects(); }

    Ref<SceneObject> _gate;
};
const Mission::Registration<CheckPointMission> registration("CheckPoint");
}
