#include "engine/scene/scenes.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/level_controller.h"
#include "game/level/road.h"

namespace {
/// Push containers away from their places.
class ObjMoveDestroyMission : public Mission {
    void Build(Road& road) const override { road.Put("things/container", int(TargetCount) + 1); } // one to spare
    void Begin(Level_Controller&) override {
        for (auto* thing : Scenes::FindAll<ObjectMoveToDestroy>()) {
            if (!thing->MissionON) continue;
            _things.push_back(thing);
            thing->onDestruct.Add(*this, [this] { Count(); });
        }
    }
    Objects Targets() override {
        Objects standing;
        for (const auto& thing : _things)
            if (thing && !thing->IsDestroyed()) standing.push_back(&thing->Object());
        return standing;
    }

    std::vector<Ref<ObjectMoveToDestroy>> _things;
};
const Mission::Kind<ObjMoveDestroyMission> kind("ObjMoveDestroy");
}
