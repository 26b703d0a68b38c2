#pragma once

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/ui/controls.h"
#include "game/ui/panel.h"

#include <functional>
#include <vector>

/// The player's car, to be looked at.
class LaunchPad_Car : public Component {
public:
    FIELDS_OF(Component, _isBeforeGator)

protected:
    void OnCreated() override;

private:
    bool _isBeforeGator = false; ///< the scene tells of a time when the gator wasn't free
};

/// The ship on its deck, part by part, and the cart that brings the next one.
class LaunchPad_Platform : public Component {
public:
    struct Part {
        int ID = 0;
        Ref<Animator> PartAniamtor; ///< on the ship: is_ON mounts it, "passive" is mounted
        Ref<SceneObject> Part_Obj;  ///< on the cart
        FIELDS(ID, PartAniamtor, Part_Obj)
    };

    /// As the saved game says, without a move.
    void Init();
    void SetAnimationPart(int id);
    /// The cart brings that part; it drives away when the part isn't there to be mounted.
    void Deliver(int id);

    FIELDS_OF(Component, RocketParts, DeliveryAnimator)

private:
    std::vector<Part> RocketParts;
    Ref<Animator> DeliveryAnimator;
};

/// The ship as blocks. One of them is chosen; below it stands what can be done about it.
class LaunchPad_UI_Display : public AnimPanel {
public:
    struct Section {
        int ID = 0;
        Ref<Animator> ButtonAnimator; ///< is_OK mounted, is_READY found, is_ACTIVE chosen
        Ref<Button> ButtonSection;
        FIELDS(ID, ButtonAnimator, ButtonSection)
    };

    /// Chooses the part that can be mounted, else the first that is missing. May be repeated.
    void Init();
    void ReInit();

    Event<int> onPressSection, onInstall, onFind; ///< with the part

    FIELDS_OF(AnimPanel, Sections, InfoAnimator, InstallBut, FindBut)

protected:
    void OnCreated() override;

private:
    void PressSection(int id);

    std::vector<Section> Sections;
    Ref<Animator> InfoAnimator; ///< of the chosen one: is_READY, is_INSTALLED; is_COMPLETED of the ship
    Ref<Button> InstallBut, FindBut;
    int _lastActiveSection = 0;
};
