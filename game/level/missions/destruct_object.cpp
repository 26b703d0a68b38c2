#include "engine/scene/scenes.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/level_controller.h"
#include "game/level/road.h"

namespace {
/// Destroy nests.
class DestructObjectMission : public Mission {
    void Build(Road& road) const override { road.Put("things/nest", int(TargetCount) + 1); } // one to spare
    void Begin(Level_Controller&) override {
        for (auto* thing : Scenes::FindAll<DestructObject>()) {
            if (!thing->MissionON) continue;
            _things.push_back(&thing->Object());
            thing->onDestruct.Add(*this, [this] { Count(); });
        }
    }
    Objects Targets() override {
        Objects whole;
        for (const auto& thing : _things)
            if (thing) whole.push_back(thing.Get());
        return whole;
    }

    std::vector<Ref<SceneObject>> _things;
};
const Mission::Kind<DestructObjectMission> kind("DestructObject");
}
