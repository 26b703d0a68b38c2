#pragma once

#include "game/shop/offers/offer_window.h"

/// After lost levels it offers an item that could have helped, and shows it at work. Lies on the canvas that gets the window.
class EquipmentsOffersTryAtLevelManager : public Component {
public:
    void Show(PremiumShopSpecialOffer::Sku offer);
    FIELDS_OF(Component)

protected:
    void OnCreated() override;
};
