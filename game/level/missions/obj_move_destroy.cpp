#include "engine/scene/scenes.h"
#include "game/level/destructibles/destruct_object.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Push containers away from their places.
class ObjMoveDestroyMission : public Mission {
    void Build(ObjectPlacer& placer) const override { placer.Put("things/container", int(TargetCount) + 1); } // one to spare
    void Begin(Level_Controller&) override {
        for (auto* object : Scenes::FindAll<ObjectMoveToDestroy>()) {
            if (!object->MissionON) continue;
            _objects.push_back(object);
            object->onDestruct.Add(*this, [this] { Count(); });
        }
    }
    Objects Targets() override {
        Objects standing;
        for (const auto& object : _objects)
            if (object && !object->IsDestroyed()) standing.push_back(&object->Object());
        return standing;
    }

    std::vector<Ref<ObjectMoveToDestroy>> _objects;
};
const Mission::Registration<ObjMoveDestroyMission> registration("ObjMoveDestroy");
}
