#pragma once

#include "game/shop/offers/offer_window.h"

/// Shows an item in action for some seconds, in scenery of its own.
class EquipmentScenePreviewOffer : public Component {
public:
    Event<float> onTick; ///< seconds that are left
    Event<> onEnd;

    void Run() { Start(Play()); }
    FIELDS_OF(Component, _secondsPlaying)

private:
    Routine Play();
    float _secondsPlaying = 1;
};

/// After a lost level, offers an item that could have helped, shows it in action, and lends it for another try. Attach it to the
/// canvas where the window should open.
class EquipmentsOffersTryAtLevelManager : public Component {
public:
    void Show(PremiumShopSpecialOffer::Sku offer);
    FIELDS_OF(Component)

protected:
    void OnCreated() override;

private:
    static void Try(const EquipmentData& item);
};
