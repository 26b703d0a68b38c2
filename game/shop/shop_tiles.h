#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/data/config/shop.h"
#include "game/foundation/time_left.h"
#include "game/ui/stat_views.h"

#include <functional>

/// On what was taken: how long it takes until there is more.
class RefreshTimer : public Component {
public:
    void Show(TimeSpan goods, TimeSpan freeBox) { Get<Text>()->SetText(GetStrTimeLeft(_isFreeBox ? std::min(goods, freeBox) : goods)); }
    FIELDS_OF(Component, _isFreeBox)

private:
    bool _isFreeBox = false; ///< a film or the free box, whichever comes first
};

/// A gift on the shelf, `templates/shop/goods`: what it is, how much of it, and a button. Once taken it keeps the time until the next.
class Map_PremiumShop_Premium_Item : public Component {
public:
    void Init(bool buyed, std::function<void()> onBuy);
    void SetInfo(const std::string& picture, int quantity, const std::string& name = "");
    void Buy_Press();

    FIELDS_OF(Component, StateAnimator, Ico, Ico_Name, Quantity_Text)
    METHODS_OF(Component, Buy_Press)

private:
    Ref<Animator> StateAnimator; // is_PURCHASED
    Ref<Image> Ico;
    Ref<Text> Ico_Name, Quantity_Text;
    std::function<void()> _onBuy;
};

/// The same with a price in rubies, `templates/shop/priced`.
class Map_PremiumShop_Common_Item : public Map_PremiumShop_Premium_Item {
public:
    void SetPrice(int rubies) { ButPrice_Text->SetText(std::to_string(rubies)); }
    FIELDS_OF(Map_PremiumShop_Premium_Item, ButPrice_Text)

private:
    Ref<Text> ButPrice_Text;
};

/// Paid for by watching a film. VIP players needn't watch.
class Map_PremiumShop_Video_Item : public Component {
public:
    void Init(std::function<void()> onVideo) { _onVideo = std::move(onVideo); }
    /// One of these comes out.
    void SetInfo(const std::vector<PremiumShopConfig::ResourceLocal>& rows);
    virtual void SetState(bool used);
    void Video_Press();

    FIELDS_OF(Component, StateAnimator, But, But_VIP, Amount)
    METHODS_OF(Component, Video_Press)

protected:
    void ShowButtons(bool shown);

private:
    Ref<Animator> StateAnimator; // is_PURCHASED
    Ref<SceneObject> But, But_VIP;
    Ref<Text> Amount;
    std::function<void()> _onVideo;
};

/// First a gift, then a film.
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

/// Says on a tile whether its ware can be had: the button goes when the player has it, and until he has its stars they stand there.
class ShopWareState : public Component {
public:
    void Show(PremiumShopConfig::Sku type);
    FIELDS_OF(Component, Stars_Text)

private:
    Ref<Text> Stars_Text;
};

/// A car or an item that is shown with its values.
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
