#pragma once

#include "game/ui/custom_button.h"

/// The button of a country. Shows the number of stars won there, or a lock while its first level is closed.
class Map_UI_Locations_Button : public Component {
public:
    Event<int> OnPress; ///< argument: the country's pack

    void ReInit();
    /// Highlights the button if `packInView` is its country.
    void ShowFocus(int packInView);

    FIELDS_OF(Component, LocationID, StateAnimator, TxtStars)

protected:
    void OnCreated() override;

private:
    int LocationID = 1;          ///< pack of the country
    Ref<Animator> StateAnimator; ///< its flag is_UNLOCKED hides the lock
    Ref<Text> TxtStars;
};

/// The buttons of all countries, at the edge of the map. Each turns the globe to the first level of its country.
class Map_UI_Locations : public AnimPanel {
public:
    void Show() override;

    FIELDS_OF(AnimPanel)

protected:
    void OnCreated() override;
    void OnFrame() override;
};
