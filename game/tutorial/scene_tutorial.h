#pragma once

#include "game/tutorial/pattern_tutorial.h"

/// The lessons of a scene. They stand on the objects below it, and one runs at a time.
class AbstractSceneTutorial : public Component {
public:
    using PatternType = AbstractPatternTutorial::PatternType;

    /// Runs a lesson that the player hasn't had. False when he has, or when one runs.
    bool TryUniqueRunPattern(PatternType type);
    /// Null when the scene has none of that kind.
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
    Ref<AbstractPatternTutorial> _pattern; ///< the last one that was started
};
