#pragma once

#include "engine/render/camera.h"
#include "game/contracts/game_states.h"
#include "game/map/map_screen.h"
#include "game/shop/offers/special_offers_manager.h"
#include "game/shop/shop_navigation.h"
#include "game/shop/shop_sections.h"

/// Turns off all cameras behind the shop while it covers the screen.
class EventPremShop : public Component {
public:
    void Show();
    void Hide();
    FIELDS_OF(Component)
    METHODS_OF(Component, Show, Hide)

protected:
    void OnDisabled() override { Hide(); }

private:
    std::vector<Ref<Camera>> _cameras; ///< the cameras that were turned off
};

/// The shop, `templates/shop/premium_shop`: one long scrolling page that opens over the map, garage, launch pad, lobby or library.
/// Purchases are credited immediately; then the page is refreshed from the saved game.
class Map_PremiumShop : public MapScreen, public IPremiumShop {
public:
    using Sku = PremiumShopConfig::Sku;

    void Show() override { Show(Sections::special_offers); }
    /// Opens the shop at a section. Closing it returns to the screen that is open now.
    void Show(Sections section) override;
    void Hide() override;

    /// Presents a gift or an offer that the player has just received. `given` is what it contained.
    void OnPremiumBuy(Sku type, std::vector<Reward> given);

    void ShowInfoPopup(Sku type) override;
    void ReInitSpecialOffers() override { specialOffersManager->ReInit(); }
    void OnBuyCar(int carId) override;

    Event<Sku>& onPremiumBuy() override { return _onPremiumBuy; }
    Event<>& onCommonBuy() override { return _onCommonBuy; }
    Event<>& onBuyVIP() override { return _onBuyVIP; }

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::PremiumShop; }
    std::optional<TopBarParts> BarParts() const override {
        return TopBarParts{.button = TopBarParts::Button::Back, .leftPanel = true, .resources = true, .keys = true};
    }

    FIELDS_OF(MapScreen, scrollSystem, BotNavigation, NoRubiesWindow, specialOffersManager, sectionResources, sectionCards, sectionCars,
              sectionEquipments)

protected:
    void Fill() override;
    void Tick() override;
    void OnCreated() override;
    void OnFirstFrame() override;

private:
    using ResourceRow = PremiumShopConfig::ResourceLocal;

    Routine ReloadGoods();

    /// Returns a callback that reopens the shop after a presentation, at the same scroll position. Closing the shop still leads back to
    /// where the player came from.
    std::function<void()> ReopenAt(Sections section);
    void TakeFreeResources();
    /// Shows a rewarded ad that pays for the section's product.
    void Watch(Sections section);
    /// Gives the player the product, presents it, and reopens the shop.
    void GiveAndShow(const ResourceRow& row, Contracts::GiftBoxesConfig::GiftBox_Type from, Sections section);

    void PresentOffer(std::vector<Reward> given);
    void OnAddSpecialOffer(Sku type);
    Routine OfferAfterUpgrade(Sku type);

    Ref<PremiumShopScrollSystem> scrollSystem;
    Ref<Map_PremiumShop_BotNavigation> BotNavigation;
    Ref<Map_PremiumShop_NoRubiesWindow> NoRubiesWindow;
    Ref<Map_PremiumShop_SpecialOffers_Manager> specialOffersManager;
    Ref<Map_PremiumShop_Resources> sectionResources;
    Ref<Map_PremiumShop_Cards> sectionCards;
    Ref<Map_PremiumShop_Category_Cars> sectionCars;
    Ref<Map_PremiumShop_Equipments> sectionEquipments;

    Contracts::Game::GameState _localPreviousState{};
    Event<Sku> _onPremiumBuy;
    Event<> _onCommonBuy, _onBuyVIP;
};
