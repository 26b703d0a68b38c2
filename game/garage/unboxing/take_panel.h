#pragma once

#include "engine/ui/controls.h"
#include "game/data/rewards.h"
#include "game/ui/panel.h"

/// The UI above the reward stand: the button that takes a reward, how many are left, and those taken so far.
class GiftBoxes_UI_TakePanel : public Panel {
public:
    Event<> onTake; ///< the player took the reward, by the button or by a tap anywhere

    /// Opens the panel empty: no taken rewards, no buttons.
    void Show() override;
    /// `anywhere`: a tap anywhere on the screen takes the reward, too.
    void SetControls(bool button, bool anywhere);
    void SetMoreLeft(int count);
    void AddTaken(const Reward& reward);

    FIELDS_OF(Panel, BtnTake, TapZone_Btn, Text_X_MoreLeft, GridResources)

protected:
    void OnCreated() override;

private:
    /// Makes the taken rewards smaller if there are many, so that they don't cover the stand.
    void FitTaken();

    Ref<Button> BtnTake, TapZone_Btn;
    Ref<Text> Text_X_MoreLeft;
    Ref<Transform> GridResources;
};

/// The name of the reward on the stand: an item with its kind and tier, or a car.
class PanelRewardUnboxingEquipmentName : public Panel {
public:
    /// Hides if the reward has no name.
    void ReInit(const Reward& reward);

    FIELDS_OF(Panel, _txtName, _item, _kind, _tier)

private:
    Ref<Text> _txtName;
    Ref<Box> _item;
    Ref<Image> _kind;
    Ref<Teeth> _tier;
};
