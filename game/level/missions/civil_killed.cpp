#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Kill civilian cars. Those killed by others count, too. No arrow points to them.
class CivilKilledMission : public Mission {
    void Build(ObjectPlacer& placer) const override {
        if (placer.row.value("civils", 0.0f) < TargetCount) placer.LogShortage("civil cars");
    }
    void Begin(Level_Controller& level) override {
        level.CivilFactory->onDead.Add(*this, [this](Car_Civil&) { Count(); });
    }
    Objects Targets() override {
        Objects civils;
        for (Car_Civil* civil : Level_Controller::CivilFactory->GetAll()) civils.push_back(&civil->Object());
        return civils;
    }
    bool HasArrow() const override { return false; }
};
const Mission::Registration<CivilKilledMission> registration("CivilKilled");
}
