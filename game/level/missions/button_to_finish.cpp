#include "game/level/finish.h"
#include "game/level/level_controller.h"
#include "game/level/object_placer.h"

namespace {
/// Press all buttons by driving onto them. After a while an arrow points to those that are left. In some levels the last button calls
/// a helicopter; if the player reaches it too late, all buttons have to be pressed again.
class ButtonToFinishMission : public Mission {
    void Build(ObjectPlacer& placer) const override {
        placer.PutAt(placer.pads.at(0), "things/heliport");
        placer.PutAt(placer.pads.at(1), "things/finish_button");
        std::vector<Vec3> positions = {placer.start.position, placer.pads[1].position};
        for (int i = 1; i < int(TargetCount); ++i)
            if (const auto* button = placer.PutFarFrom(positions, "things/finish_button")) positions.push_back(button->GetTransform().Position());
    }
    bool HasGuardsAlongRoute() const override { return true; }
    void Begin(Level_Controller& level) override {
        const float time = _row.TimerForMissionButtonToFinish;
        _heliport = time > 0 ? LevelFinishAfterMission::Find() : nullptr;
        for (auto* button : Scenes::FindAll<ButtonForMissionGoToFinishAfterButton>()) {
            _buttons.push_back(button);
            button->onPress.Add(*this, [this, &level, time] {
                if (IsHelicopterCalled()) {
                    AddCounter(1); // unlike `Count`, doesn't win the level: the player still has to reach the helicopter
                    _heliport->WaitForPlayer(time);
                } else Count();
                level.Missions->onNextStep();
            });
        }
        if (!_heliport) return;
        _heliport->onReach.Add(*this, [this, &level] {
            level.Missions->MissionCompletedGoFinish = true;
            Count(0);
            _heliport->StartFlyCopterToPlayer();
        });
        _heliport->onLate.Add(*this, [this, &level] {
            for (const auto& button : _buttons) button->SetButtonState_OFF();
            SetCounter(0);
            level.Missions->onNextStep();
        });
    }
    Objects Targets() override {
        if (IsHelicopterCalled()) return {&_heliport->Object()};
        Objects waiting;
        if (!_row.NeedArrowForMissionButtonToButton || Level_Controller::Instance()->Tally.seconds < _row.TimeToArrow) return waiting;
        for (const auto& button : _buttons)
            if (button && !button->IsOn()) waiting.push_back(&button->Object());
        return waiting;
    }
    std::string HintIcon() const override { return IsHelicopterCalled() ? "location-arrow" : Picture(); }

    /// True once all buttons are pressed and the player has to reach the helicopter in time.
    bool IsHelicopterCalled() const {
        return _heliport && std::ranges::all_of(_buttons, [](const auto& button) { return button->IsOn(); });
    }

    std::vector<Ref<ButtonForMissionGoToFinishAfterButton>> _buttons;
    Ref<LevelFinishAfterMission> _heliport; // null if pressing the last button wins the level
};
const Mission::Registration<ButtonToFinishMission> registration("ButtonToFinish");
}
