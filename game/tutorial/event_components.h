#pragma once

#include "game/services/analytics_manager.h"
#include "game/tutorial/pattern_tutorial.h"

// What else happens when a lesson or one of its steps gets somewhere. Each stands on the object of that.

/// Hears one event of the step or lesson on its own object.
template<class Owner, Event<> Owner::*event, bool isOnce> class TutorialEvent : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnCreated() override {
        _owner = Get<Owner>();
        _hears = (_owner.Get()->*event).Add(*this, [this] {
            if (isOnce) _hears.End();
            Act();
        });
    }
    virtual void Act() = 0;
    Ref<Owner> _owner;

private:
    Subscription _hears;
};
using AbstractEventOnCompleteStageTutorial = TutorialEvent<AbstractStageTutorial, &AbstractStageTutorial::onComplete, true>;
using AbstractEventOnRunStageTutorial = TutorialEvent<AbstractStageTutorial, &AbstractStageTutorial::onRun, false>;
using AbstractEventOnCompletedPatternTutorial = TutorialEvent<AbstractPatternTutorial, &AbstractPatternTutorial::onComplete, true>;
using AbstractEventOnSkippedPatternTutorial = TutorialEvent<AbstractPatternTutorial, &AbstractPatternTutorial::onSkipped, true>;

/// What is told once in a saved game.
struct TutorialNews {
    AnalyticsManager::EventCategoty _eventCategoty = AnalyticsManager::EventCategoty::tutorial_flow_new;
    AnalyticsManager::EventAction _eventAction = AnalyticsManager::EventAction::tutorial_flow_new;
    std::string _eventString, _eventStringFA;
    void Tell() const;
};

class AnalyticsOnCompleteStageTutorial : public AbstractEventOnCompleteStageTutorial, private TutorialNews {
public:
    FIELDS_OF(AbstractEventOnCompleteStageTutorial, _eventCategoty, _eventAction, _eventString, _eventStringFA)

protected:
    void Act() override { Tell(); }
};

class AnaliticsEventOnCompletedPatternTutorial : public AbstractEventOnCompletedPatternTutorial, private TutorialNews {
public:
    FIELDS_OF(AbstractEventOnCompletedPatternTutorial, _eventCategoty, _eventAction, _eventString)

protected:
    void Act() override;
};

class AnaliticsEventOnSkippedPatternTutorial : public AbstractEventOnSkippedPatternTutorial, private TutorialNews {
public:
    AnaliticsEventOnSkippedPatternTutorial() { _eventAction = AnalyticsManager::EventAction::tutorial_skipped; }
    FIELDS_OF(AbstractEventOnSkippedPatternTutorial, _eventCategoty, _eventAction, _eventString, _eventStringFA)

protected:
    void Act() override { Tell(); }
};

class GizmoActionOnCompleteStageTutorial : public AbstractEventOnCompleteStageTutorial {
public:
    FIELDS_OF(AbstractEventOnCompleteStageTutorial, _gizmoData)

protected:
    void Act() override { _owner->TutorialUI().Gizmo->Do(_gizmoData); }

private:
    GizmoTutorial::Data _gizmoData;
};

class HidePanelsOnCompleteStageTutorial : public AbstractEventOnCompleteStageTutorial {
public:
    FIELDS_OF(AbstractEventOnCompleteStageTutorial, _panels)

protected:
    void Act() override {
        for (const auto& panel : _panels) panel->Hide();
    }

private:
    std::vector<Ref<AbstractPanel>> _panels;
};

class SkipPanelActionOnCompleteStageTutorial : public AbstractEventOnCompleteStageTutorial {
public:
    FIELDS_OF(AbstractEventOnCompleteStageTutorial, _actionVisualSkipTutorial)

protected:
    void Act() override { _owner->TutorialUI().ItemUISkipTutorial->Do(_actionVisualSkipTutorial); }

private:
    ItemUISkipTutorial::VisualActions _actionVisualSkipTutorial = ItemUISkipTutorial::VisualActions::None;
};

class ComponentActionOnRunStageTutorial : public AbstractEventOnRunStageTutorial {
public:
    CLASS_ENUM(ComponentActions, Enable, Disable)
    FIELDS_OF(AbstractEventOnRunStageTutorial, _action, _component)

protected:
    void Act() override { _component->SetEnabled(_action == ComponentActions::Enable); }

private:
    ComponentActions _action = ComponentActions::Enable;
    Ref<Button> _component;
};

/// They stay above the shade until the lesson ends.
class ExcludeFromShadeOnRunStageTutorial : public AbstractEventOnRunStageTutorial {
public:
    FIELDS_OF(AbstractEventOnRunStageTutorial, _objects)

protected:
    void Act() override {
        for (const auto& object : _objects) _owner->TutorialUI().Shade->AddObjectToExludeShade(*object);
    }

private:
    std::vector<Ref<Widget>> _objects;
};

class ShadeActionOnRunStageTutorial : public AbstractEventOnRunStageTutorial {
public:
    CLASS_ENUM(ShadeActions, Show, Hide)
    FIELDS_OF(AbstractEventOnRunStageTutorial, _action)

protected:
    void Act() override {
        auto& shade = *_owner->TutorialUI().Shade;
        _action == ShadeActions::Show ? shade.ShowShade() : shade.HideShade();
    }

private:
    ShadeActions _action = ShadeActions::Show;
};

/// For buttons: tells of each press.
class FA_eventsSell : public Component {
public:
    void Event(std::string eventName) { AnalyticsManager::LogEventFA(eventName); }
    FIELDS_OF(Component)
    METHODS_OF(Component, Event)
};
