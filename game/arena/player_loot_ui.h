#pragma once

#include "engine/ui/text_widget.h"
#include "game/ui/panel.h"

/// The label that shows the amount in a loot box.
class LootRewardText : public Panel {
public:
    void SetText(std::string text) { _txt->SetText(std::move(text)); }
    FIELDS_OF(Panel, _txt)

private:
    Ref<Text> _txt;
};

/// The UI above the loot: the winner's badge, the amounts, and a button for each box.
class PlayerLootUI : public Panel {
public:
    struct TakeButton {
        Ref<AbstractPanel> _pnl;
        Ref<Button> _btn;
        FIELDS(_pnl, _btn)
    };
    Event<int> onClickTake; ///< passes the index of the box

    void Init();
    void StateWin() { _badgeAnimator->SetTrigger("is_WIN"); }
    void StateStrike() { _badgeAnimator->SetTrigger("is_STRIKE"); }
    /// Shows the buttons one after another.
    void ShowTakesButtons() { Start(ShowButtons()); }
    void HideTakesButtons();

    std::vector<Ref<LootRewardText>> texts; ///< one for each box
    FIELDS_OF(Panel, texts, _badgeAnimator, _btnTakes, _animChose)

private:
    Routine ShowButtons();

    Ref<Animator> _badgeAnimator, _animChose;
    std::vector<TakeButton> _btnTakes;
};
