#pragma once

#include "game/ui/panel.h"

#include <functional>

/// Shown when the car is wrecked: the player can revive it with a booster, rubies or an ad until the time is up, or give up.
class HUD_Revive : public Component {
public:
    /// Opens after a second, so that the wreck can be seen first.
    void Show(std::function<void()> revive, std::function<void()> notRevive, std::function<void()> giveUp);
    /// Hides the offer, after `delay` seconds. It can't be accepted any more.
    void Hide(float delay = 0);
    void SetTxtTimer(const std::string& strTime);
    bool IsShown() const { return _isShown; }

    void Press_Booster();
    void Press_Boosters_Ruby();
    void Press_AD();
    void Revive_VIP() { Revived(true); }
    /// Ends the level before the time is up.
    void Press_GiveUp();

    FIELDS_OF(Component, Panel, ShowAnimator, UseBooster_But, UseBoosterRuby_But, WatchAD_But, VIP_But, Timer_Text, Rubies)
    METHODS_OF(Component, Press_Booster, Press_Boosters_Ruby, Press_AD, Revive_VIP, Press_GiveUp)

protected:
    void OnFirstFrame() override;

private:
    void Revived(bool sucess);
    void Revived_Video(bool sucess);
    Routine Appear(float delay);
    Routine Leave(float delay);

    Ref<SceneObject> Panel, UseBooster_But, UseBoosterRuby_But, WatchAD_But, VIP_But;
    Ref<Animator> ShowAnimator;
    Ref<Text> Timer_Text, Rubies;
    std::function<void()> OnRevive, OnNotRevive, OnGiveUp;
    int priceReviveRuby = 0;
    bool _isShown = false;
    RoutineHandle _moving;
};
