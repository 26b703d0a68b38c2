#include "engine/scene/scenes.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Destroy nests.
class DestructObjectMission : public Mission {
    void Build(ObjectPlacer& placer) const override { placer.Put("things/nest", int(TargetCount) + 1); } // one to spare
    void Begin(Level_Controller&) override {
        for (auto* object : Scenes::FindAll<DestructObject>()) {
            if (!object->MissionON) continue;
            _objects.push_back(&object->Object());
            object->onDestruct.Add(*this, [this] { Count(); });
        }
    }
    Objects Targets() override {
        Objects whole;
        for (const auto& object : _objects)
            if (object) whole.push_back(object.Get());
        return whole;
    }

    std::vector<Ref<SceneObject>> _objects;
};
const Mission::Registration<DestructObjectMission> registration("DestructObject");
}
