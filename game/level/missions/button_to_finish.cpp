#include "game/level/finish.h"
#include "game/level/level_controller.h"
#include "game/level/road.h"

namespace {
/// Buttons to drive onto. Whoever hasn't found them by then is shown the way.
class ButtonToFinishMission : public Mission {
    void Build(Road& road) const override {
        road.PutAt(road.pads.at(0), "things/heliport");
        road.PutAt(road.pads.at(1), "things/finish_button");
        std::vector<Vec3> places = {road.start.position, road.pads[1].position};
        for (int i = 1; i < int(TargetCount); ++i)
            if (const auto* button = road.PutFarFrom(places, "things/finish_button")) places.push_back(button->GetTransform().Position());
    }
    bool IsOnTheWay() const override { return true; }
    void Begin(Level_Controller& level) override {
        for (auto* button : Scenes::FindAll<ButtonForMissionGoToFinishAfterButton>()) {
            _buttons.push_back(button);
            button->onPress.Add(*this, [this, &level] {
                Count();
                level.Missions->onNextStep();
            });
        }
    }
    Objects Targets() override {
        Objects waiting;
        if (!_row.NeedArrowForMissionButtonToButton || Level_Controller::Instance()->Tally.seconds < _row.TimeToArrow) return waiting;
        for (const auto& button : _buttons)
            if (button && !button->IsOn()) waiting.push_back(&button->Object());
        return waiting;
    }

    std::vector<Ref<ButtonForMissionGoToFinishAfterButton>> _buttons;
};
const Mission::Kind<ButtonToFinishMission> kind("ButtonToFinish");
}
