#pragma once

#include "game/shop/offers/offer_window.h"

/// The item at work, on a stand of its own, for a while.
class EquipmentScenePreviewOffer : public Component {
public:
    Event<float> onTick; ///< seconds that are left
    Event<> onEnd;

    void Run() { Start(Play()); }
    FIELDS_OF(Component, _secondsPlaying)

private:
    Routine Play();
    float _secondsPlaying = 15;
};

/// After lost levels it offers an item that could have helped, shows it at work, and lends it for another run. Lies on the canvas that gets the
/// window.
class EquipmentsOffersTryAtLevelManager : public Component {
public:
    void Show(PremiumShopSpecialOffer::Sku offer);
    FIELDS_OF(Component)

protected:
    void OnCreated() override;

private:
    static void Try(const EquipmentData& item);
};
