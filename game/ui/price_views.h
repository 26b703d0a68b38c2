#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/kinds.h"
#include "game/ui/icon_values.h"
#include "game/ui/ierarchy_items.h"

/// One part of a price, `templates/ui/price`. Red when the player has too little of it.
class UIItemPriceUpgrade : public UIItemCount {
public:
    CLASS_ENUM(States, Normal, NotEnought)
    void SetSprite(std::string picture) override;
    void SetState(States state);
    bool IsEnought() const;
    /// Shakes, for a press that can't be paid.
    void Refuse();
    FIELDS_OF(UIItemCount)
};

/// A price as a row of such chips, against what the player has. What costs nothing isn't named.
class UIPrices : public Component {
public:
    void Clear();
    /// Anything that answers `GetResourceByType`.
    template<class Price> void ReInit(const Price& price) {
        Clear();
        for (const auto type : Price::ResourcesTypes) AddResource(type, price.GetResourceByType(type));
    }
    UIItemPriceUpgrade& CreateItem(const std::string& count, const std::string& picture, bool isEnought);
    /// A press that can't be paid: the shop opens where what is lacking is sold. Without a shop it shakes.
    void Refuse();
    FIELDS_OF(Component)

protected:
    void OnCreated() override;

private:
    void AddResource(ResourcesType type, int count);
    IerarchyItems<UIItemPriceUpgrade> _ierarchyPriceUpgrades;
    std::vector<ResourcesType> _lacking;
};
