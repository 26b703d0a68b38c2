#pragma once

#include "game/tutorial/pattern_tutorial.h"

/// Runs the tutorial lessons of a scene, one at a time. The lessons are the objects below this component's object.
class AbstractSceneTutorial : public Component {
public:
    using PatternType = AbstractPatternTutorial::PatternType;

    /// Starts a lesson that the player hasn't completed yet. False if they have, or if another one is running.
    bool TryUniqueRunPattern(PatternType type);
    /// Null if the scene has no such lesson.
    AbstractPatternTutorial* FindPatternBy(PatternType type) const;

    FIELDS_OF(Component, _tutorialUI)

protected:
    void OnCreated() override;
    void OnDestroyed() override;

    bool IsRunning() const { return _pattern && _pattern->ActivePatern(); }

    Ref<TutorialUI> _tutorialUI;

private:
    void OnCompletedPattern();

    std::vector<Ref<AbstractPatternTutorial>> _patterns;
    Ref<AbstractPatternTutorial> _pattern; ///< the lesson that was started last
};
