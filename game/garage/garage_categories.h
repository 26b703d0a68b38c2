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
    /// The row itself, which is hidden during rewards and credits.
    IPanel& Panel() const { return *_panel; }

    FIELDS_OF(AbstractButtonsCategories<IGarageCategories::Category>, _panel)

protected:
    void OnCreated() override { GarageCategories() = this; }

private:
    Ref<AbstractPanel> _panel;
    Categories _current = Categories::Levels; // never open in the garage, so the first choice always counts as a change
};

/// The logic of one category of the garage. Sits on the screen that it controls, in a template of its own that the scene includes.
/// Nothing else has to know about it.
class GarageSection : public Component {
public:
    using Category = IGarageCategories::Category;

    virtual Category OwnCategory() const = 0;
    /// Called when the category's button was pressed, and again after rewards or the settings have covered the category. Shows the
    /// category's panel; `Garage_Observer` then hides the others.
    virtual void Open() = 0;
    /// Called after something was bought, won or upgraded, even if the category isn't shown.
    virtual void Refresh() {}
    /// Called when the player goes back: closes a window of the category. False if none is open.
    virtual bool GoBack() { return false; }

    FIELDS_OF(Component)
};
