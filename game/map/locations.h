#pragma once

#include "game/ui/custom_button.h"

/// A country of the globe: how many of its stars are won, or a lock while its first level is closed.
class Map_UI_Locations_Button : public Component {
public:
    Event<int> OnPress; ///< with its pack

    void ReInit();
    /// It stands out while that is its own.
    void ShowFocus(int packInView);

    FIELDS_OF(Component, LocationID, StateAnimator, TxtStars)

protected:
    void OnCreated() override;

private:
    int LocationID = 1;          ///< a pack
    Ref<Animator> StateAnimator; ///< is_UNLOCKED
    Ref<Text> TxtStars;
};

/// The countries at the map's edge. Each turns the globe to its first level.
class Map_UI_Locations : public AnimPanel {
public:
    void Show() override;

    FIELDS_OF(AnimPanel)

protected:
    void OnCreated() override;
    void OnFrame() override;
};
