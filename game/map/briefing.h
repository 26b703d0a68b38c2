#pragma once

#include "game/contracts/game_states.h"
#include "game/data/level_title.h"
#include "game/map/briefing_models.h"
#include "game/ui/custom_button.h"
#include "game/ui/icon_values.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/localized_texts.h"

#include <memory>
#include <vector>

/// One of the views of the briefing; the level's state decides which one is shown.
class AbsctractBrieffingView : public Panel {
public:
    virtual void SetModel(std::shared_ptr<AbstractBrieffingModel> model) = 0;
    virtual std::string GetCaption() = 0;
    virtual BrieffingViewType Type() const = 0;
    /// Called when Start is pressed although the level is closed.
    virtual void Remind() {}
    FIELDS_OF(Panel)
};

/// An icon with an amount, such as "×5".
class ItemRewardView : public UIItemCount {
public:
    using UIItemCount::SetCount;
    void SetCount(int count) override;
    FIELDS_OF(UIItemCount)
};

class BrieffingMissionView : public Component {
public:
    void SetModel(const AbstractBrieffingModel::Mission& mission, bool isSecret, bool isRocket);
    FIELDS_OF(Component, _img, _caption, _youCanWin, _ierarchyItemsRewards)

private:
    void AddReward(const std::string& picture, int count);

    Ref<Image> _img;
    Ref<Text> _caption;
    Ref<Label> _youCanWin;
    IerarchyItems<ItemRewardView> _ierarchyItemsRewards;
};

/// The row of stars in a level's briefing.
class Map_UI_Brieffing_TopStars : public Component {
public:
    /// Shows `count` stars. The first `currentStage` of them are won.
    void Init(int count, int currentStage);
    FIELDS_OF(Component)

private:
    std::vector<Ref<Animator>> Stars();
};

class BrieffingViewCommon : public AbsctractBrieffingView {
public:
    BrieffingViewType Type() const override { return BrieffingViewType::CommonView; }
    void SetModel(std::shared_ptr<AbstractBrieffingModel> model) override;
    std::string GetCaption() override;
    FIELDS_OF(AbsctractBrieffingView, _starsManager, _mainMissionView)

private:
    Ref<Map_UI_Brieffing_TopStars> _starsManager;
    Ref<BrieffingMissionView> _mainMissionView;
    std::shared_ptr<BrieffingCommonModel> _model;
};

class BrieffingViewComingSoon : public AbsctractBrieffingView {
public:
    BrieffingViewType Type() const override { return BrieffingViewType::ComingSoon; }
    void SetModel(std::shared_ptr<AbstractBrieffingModel> model) override { _model = std::move(model); }
    std::string GetCaption() override { return LevelCaption(_model->pack, _model->level); }
    FIELDS_OF(AbsctractBrieffingView)

private:
    std::shared_ptr<AbstractBrieffingModel> _model;
};

/// Finds the level to play after one that has been won.
class Map_UI_Brieffing_ButsNextLevel : public Component {
public:
    using LevelToOpen = LevelsConfig::LevelClass::LevelToOpen;

    /// Returns the next playable level that isn't completed yet. Searches past completed ones if necessary.
    static std::optional<LevelToOpen> GetActiveNextLevel(int tPack, int tLevel, std::vector<LevelsConfig::PackAndLevel>& skipPackAndLevels);
    /// Opens the next level on the map. False if there is none.
    bool TryGoToNextLevel(int pack, int level);

    FIELDS_OF(Component)
};

/// Shows that the level has a gift box, and how long it will be there.
class Map_UI_Brieffing_BoxOnMap : public Component {
public:
    /// Hides this if the level has no gift box.
    void Init(int pack, int level);
    FIELDS_OF(Component, Ico, Timer_Text)

private:
    Routine CountDown();

    Ref<Image> Ico;
    Ref<Text> Timer_Text;
};

/// The briefing of a level: its stars, mission and rewards, and what still keeps it closed.
class BrieffingUI_v3 : public ScreenPanel {
public:
    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Briffing; }
    Event<> onPressStart; ///< only raised for open levels

    /// Fills the panel without showing it.
    void ReInitContent(int pack, int level);
    void Hide() override;

    Map_UI_Brieffing_ButsNextLevel& ButsNextLevel() { return *butsNextLevelSys; }
    BrieffingViewType ViewKey() const { return _viewKey; }

    FIELDS_OF(ScreenPanel, butsNextLevelSys, _btnStart, _caption, _objTimeBest, _txtTimeBest, _boxOnMap)

protected:
    void OnCreated() override;

private:
    /// Disables the start button for two seconds, so that it can't be pressed twice, and raises `onPressStart`.
    Routine PressStart();
    AbsctractBrieffingView& View(BrieffingViewType key);

    Ref<Map_UI_Brieffing_ButsNextLevel> butsNextLevelSys;
    Ref<CustomButton> _btnStart;
    Ref<Text> _caption;
    Ref<SceneObject> _objTimeBest;
    Ref<Text> _txtTimeBest;
    Ref<Map_UI_Brieffing_BoxOnMap> _boxOnMap;
    BrieffingViewType _viewKey = BrieffingViewType::CommonView;
};
