#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/data/config/shop.h"
#include "game/foundation/time_left.h"
#include "game/ui/stat_views.h"

#include <functional>

/// Shows the time until a product that was taken is available again.
class RefreshTimer : public Component {
public:
    void Show(TimeSpan goods, TimeSpan freeBox) { Get<Text>()->SetText(GetStrTimeLeft(_isFreeBox ? std::min(goods, freeBox) : goods)); }
    FIELDS_OF(Component, _isFreeBox)

private:
    bool _isFreeBox = false; ///< true: shows the time until new goods or the next free box, whichever comes first
};

/// A free product in the shop, `templates/shop/goods`: its picture, amount and button. Once taken, shows the time until the next one.
class Map_PremiumShop_Premium_Item : public Component {
public:
    void Init(bool buyed, std::function<void()> onBuy);
    void SetInfo(const std::string& picture, int quantity, const std::string& name = "");
    void Buy_Press();

    FIELDS_OF(Component, StateAnimator, Ico, Ico_Name, Quantity_Text)
    METHODS_OF(Component, Buy_Press)

private:
    Ref<Animator> StateAnimator; // its flag is_PURCHASED shows that the product was taken
    Ref<Image> Ico;
    Ref<Text> Ico_Name, Quantity_Text;
    std::function<void()> _onBuy;
};

/// A product with a price in rubies, `templates/shop/priced`.
class Map_PremiumShop_Common_Item : public Map_PremiumShop_Premium_Item {
public:
    void SetPrice(int rubies) { ButPrice_Text->SetText(std::to_string(rubies)); }
    FIELDS_OF(Map_PremiumShop_Premium_Item, ButPrice_Text)

private:
    Ref<Text> ButPrice_Text;
};

/// A product that is paid for by watching an ad. VIP players get it without the ad.
class Map_PremiumShop_Video_Item : public Component {
public:
    void Init(std::function<void()> onVideo) { _onVideo = std::move(onVideo); }
    /// Shows the possible amounts; the player gets one of `rows`.
    void SetInfo(const std::vector<PremiumShopConfig::ResourceLocal>& rows);
    virtual void SetState(bool used);
    void Video_Press();

    FIELDS_OF(Component, StateAnimator, But, But_VIP, Amount)
    METHODS_OF(Component, Video_Press)

protected:
    void ShowButtons(bool shown);

private:
    Ref<Animator> StateAnimator; // its flag is_PURCHASED shows that the product was taken
    Ref<SceneObject> But, But_VIP;
    Ref<Text> Amount;
    std::function<void()> _onVideo;
};

/// A product that is free once, then paid for by watching an ad.
class Map_PremiumShop_VideoAndFree_Item : public Map_PremiumShop_Video_Item {
public:
    void Init(std::function<void()> onVideo, std::function<void()> onFree);
    void SetState(bool video, bool free);
    void Free_Press();

    FIELDS_OF(Map_PremiumShop_Video_Item, But_Free)
    METHODS_OF(Map_PremiumShop_Video_Item, Free_Press)

private:
    Ref<SceneObject> But_Free;
    std::function<void()> _onFree;
};

/// Shows on a tile whether the product is available. Once the player owns it, the button disappears. Until they have enough stars, the
/// required number is shown instead.
class ShopWareState : public Component {
public:
    void Show(PremiumShopConfig::Sku type);
    FIELDS_OF(Component, Stars_Text)

private:
    Ref<Text> Stars_Text;
};

/// A car or an item, shown with its stats.
class Map_PremiumShop_Equipment : public Component {
public:
    void Init(std::function<void()> onBuy) { _onBuy = std::move(onBuy); }
    void Buy_Press();

    FIELDS_OF(Component, Frame, Back, Ico, Name_Text)
    METHODS_OF(Component, Buy_Press)

protected:
    void Show(PremiumShopConfig::Sku type, const PremiumShopConfig::Visuals& visual, const std::string& name);

private:
    Ref<Box> Frame, Back;
    Ref<Image> Ico;
    Ref<Text> Name_Text;
    std::function<void()> _onBuy;
};

class Map_PremiumShop_Equipments_Car : public Map_PremiumShop_Equipment {
public:
    void ReInit(const PremiumShopConfig::Car& car);
    FIELDS_OF(Map_PremiumShop_Equipment, statsVizualizer)

private:
    Ref<UICarStatsVizualizer> statsVizualizer;
};

class Map_PremiumShop_Equipments_Equip : public Map_PremiumShop_Equipment {
public:
    void ReInit(const PremiumShopConfig::Equipment& item);
    FIELDS_OF(Map_PremiumShop_Equipment, stats)

private:
    Ref<UIEquipmentsStatsVizualizer> stats;
};
