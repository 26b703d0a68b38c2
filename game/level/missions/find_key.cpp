#include "engine/scene/scenes.h"
#include "game/level/carried_objects.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Kill the thief and bring its card key to the panel that calls the helicopter.
class FindKeyMission : public Mission {
    void Build(ObjectPlacer& placer) const override {
        placer.PutAt(placer.pads.at(0), "things/heliport");
        placer.PutAt(placer.pads.at(2), "things/control_panel");
        placer.BeginFarFrom(placer.start.position, 25);
        if (SceneObject* thief = placer.Put("enemies/key_thief")) thief->SetActive(true);
    }
    void Begin(Level_Controller&) override {
        _panel = Scenes::FindFirst<FinishHeliportControlPanel>();
        if (!_panel) return;
        _panel->onUnlock.Add(*this, [this] { AddCounter(1); }); // unlike `Count`, doesn't win the level yet
        _panel->onFinish.Add(*this, [this] { Count(0); });
    }
    Objects Targets() override {
        if (Car_Enemy* thief = Level_Controller::AliensFactory->GetEnemyWithCardKey()) return {&thief->Object()};
        if (!_key) _key = Scenes::FindFirst<CardKeyObject>();
        if (IsCarried()) return _panel ? Objects{&_panel->Object()} : Objects();
        return _key ? Objects{&_key->Object()} : Objects();
    }
    std::string HintIcon() const override { return IsCarried() ? "front:control_panel" : Picture(); }

    bool IsCarried() const { return _key && _key->IsTaken(); }

    Ref<FinishHeliportControlPanel> _panel;
    Ref<CardKeyObject> _key; // null until the thief is dead
};
const Mission::Registration<FindKeyMission> registration("FindKey");
}
