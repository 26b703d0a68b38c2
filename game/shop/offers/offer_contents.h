#pragma once

#include "game/data/config/shop.h"
#include "game/ui/icon_values.h"
#include "game/ui/ierarchy_items.h"

/// Lists what an offer gives, a line each.
class ResourcesInfoSpecOffer : public Component {
public:
    void ReInit(const PremiumShopConfig::SpecOffer& offer);
    FIELDS_OF(Component, _lines)

private:
    IerarchyItems<ItemIcoValue> _lines;
};

/// The picture of an offer, `templates/ui/offers`: made for a place of 400 by 400, a smaller place scales it.
class OfferPicture : public Component {
public:
    /// Puts it in place of the one that was there.
    static void Show(Transform& place, const std::string& path, const PremiumShopConfig::SpecOffer& offer);
    FIELDS_OF(Component, _models)

private:
    std::vector<Ref<Image>> _models; ///< show in their order the car, the items and the car of the cards
};
