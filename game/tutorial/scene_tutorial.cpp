#include "game/tutorial/scene_tutorial.h"

#include "engine/ui/focus.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/progress/reconcile.h"

void AbstractSceneTutorial::OnCreated() {
    for (AbstractPatternTutorial* pattern : Object().GetAllInChildren<AbstractPatternTutorial>()) {
        pattern->Init(*_tutorialUI);
        pattern->onComplete.Add(*this, &AbstractSceneTutorial::OnCompletedPattern);
        _patterns.push_back(pattern);
    }
    _tutorialUI->ItemUISkipTutorial->onSkip.Add(*this, [this] { _pattern->Skip(); });
}

void AbstractSceneTutorial::OnDestroyed() {
    if (IsRunning()) IsActiveTutorial() = false; // the player left the scene during a lesson
}

AbstractPatternTutorial* AbstractSceneTutorial::FindPatternBy(PatternType type) const {
    const auto found = std::ranges::find_if(_patterns, [type](const auto& pattern) { return pattern->Type() == type; });
    return found == _patterns.end() ? nullptr : found->Get();
}

bool AbstractSceneTutorial::TryUniqueRunPattern(PatternType type) {
    auto* pattern = FindPatternBy(type);
    if (!pattern || IsRunning() || ModifierProgressForTutorial::IsCompleted(type)) return false;
    IsActiveTutorial() = true;
    _pattern = pattern;
    pattern->Run();
    return true;
}

void AbstractSceneTutorial::OnCompletedPattern() {
    IsActiveTutorial() = false;
    _tutorialUI->Gizmo->Do(GizmoTutorial::Actions::Hide);
    _tutorialUI->Shade->RemoveAllObjectExludeShade();
    _tutorialUI->ItemUISkipTutorial->Do(ItemUISkipTutorial::VisualActions::Hide);
    Focus::Clear(); // otherwise it would return to the tab that started the lesson, which does nothing when pressed again
}
