#pragma once

#include "engine/animation/animator.h"
#include "engine/render/model.h"
#include "engine/ui/controls.h"
#include "game/ui/panel.h"

#include <functional>
#include <vector>

/// Displays the player's car.
class LaunchPad_Car : public Component {
public:
    FIELDS_OF(Component, _isBeforeGator)

protected:
    void OnCreated() override;

private:
    bool _isBeforeGator = false; ///< the scene takes place before the player could own the Gator, and shows the first car instead
};

/// The ship on its deck, assembled from its parts, and the cart that delivers the next part.
class LaunchPad_Platform : public Component {
public:
    struct Part {
        int ID = 0;
        Ref<Animator> PartAniamtor; ///< the part on the ship; its flag is_ON plays the installation, its state "passive" shows the part installed
        Ref<SceneObject> Part_Obj;  ///< part on the cart
        FIELDS(ID, PartAniamtor, Part_Obj)
    };

    /// Shows the saved state, without playing the installation of parts.
    void Init();
    void SetAnimationPart(int id);
    /// Brings a part on the cart. The cart leaves if there is no such part to install.
    void Deliver(int id);

    FIELDS_OF(Component, RocketParts, DeliveryAnimator)

private:
    std::vector<Part> RocketParts;
    Ref<Animator> DeliveryAnimator;
};

/// Shows the ship's parts as blocks, and below them what can be done with the selected one.
class LaunchPad_UI_Display : public AnimPanel {
public:
    struct Section {
        int ID = 0;
        Ref<Animator> ButtonAnimator; ///< flags: is_OK (installed), is_READY (found), is_ACTIVE (selected)
        Ref<Button> ButtonSection;
        FIELDS(ID, ButtonAnimator, ButtonSection)
    };

    /// Selects the first part that can be installed, otherwise the first that is missing, if there is any. Can be called again.
    void Init();
    void ReInit();

    Event<int> onPressSection, onInstall, onFind; ///< argument: id of the part

    FIELDS_OF(AnimPanel, Sections, InfoAnimator, InstallBut, FindBut)

protected:
    void OnCreated() override;

private:
    void PressSection(int id);

    std::vector<Section> Sections;
    Ref<Animator> InfoAnimator; ///< flags: is_READY and is_INSTALLED for the selected part, is_COMPLETED for the whole ship
    Ref<Button> InstallBut, FindBut;
    int _lastActiveSection = 0;
};
