#pragma once

#include "game/data/config/shop.h"
#include "game/ui/icon_values.h"
#include "game/ui/ierarchy_items.h"

/// Lists the contents of an offer, one per line.
class ResourcesInfoSpecOffer : public Component {
public:
    void ReInit(const PremiumShopConfig::SpecOffer& offer);
    FIELDS_OF(Component, _lines)

private:
    IerarchyItems<ItemIcoValue> _lines;
};

/// The picture of an offer, from `templates/ui/offers`. Made for an area of 400 by 400 units; smaller areas scale it down.
class OfferPicture : public Component {
public:
    /// Replaces the content of `parent` with the offer's picture.
    static void Show(Transform& parent, const std::string& path, const PremiumShopConfig::SpecOffer& offer);
    FIELDS_OF(Component, _models)

private:
    std::vector<Ref<Image>> _models; ///< images of the car, of the items, and of the car that the upgrade cards are for, in that order
};
