#pragma once

#include "engine/ui/controls.h"
#include "game/data/rewards.h"
#include "game/ui/panel.h"

/// What lies over the stand: the name of what is shown, the button that takes it, and what was taken so far.
class GiftBoxes_UI_TakePanel : public Panel {
public:
    Event<> onTake; ///< by the button or anywhere on the screen

    /// Empty, without controls.
    void Show() override;
    /// The screen itself takes only while `anywhere` is on.
    void SetControls(bool button, bool anywhere);
    void SetMoreLeft(int count);
    void AddTaken(const Reward& reward);

    FIELDS_OF(Panel, BtnTake, TapZone_Btn, Text_X_MoreLeft, GridResources)

protected:
    void OnCreated() override;

private:
    /// Many are smaller, so that they don't cover the stand.
    void FitTaken();

    Ref<Button> BtnTake, TapZone_Btn;
    Ref<Text> Text_X_MoreLeft;
    Ref<Transform> GridResources;
};

/// Whose name it is that stands on the stage: an item with its kind and tier, or a car.
class PanelRewardUnboxingEquipmentName : public Panel {
public:
    /// Hides for what has none.
    void ReInit(const Reward& reward);

    FIELDS_OF(Panel, _txtName, _item, _kind, _tier)

private:
    Ref<Text> _txtName;
    Ref<Box> _item;
    Ref<Image> _kind;
    Ref<Teeth> _tier;
};
