#pragma once

#include "engine/ui/effects.h"
#include "game/map/no_internet_modal.h"

/// The connection was lost in a match: its last picture stands behind the notice, and one may leave.
class NoInternetArenaView : public Panel {
public:
    void Show() override;
    void Hide() override;
    FIELDS_OF(Panel, _img, _noInternetModal)

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    Ref<ModelView> _img;
    Ref<NoInternetModal> _noInternetModal;
};
