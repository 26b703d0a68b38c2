#pragma once

#include "engine/animation/animator.h"

/// Tells the player that no rewarded ad is available.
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
