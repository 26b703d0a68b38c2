#pragma once

#include "game/contracts/garage.h"
#include "game/ui/buttons_categories.h"

/// The garage's row of buttons: three categories, and one button that leads back to the map.
class GarageCategoriesV3 : public AbstractButtonsCategories<IGarageCategories::Category>, public IGarageCategories {
public:
    using Categories = IGarageCategories::Category;

    void Press(Category category) override { SimulatePress(category); }
    Categories Current() const override { return _current; }
    void SetCurrent(Categories category) override { _current = category; }
    /// The panel with the buttons. Hidden during rewards and credits.
    IPanel& Panel() const { return *_panel; }

    FIELDS_OF(AbstractButtonsCategories<IGarageCategories::Category>, _panel)

protected:
    void OnCreated() override { GarageCategories() = this; }

private:
    Ref<AbstractPanel> _panel;
    Categories _current = Categories::Levels; // not a screen of the garage, so the first choice always counts as a change
};

/// Controls one category of the garage. Its screen and its logic are in a template of their own, which the scene includes; no other
/// code needs to know them.
class GarageSection : public Component {
public:
    using Category = IGarageCategories::Category;

    virtual Category OwnCategory() const = 0;
    /// Called when the category's button is pressed, and again when rewards or settings that covered the category have closed. Shows
    /// the category's panel; `Garage_Observer` then hides the others.
    virtual void Open() = 0;
    /// Called after something was bought, won or upgraded, even if the category isn't shown.
    virtual void Refresh() {}
    /// Called when the player goes back: closes a window of the category. False if none is open.
    virtual bool GoBack() { return false; }

    FIELDS_OF(Component)
};
