#pragma once

#include "engine/physics/collider.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"

#include <vector>

/// Boxes that grow or shrink in every step: some as colliders, some as objects with all they have. A and Q add more of them, C
/// removes all, S turns growing into shrinking.
class testPhisic : public Component {
public:
    FIELDS_OF(Component, obj, txt, btn1, btn2, btn3)

protected:
    void OnEnabled() override;
    void OnStep() override;

private:
    SceneObject& Copy();
    void AddColliders();
    void AddObjects();
    void Clear();

    Ref<SceneObject> obj;
    Ref<Text> txt;
    Ref<Button> btn1, btn2, btn3;
    std::vector<Ref<BoxCollider>> listcolliders;
    std::vector<Ref<Transform>> listGameObject;
    int col = 1;
};

/// For the player's turrets: R lets each one shoot once and then rest, T lets them shoot by themselves again.
class ShootOnButton_forTESTs : public Component {
    FIELDS_OF(Component)

protected:
    void OnFrame() override;
};
