#pragma once

#include "game/data/config/tutorial.h"
#include "game/tutorial/tutorial_ui.h"

/// One step of a lesson: what the snail says, and what the player has to do then. Kinds of it say what that is.
class AbstractStageTutorial : public Component {
public:
    using GizmoData = GizmoTutorial::Data;

    Event<> onRun, onComplete;

    void Init(TutorialUI& ui) { _ui = &ui; }
    void Run();
    /// The player has done it, or can't.
    void Complete();
    /// The lesson is over before that: holds on to nothing any more.
    void Leave();

    bool IsCompleted() const { return _isCompleted; }
    bool IsRunned() const { return _isRunned; }
    ::TutorialUI& TutorialUI() const { return *_ui; }

    FIELDS_OF(Component, _gizmoData, _actionVisualSkipTutorial)

protected:
    /// Says what is wanted.
    virtual void Ask() = 0;
    virtual void OnLeave() {}

    /// All but this lies in the shade, and the arrow points there, or at a place of its own.
    void Want(Widget* widget, const Widget* arrowPlace = nullptr);
    /// `fits` may be left out.
    template<class... Args> void CompleteOn(Event<Args...>& event, std::type_identity_t<std::function<bool(Args...)>> fits = {}) {
        _waits.push_back(event.Add(*this, [this, fits](Args... args) {
            if (!fits || fits(args...)) Complete();
        }));
    }

private:
    /// Whoever waits for what can't be touched waits for nothing: after a while the step counts as done.
    Routine Watch();

    Ref<::TutorialUI> _ui;
    GizmoData _gizmoData;
    ItemUISkipTutorial::VisualActions _actionVisualSkipTutorial = ItemUISkipTutorial::VisualActions::None;
    bool _isCompleted = false, _isRunned = false;

    std::vector<Subscription> _waits;
    Ref<Widget> _wanted;
};

/// A lesson: its steps stand on the objects below it, in their order. Had once, it never comes again.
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
    Subscription _stageEnds;
};

class MapPatternTutorial : public AbstractPatternTutorial {
public:
    FIELDS_OF(AbstractPatternTutorial)
};
class GaragePatternTutorial : public AbstractPatternTutorial {
public:
    FIELDS_OF(AbstractPatternTutorial)
};
