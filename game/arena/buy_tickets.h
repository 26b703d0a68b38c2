#pragma once

#include "game/ui/panel.h"

/// Offers tickets when the player has none left: a free gift each time the shop is restocked, and a few more tickets a day for
/// watching ads. VIP players get those without an ad.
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
