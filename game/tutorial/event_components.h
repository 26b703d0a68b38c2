#pragma once

#include "game/services/analytics_manager.h"
#include "game/tutorial/pattern_tutorial.h"

// Components that react when a tutorial lesson or one of its steps starts or ends. Attach each of them to the object of its lesson or
// step.

/// Reacts to an event of the lesson or step on the same object.
template<class Owner, Event<> Owner::*event, bool isOnce> class TutorialEvent : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnCreated() override {
        _owner = Get<Owner>();
        _subscription = (_owner.Get()->*event).Add(*this, [this] {
            if (isOnce) _subscription.End();
            Act();
        });
    }
    virtual void Act() = 0;
    Ref<Owner> _owner;

private:
    Subscription _subscription;
};
using AbstractEventOnCompleteStageTutorial = TutorialEvent<AbstractStageTutorial, &AbstractStageTutorial::onComplete, true>;
using AbstractEventOnRunStageTutorial = TutorialEvent<AbstractStageTutorial, &AbstractStageTutorial::onRun, false>;
using AbstractEventOnCompletedPatternTutorial = TutorialEvent<AbstractPatternTutorial, &AbstractPatternTutorial::onComplete, true>;
using AbstractEventOnSkippedPatternTutorial = TutorialEvent<AbstractPatternTutorial, &AbstractPatternTutorial::onSkipped, true>;

/// An analytics event that is logged once per saved game.
struct TutorialAnalytics {
    AnalyticsManager::EventCategoty _eventCategoty = AnalyticsManager::EventCategoty::tutorial_flow_new;
    AnalyticsManager::EventAction _eventAction = AnalyticsManager::EventAction::tutorial_flow_new;
    std::string _eventString, _eventStringFA;
    void LogEvents() const;
};

class AnalyticsOnCompleteStageTutorial : public AbstractEventOnCompleteStageTutorial, private TutorialAnalytics {
public:
    FIELDS_OF(AbstractEventOnCompleteStageTutorial, _eventCategoty, _eventAction, _eventString, _eventStringFA)

protected:
    void Act() override { LogEvents(); }
};

class AnaliticsEventOnCompletedPatternTutorial : public AbstractEventOnCompletedPatternTutorial, private TutorialAnalytics {
public:
    FIELDS_OF(AbstractEventOnCompletedPatternTutorial, _eventCategoty, _eventAction, _eventString)

protected:
    void Act() override;
};

class AnaliticsEventOnSkippedPatternTutorial : public AbstractEventOnSkippedPatternTutorial, private TutorialAnalytics {
public:
    AnaliticsEventOnSkippedPatternTutorial() { _eventAction = AnalyticsManager::EventAction::tutorial_skipped; }
    FIELDS_OF(AbstractEventOnSkippedPatternTutorial, _eventCategoty, _eventAction, _eventString, _eventStringFA)

protected:
    void Act() override { LogEvents(); }
};

/// Keeps the widgets in `_objects` above the dimmed backdrop until the lesson ends.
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
