#pragma once

#include "game/ui/panel.h"

/// No ticket is left: one more for a film, or for nothing with a premium account. After a few it is over for half a day.
class Pane_BuyTickets : public AnimPanel {
public:
    void Show() override;

    FIELDS_OF(AnimPanel, _btnClose, _btnVideo, _btnVip, _animPurchased, _txtQuantity, _txtTimer)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    static bool IsLocked();
    void Init();
    void VideoWatched(bool success);

    Ref<Button> _btnClose, _btnVideo, _btnVip;
    Ref<Animator> _animPurchased;
    Ref<Text> _txtQuantity, _txtTimer;
};
