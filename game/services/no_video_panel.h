#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/controls.h"

/// Says that there is no film to watch now.
class NoVideoPanel : public Component {
public:
    static void LoadPane();

    FIELDS_OF(Component, btnClose, anim)

protected:
    void OnEnabled() override;

private:
    Routine Appear();

    Ref<Button> btnClose;
    Ref<Animator> anim;
};
