#pragma once

#include "game/contracts/shop.h"
#include "game/contracts/top_bar.h"
#include "game/ui/custom_button.h"
#include "game/ui/user_views.h"

#include <array>

class NoInternetModal;

/// The bar at the top of the map, garage, launch pad, lobby and library: the player's resources, and buttons that lead back or to
/// other screens. The topmost screen decides which parts are shown.
class UI_TopPane : public AnimPanel, public ITopBar {
public:
    /// Returns null in scenes without a bar.
    static UI_TopPane* Instance() { return dynamic_cast<UI_TopPane*>(TopBar().Get()); }

    /// Counts up or down to the player's current resources.
    void ReInitResources(bool delayAnim) override;
    void ShopPress();
    void SettingsPress();
    void SavePress();
    void CheckVIP() override;
    void HideKeys() override { Keys_Obj->SetActive(false); }
    void MakeRoomForTutorial(bool isNeeded) override { Get<Animator>()->SetBool("is_TAUGHT", isNeeded); }
    /// In the shop: shows how long its current goods stay. An empty text hides the notice.
    void ShowNewGoodsIn(const std::string& time);
    void ShowNoInternet() override;
    /// Moves the buttons for the daily bonus and the weekly missions to the left group, for screens with more room there.
    void MoveMissionsToLeftPanel();
    /// Adds one of the scene's own widgets at the end of the left group.
    void AddToLeftPanel(Transform& widget) { widget.SetParent(&_panelTopLeft->GetTransform(), false); }
    /// Shows the resource counters in a row of their own below the bar, or hides them.
    void ShowResourcesBelow(bool shown);

    ::UserPanel& UserPanel() { return *_panelUser; }
    ::NoInternetModal& NoInternetModal() { return *_noInternetModal; }

    FIELDS_OF(AnimPanel, Alloy_Anim, Chems_Anim, Energycell_Anim, Electronics_Anim, Currensy_Anim, KeysGolden_Anim, KeysSilver_Anim, Stars_Anim,
              Resources_Obj, Keys_Obj, Stars_Obj, BtnSave, _rowBelow, btnVIP, VIP_obj, VIP_Text, NewGoods_Obj, NewGoods_Text, animFreeNotifi,
              animNewNotifi, _panelTopLeft, _panelBoxesReminders, _panelMissionsAndDaily, _panelPremShopWithResources, _panelUser, _btnSetting,
              _btnWeeklyMissions, _btnDailyBonus, _btnBack, _btnExit, _btnPremiumShop, TimeDelayOnAnimation)
    METHODS_OF(AnimPanel, SavePress)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override { Follow(); }

private:
    static constexpr size_t CounterCount = 8;
    using Values = std::array<int, CounterCount>;

    void BindButtons();
    static Values SavedValues();
    Animator& Counter(size_t index) const;
    void Write(size_t index, int value);
    Routine Recount(size_t index, int from, int to, bool delayed);
    void Follow();
    void LayOut(const TopBarParts& parts);
    /// Keeps the shop's badges up to date, since its goods change with time.
    Routine WatchShop();
    void Notificators();
    Routine CountVIP();

    // In the order of `Values`
    Ref<Animator> Alloy_Anim, Chems_Anim, Energycell_Anim, Electronics_Anim, Currensy_Anim, KeysGolden_Anim, KeysSilver_Anim, Stars_Anim;
    Ref<SceneObject> Resources_Obj, Keys_Obj, Stars_Obj, BtnSave;
    Ref<Transform> _rowBelow, _rowOfResources;
    Ref<Button> btnVIP;
    Ref<SceneObject> VIP_obj, NewGoods_Obj;
    Ref<Text> VIP_Text, NewGoods_Text;
    Ref<Animator> animFreeNotifi, animNewNotifi; ///< badges on the shop's button
    Ref<AbstractPanel> _panelTopLeft, _panelBoxesReminders, _panelMissionsAndDaily, _panelPremShopWithResources;
    Ref<::UserPanel> _panelUser;
    Ref<::NoInternetModal> _noInternetModal;
    Ref<CustomButton> _btnSetting, _btnWeeklyMissions, _btnDailyBonus, _btnBack, _btnExit, _btnPremiumShop;
    float TimeDelayOnAnimation = 1; // seconds

    Values _values{}; ///< latest targets of the counters
    std::array<RoutineHandle, CounterCount> _recounts;
    RoutineHandle _timerCorut; // the VIP countdown
    Ref<AnimPanel> _saveCloudFromTarvoloServer;
};
