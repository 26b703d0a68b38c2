#pragma once

#include "game/ui/panel.h"

/// Offers tickets when none is left: a free one per shop refresh, and a few more a day for rewarded ads, or free with VIP.
class Pane_BuyTickets : public AnimPanel {
public:
    void Show() override;

    FIELDS_OF(AnimPanel, _btnClose, _btnGet, _btnVideo, _btnVip, _animPurchased, _pnlGift, _txtGift, _txtQuantity, _txtTimer)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    static bool IsLocked();
    void Init();
    void Get();
    void VideoWatched(bool success);

    Ref<Button> _btnClose, _btnGet, _btnVideo, _btnVip;
    Ref<Animator> _animPurchased;
    Ref<SceneObject> _pnlGift;
    Ref<Text> _txtGift, _txtQuantity, _txtTimer;
};
