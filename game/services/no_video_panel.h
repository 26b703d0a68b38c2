#pragma once

#include "engine/animation/animator.h"

/// Says that there is no film to watch now.
class NoVideoPanel : public Component {
public:
    static void LoadPane();
    void Close();

    FIELDS_OF(Component, anim)
    METHODS_OF(Component, Close)

protected:
    void OnEnabled() override { Start(Appear()); }

private:
    Routine Appear();

    Ref<Animator> anim;
};
