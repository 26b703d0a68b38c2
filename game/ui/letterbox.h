#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/controls.h"

#include <functional>

/// Bands above and below while something plays by itself, `templates/ui/letterbox`, with a button that skips it.
class Letterbox : public Component {
public:
    /// Without `onSkip` there is no button. Within another cut scene it only changes what skip does.
    void Show(std::function<void()> onSkip);
    void Hide();
    /// What was given to `Show` runs once.
    void Skip();

    FIELDS_OF(Component, _animator, _skipButton)
    METHODS_OF(Component, Skip)

private:
    Routine SwitchOffLater();

    Ref<Animator> _animator;
    Ref<SceneObject> _skipButton;
    std::function<void()> _onSkip;
    RoutineHandle _switchesOff;
};
