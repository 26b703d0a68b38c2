#include "game/contracts/items.h"
#include "game/level/collectibles.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Collect rubies, whether from the road or dropped by cars.
class RubyMission : public Mission {
    void Build(ObjectPlacer& placer) const override { placer.Put("bonuses/ruby", int(TargetCount)); }
    void Begin(Level_Controller& level) override {
        _bonuses = level.Collectibles();
        level.onAddResource.Add(*this, [this](ResourcesType type, int quantity) {
            if (type == ResourcesType::Ruby) Count(float(quantity));
        });
    }
    Objects Targets() override {
        Objects rubies;
        for (const auto& bonus : _bonuses->GetAllCollectible())
            if (bonus && bonus->TypeObj == CollectibleObject::Types::Ruby && bonus->IsTargetingArrow && bonus->IsActive())
                rubies.push_back(&bonus->Object());
        return rubies;
    }

    Ref<CollectibleObjects_Level> _bonuses;
};
const Mission::Registration<RubyMission> registration("Ruby");
}
