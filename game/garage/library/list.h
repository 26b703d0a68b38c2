#pragma once

#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"
#include "game/contracts/game_states.h"
#include "game/garage/garage_screen.h"
#include "game/garage/library/entry.h"
#include "game/ui/ierarchy_items.h"

/// The tile of an entry, with the progress toward unlocking it.
class Garage_UI_Library_Equipment_But : public Component {
public:
    Event<> onPress;

    void Init(LibraryEntry entry);
    void ReInitBtnState(bool isActive = false);
    const LibraryEntry& Entry() const { return _entry; }

    FIELDS_OF(Component, Ico, Progress, _numeral)

private:
    Ref<Image> Ico;
    Ref<Text> Progress, _numeral; ///< `_numeral`: tells apart enemies that look alike
    LibraryEntry _entry;
};

/// Information about an unlocked entry, and its reward.
class Garage_UI_Library_InfoPanel : public Panel {
public:
    Event<> onTaken;

    /// Opens below `line`, the row of the entry's tile.
    void Show(const LibraryEntry& entry, const Transform& line);
    void Getreward();

    FIELDS_OF(Panel, itemUnloc, itemGetReward, txtCaption, txtDescription, txtCount, rewardIco, rewardCount)
    METHODS_OF(Panel, Getreward)

private:
    void ShowReward();

    Ref<SceneObject> itemUnloc, itemGetReward; ///< `itemUnloc`: shown once the reward is taken; `itemGetReward`: shown while it is waiting
    Ref<Text> txtCaption, txtDescription, txtCount, rewardCount;
    Ref<Image> rewardIco;
    LibraryEntry _entry;
};

/// All enemies, or all items of one kind, in rows of three. Can be collapsed.
class Garage_UI_Library_Equipment_Category : public Component {
public:
    using But = Garage_UI_Library_Equipment_But;

    Event<LibraryEntry> onShow; ///< passes the entry that was opened, or an empty one when the open entry was closed
    Event<> onTaken;

    void Init();
    /// Shows the information about an entry; an empty one closes it.
    void Open(const LibraryEntry& entry);
    /// Handles a press on a tile: opens its entry, or closes it if it's already open.
    void Press(But& but);
    void PressFirst() {
        if (_buts.at(0)->Entry().IsOpen()) Press(*_buts[0]);
    }
    /// Opens the first entry whose reward is waiting, unless it's open already. False if there is none.
    bool PressReward();
    /// Collapses or expands the category.
    void HideButtonPress();
    /// The row that holds the selected entry, and its info panel.
    std::pair<const Widget*, const Widget*> Opened() const;

    FIELDS_OF(Component, _type, lines, infoPanel, txtCount, roll)
    METHODS_OF(Component, HideButtonPress)

private:
    LibraryEntry::Kind _type{}; ///< enemies by default
    IerarchyItems<Widget> lines;
    Ref<Garage_UI_Library_InfoPanel> infoPanel;
    Ref<Text> txtCount;
    Ref<Image> roll;
    std::vector<Ref<But>> _buts;
    LibraryEntry _current; ///< the open entry, or an empty one
    bool _showed = true;
};

/// The encyclopedia: every enemy and every item, by kind.
class Garage_UI_Library : public ScreenPanel {
public:
    Event<LibraryEntry> onShowEntry; ///< empty if no entry is selected

    Game::GameState GameState() const override { return Game::GameState::Library; }
    std::optional<TopBarParts> BarParts() const override {
        return TopBarParts{.button = TopBarParts::Button::Back, .leftPanel = true, .resources = true, .shop = true};
    }
    void Back() override { Game::LoadMapOrCutScene(); }

    FIELDS_OF(ScreenPanel, categories, scroll)

protected:
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    using Category = Garage_UI_Library_Equipment_Category;

    bool ShowReward();
    Routine ShowNext();
    void ScrollTo(const Category& category);

    std::vector<Ref<Category>> categories;
    Ref<ScrollView> scroll;
    std::optional<float> _scrollTo; ///< position to scroll to, in units from the top
};
