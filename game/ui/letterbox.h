#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/controls.h"

#include <functional>

/// Bands at the top and bottom during a cut scene, `templates/ui/letterbox`, with a button that skips it.
class Letterbox : public Component {
public:
    /// Without `onSkip` there is no skip button. During another cut scene this only changes what skipping does.
    void Show(std::function<void()> onSkip);
    void Hide();
    /// Calls the `onSkip` given to `Show`, but only once.
    void Skip();

    FIELDS_OF(Component, _animator, _skipButton)
    METHODS_OF(Component, Skip)

private:
    Routine SwitchOffLater();

    Ref<Animator> _animator;
    Ref<SceneObject> _skipButton;
    std::function<void()> _onSkip;
    RoutineHandle _switchOffRoutine;
};
