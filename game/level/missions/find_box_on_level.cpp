#include "game/level/level_controller.h"
#include "game/level/prizes.h"

namespace {
/// Find the gift box that the map has announced for this level. It is in one of several hiding places.
class FindBoxMission : public Mission {
    void Begin(Level_Controller& level) override {
        level.onGiftBox.Add(*this, [this, &level] {
            if (level.Tally.BoxOnLevel_Collect) Count(); // gift boxes thrown out of wagons don't count
        });
        _box = Scenes::FindFirst<BoxOnLevel_Giftboxes>();
    }
    Objects Targets() override { return _box ? Objects{&_box->Object()} : Objects(); }
    bool HasArrow() const override { return false; }
    bool HasCount() const override { return false; }

    Ref<BoxOnLevel_Giftboxes> _box;
};
const Mission::Registration<FindBoxMission> registration("FindBox_onLevel");
}
