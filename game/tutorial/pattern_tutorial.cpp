#include "game/tutorial/pattern_tutorial.h"

#include "engine/core/log.h"
#include "engine/scene/time.h"
#include "game/data/progress/profile.h"

INTERFACE(AbstractStageTutorial)
COMPONENT(MapPatternTutorial)
COMPONENT(GaragePatternTutorial)

void AbstractStageTutorial::Run() {
    _isRunned = true;
    _ui->Gizmo->Do(_gizmoData);
    _ui->ItemUISkipTutorial->Do(_actionVisualSkipTutorial);
    onRun();
    SetTask();
}

void AbstractStageTutorial::Highlight(Widget* widget, const Widget* arrowPlace) {
    if (!widget) return Complete();
    _wanted = widget;
    _ui->Shade->ShowShade();
    _ui->Shade->AddObjectToExludeShade(*widget);
    _ui->Arrow->PointAt(arrowPlace ? arrowPlace : widget);
    Start(Watch());
}

Routine AbstractStageTutorial::Watch() {
    constexpr float Patience = 1.5f; // seconds for which the widget may be out of reach before the step is skipped
    for (float outOfReach = 0; outOfReach <= Patience;) {
        co_await NextFrame();
        const bool isInReach = _wanted && _wanted->IsRunning() && _wanted->ShownOpacity() > 0.01f && _wanted->IsInteractableInHierarchy();
        outOfReach = isInReach ? 0 : outOfReach + Time::RealDelta();
    }
    Complete();
}

void AbstractStageTutorial::Complete() {
    Leave();
    _isCompleted = true;
    onComplete();
}

void AbstractStageTutorial::Leave() {
    _isRunned = false;
    StopRoutines();
    for (auto& wait : _subscriptions) wait.End();
    _subscriptions.clear();
    if (_wanted) _ui->Shade->RemoveObjectExludeShade(*_wanted);
    _ui->Shade->HideShade();
    _ui->Arrow->PointAt(nullptr);
    OnLeave();
}

void AbstractPatternTutorial::Init(TutorialUI& ui) {
    for (AbstractStageTutorial* stage : Object().GetAllInChildren<AbstractStageTutorial>()) {
        stage->Init(ui);
        _stages.push_back(stage);
    }
}

void AbstractPatternTutorial::Run() {
    _isRunning = true;
    _currenStageIndex = -1;
    NextStage();
}

void AbstractPatternTutorial::NextStage() {
    if (++_currenStageIndex >= int(_stages.size())) return Complete();
    AbstractStageTutorial& stage = *_stages[size_t(_currenStageIndex)];
    _stageEndSubscription = stage.onComplete.Add(*this, [this] {
        _stageEndSubscription.End();
        NextStage();
    });
    stage.Run();
}

void AbstractPatternTutorial::Complete() {
    Log::Info("Completed Pattern");
    _isRunning = false;
    if (const auto saved = Progress::tutorial().FindBy(_type)) saved->Complete();
    onComplete();
}

void AbstractPatternTutorial::Skip() {
    if (!_isRunning) return;
    _stageEndSubscription.End();
    _stages.at(size_t(_currenStageIndex))->Leave();
    Complete();
    onSkipped();
}
