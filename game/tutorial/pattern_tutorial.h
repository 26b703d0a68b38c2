#pragma once

#include "game/data/config/tutorial.h"
#include "game/tutorial/tutorial_ui.h"

/// One step of a tutorial lesson: what the snail (`GizmoTutorial`) says, and what the player has to do. Derived classes define the
/// task.
class AbstractStageTutorial : public Component {
public:
    using GizmoData = GizmoTutorial::Data;

    Event<> onRun, onComplete;

    void Init(TutorialUI& ui) { _ui = &ui; }
    void Run();
    /// Called when the player has done the task, or can't do it.
    void Complete();
    /// Releases everything that the step uses; also called when the lesson is skipped.
    void Leave();

    bool IsCompleted() const { return _isCompleted; }
    bool IsRunned() const { return _isRunned; }
    ::TutorialUI& TutorialUI() const { return *_ui; }

    FIELDS_OF(Component, _gizmoData, _actionVisualSkipTutorial)

protected:
    /// Sets the task: what to wait for and what to highlight.
    virtual void SetTask() = 0;
    virtual void OnLeave() {}

    /// Dims everything except `widget`, and points the arrow at it or at `arrowPlace`. Completes the step if `widget` is null.
    void Highlight(Widget* widget, const Widget* arrowPlace = nullptr);
    /// Completes the step when `event` is raised and `fits`, if given, returns true.
    template<class... Args> void CompleteOn(Event<Args...>& event, std::type_identity_t<std::function<bool(Args...)>> fits = {}) {
        _subscriptions.push_back(event.Add(*this, [this, fits](Args... args) {
            if (!fits || fits(args...)) Complete();
        }));
    }

private:
    /// Completes the step if its widget can't be pressed for a while, so that the player never gets stuck.
    Routine Watch();

    Ref<::TutorialUI> _ui;
    GizmoData _gizmoData;
    ItemUISkipTutorial::VisualActions _actionVisualSkipTutorial = ItemUISkipTutorial::VisualActions::None;
    bool _isCompleted = false, _isRunned = false;

    std::vector<Subscription> _subscriptions;
    Ref<Widget> _wanted;
};

/// A tutorial lesson. Its steps are the objects below it, in order. Once completed, it never runs again.
class AbstractPatternTutorial : public Component {
public:
    using PatternType = TutorialConfig::Pattern::Type;

    Event<> onSkipped, onComplete;

    void Init(TutorialUI& ui);
    void Run();
    void Skip();

    PatternType Type() const { return _type; }
    const std::vector<Ref<AbstractStageTutorial>>& Stages() const { return _stages; }
    bool ActivePatern() const { return _isRunning; }

    FIELDS_OF(Component, _type)

private:
    void NextStage();
    void Complete();

    PatternType _type{};
    std::vector<Ref<AbstractStageTutorial>> _stages;
    int _currenStageIndex = -1;
    bool _isRunning = false;
    Subscription _stageEndSubscription;
};

class MapPatternTutorial : public AbstractPatternTutorial {
public:
    FIELDS_OF(AbstractPatternTutorial)
};
class GaragePatternTutorial : public AbstractPatternTutorial {
public:
    FIELDS_OF(AbstractPatternTutorial)
};
