#pragma once

#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"
#include "game/contracts/game_states.h"
#include "game/garage/garage_screen.h"
#include "game/garage/library/entry.h"
#include "game/ui/ierarchy_items.h"

/// The tile of an entry. A closed one tells how far it is.
class Garage_UI_Library_Equipment_But : public Component {
public:
    Event<> onPress;

    void Init(LibraryEntry entry);
    void ReInitBtnState(bool isActive = false);
    const LibraryEntry& Entry() const { return _entry; }

    FIELDS_OF(Component, Ico, Progress)

private:
    Ref<Image> Ico;
    Ref<Text> Progress;
    LibraryEntry _entry;
};

/// What is known of an open entry, and what that pays.
class Garage_UI_Library_InfoPanel : public Panel {
public:
    Event<> onTaken;

    /// Below the line of its tile.
    void Show(const LibraryEntry& entry, const Transform& line);
    void Getreward();

    FIELDS_OF(Panel, itemUnloc, itemGetReward, txtCaption, txtDescription, txtCount, rewardIco, rewardCount)
    METHODS_OF(Panel, Getreward)

private:
    void ShowReward();

    Ref<SceneObject> itemUnloc, itemGetReward; ///< taken, or still to take
    Ref<Text> txtCaption, txtDescription, txtCount, rewardCount;
    Ref<Image> rewardIco;
    LibraryEntry _entry;
};

/// All enemies, or all items of a kind, three a line. It can be folded.
class Garage_UI_Library_Equipment_Category : public Component {
public:
    using But = Garage_UI_Library_Equipment_But;

    Event<LibraryEntry> onShow; ///< an entry opens; an empty one: none is open any more
    Event<> onTaken;

    void Init();
    /// Shows what is known of one of its entries; an empty one: of none.
    void Open(const LibraryEntry& entry);
    /// As if it had been pressed: the open one closes.
    void Press(But& but);
    void PressFirst() {
        if (_buts.at(0)->Entry().IsOpen()) Press(*_buts[0]);
    }
    /// The first whose reward waits, unless that is open already. False when there is none.
    bool PressReward();
    /// Folds it, and unfolds it.
    void HideButtonPress();
    /// The line of the open entry, and what is known of it.
    std::pair<const Widget*, const Widget*> Opened() const;

    FIELDS_OF(Component, _type, lines, infoPanel, txtCount, roll)
    METHODS_OF(Component, HideButtonPress)

private:
    LibraryEntry::Kind _type{}; ///< without one: enemies
    IerarchyItems<Widget> lines;
    Ref<Garage_UI_Library_InfoPanel> infoPanel;
    Ref<Text> txtCount;
    Ref<Image> roll;
    std::vector<Ref<But>> _buts;
    LibraryEntry _current; ///< whose information is open
    bool _showed = true;
};

/// The encyclopaedia: every enemy and every item, by kinds.
class Garage_UI_Library : public ScreenPanel {
public:
    Event<LibraryEntry> onShowEntry; ///< an empty one: nothing

    Game::GameState GameState() const override { return Game::GameState::Library; }
    std::optional<TopBarParts> BarParts() const override {
        return TopBarParts{.way = TopBarParts::Way::Back, .isLeft = true, .resources = true, .shop = true};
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
    std::optional<float> _scrollTo; ///< units from the top
};
