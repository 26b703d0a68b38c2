#pragma once

#include "engine/ui/effects.h"
#include "game/map/no_internet_modal.h"

/// Shown when the connection is lost during a match: a notice over the last frame, with a button to leave.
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
