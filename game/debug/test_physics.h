#pragma once

#include "engine/physics/collider.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"

#include <vector>

/// Boxes that grow or shrink in every physics step: some only as colliders, some as whole objects. Q adds colliders, A adds objects, C
/// removes all, S switches between growing and shrinking.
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

/// For testing the player's turrets: R makes each one fire once and then stop, T makes them fire by themselves again.
class ShootOnButton_forTESTs : public Component {
    FIELDS_OF(Component)

protected:
    void OnFrame() override;
};
