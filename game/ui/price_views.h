#pragma once

#include "engine/animation/animator.h"
#include "game/contracts/enum_forwards.h"
#include "game/ui/icon_values.h"
#include "game/ui/ierarchy_items.h"

/// One part of a price, `templates/ui/price`. Red if the player doesn't have enough of it.
class UIItemPriceUpgrade : public UIItemCount {
public:
    CLASS_ENUM(States, Normal, NotEnought)
    void SetSprite(std::string picture) override;
    void SetState(States state);
    bool IsEnought() const;
    /// Shakes, to show that the player can't pay.
    void ShowCantPay();
    FIELDS_OF(UIItemCount)
};

/// A price, as a row of resources compared with what the player has. Leaves out resources that aren't needed.
class UIPrices : public Component {
public:
    void Clear();
    /// `Price` needs `ResourcesTypes` and `GetResourceByType`.
    template<class Price> void ReInit(const Price& price) {
        Clear();
        for (const auto type : Price::ResourcesTypes) AddResource(type, price.GetResourceByType(type));
    }
    UIItemPriceUpgrade& CreateItem(const std::string& count, const std::string& picture, bool isEnought);
    /// Call when the player can't pay. Opens the shop where the missing resources are sold; without a shop, the price shakes.
    void ShowCantPay();
    FIELDS_OF(Component)

protected:
    void OnCreated() override;

private:
    void AddResource(ResourcesType type, int count);
    IerarchyItems<UIItemPriceUpgrade> _ierarchyPriceUpgrades;
    std::vector<ResourcesType> _lacking;
};
