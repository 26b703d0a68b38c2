#pragma once

#include "game/contracts/garage.h"
#include "game/ui/buttons_categories.h"

/// The garage's row of buttons: three categories, and the way out to the levels.
class GarageCategoriesV3 : public AbstractButtonsCategories<IGarageCategories::Category>, public IGarageCategories {
public:
    using Categories = IGarageCategories::Category;

    void Press(Category category) override { SimulatePress(category); }
    Categories Current() const override { return _current; }
    void SetCurrent(Categories category) override { _current = category; }
    /// The row itself, which rewards and credits hide.
    IPanel& Panel() const { return *_panel; }

    FIELDS_OF(AbstractButtonsCategories<IGarageCategories::Category>, _panel)

protected:
    void OnCreated() override { GarageCategories() = this; }

private:
    Ref<AbstractPanel> _panel;
    Categories _current = Categories::Levels; // so that any other one is a change
};

/// What one of the categories opens. It stands on the screen that it shows, in a template of its own that the scene takes in.
/// Nothing else has to know it.
class GarageSection : public Component {
public:
    using Category = IGarageCategories::Category;

    virtual Category Opens() const = 0;
    /// Its button was pressed, or a presentation of rewards that covered it is over. Shows its panel, whereupon the observer
    /// hides what would be in the way.
    virtual void Open() = 0;
    /// Something was bought, won or upgraded meanwhile. Shown or not.
    virtual void Refresh() {}
    /// The way back: closes a window of its own. False when none is open.
    virtual bool GoBack() { return false; }

    FIELDS_OF(Component)
};
