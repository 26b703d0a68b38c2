#include "game/hud/hud_missions.h"

#include "engine/core/text.h"
#include "engine/scene/scenes.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/contracts/fight.h"
#include "game/data/config/enemies.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

COMPONENT(HUD_Mission_Item)
COMPONENT(HUD_Missions)
COMPONENT(HUD_MissionReminder)

namespace {
std::string WordsFor(const Mission& mission) { return Localizator::ByKey(MissionsConfig::Instance().GetDescriptionOnLevel(mission.MissionType)); }
}

void HUD_Mission_Item::Init(const Mission& mission) {
    _isCompleate = false;
    MissionType = mission.MissionType;
    _targetCount = mission.TargetCount;
    if (Ico) Pictures::Show(*Ico, mission.Picture());
    const auto* boss = EnemiesConfig::Instance().GetEnemyByType(mission.Boss());
    _isForBoss = boss != nullptr;
    if (Description) Description->SetText(boss ? Localizator::ByKey(boss->name) : WordsFor(mission));
    if (CurrentText) CurrentText->Object().SetActive(boss || mission.HasCount());
    if (ProgressBar && boss) ProgressBar->color = Color::Hex(0xFF3B30);
    CounterCheng(0);
}
void HUD_Mission_Item::CounterCheng(float current) {
    const bool isComplete = current >= _targetCount, wasComplete = std::exchange(_isCompleate, isComplete);
    if (isComplete && wasComplete) return; // the count may keep growing
    if (CurrentText)
        CurrentText->SetText(isComplete   ? "<icon=check>"
                             : _isForBoss ? ""
                                          : Format("<color=#FFD21F>{}</color><size=32>/{}</size>", current, _targetCount));
    if (ProgressBar) ProgressBar->SetValue(_isForBoss ? 1 : _targetCount > 0 ? current / _targetCount : 1);
    if (CompleateAnimator) {
        CompleateAnimator->SetTrigger("is_INCREASED");
        CompleateAnimator->SetBool("is_COMPLETE", isComplete);
    }
}
void HUD_Mission_Item::OnFrame() {
    if (!_isForBoss || _isCompleate) return;
    if (!_boss)
        for (IActor* actor : Fight::GetActors())
            if (actor->CurrentActorType() == ActorType::Boss) _boss = dynamic_cast<Car*>(actor);
    if (_boss && _boss->Object().IsActive()) ShowHitPoints(); // keeps the hit points up to date behind the defeat screen, too
}
void HUD_Mission_Item::ShowHitPoints() {
    ActorList parts; // more than one if the boss is a train
    _boss->ListActors(parts);
    float left = 0, all = 0;
    for (const IActor* part : parts) {
        left += std::max(0.0f, part->CurrentHP());
        all += part->MaxHP();
    }
    if (all <= 0 || std::exchange(_hitPoints, int(std::ceil(left))) == int(std::ceil(left))) return;
    if (CurrentText) CurrentText->SetText(std::to_string(_hitPoints));
    if (ProgressBar) ProgressBar->SetValue(left / all);
    const int lost = int(3 * (1 - left / all));
    if (std::exchange(_lostThirds, lost) < lost && CompleateAnimator) CompleateAnimator->SetTrigger("is_HURT");
}
void HUD_Mission_Item::Switch(bool on) {
    if (ShowAnimator) ShowAnimator->SetBool(AnimatorParams::IsOn, on);
}

void HUD_Missions::Init(const std::vector<std::shared_ptr<Mission>>& missions) {
    _main = missions.front().get();
    for (const auto& mission : missions) {
        HUD_Mission_Item& item = Templates::Copy(*_item, _item->GetTransform().Parent());
        item.Object().SetActive(true);
        item.Init(*mission);
        mission->OnChengCounter = [self = Ref<HUD_Mission_Item>(&item)](float count) {
            if (self) self->CounterCheng(count);
        };
        _missions.push_back(&item);
    }
    _item->Object().SetActive(false);
}
void HUD_Missions::ShowAllMissions() {
    for (const auto& item : _missions) item->Show();
}
void HUD_Missions::HideAllMissions() {
    for (const auto& item : _missions) item->Hide();
    ShowTimeToFinish(0);
}
void HUD_Missions::ShowTimeToFinish(int seconds) {
    TextTimerForMissionButtonToFinish->Object().SetActive(seconds > 0);
    if (seconds > 0)
        TextTimerForMissionButtonToFinish->SetText(Format("{} <color=#FFFFFF>{}</color>", Localizator::ByKey("REACH THE FINISH"), seconds));
}

void HUD_MissionReminder::Init(const Mission& mission) {
    if (_tutorialOff) {
        Object().SetActive(false);
        return;
    }
    if (Ico) {
        Pictures::Show(*Ico, mission.Picture());
        if (Ico->IsModel()) Ico->color = Color::Hex(0xFFFFFF); // a model keeps its own colors
    }
    if (Description_Text) Description_Text->SetText(WordsFor(mission));
    if (Current_Text) Current_Text->SetText(mission.HasCount() ? Format("{}<size=44>/{}</size>", mission.Counter, mission.TargetCount) : "");
    Show();
}
void HUD_MissionReminder::TutorialOff() {
    _tutorialOff = true;
    Object().SetActive(false);
}
