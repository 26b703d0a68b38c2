#pragma once

#include "engine/ui/scroll.h"
#include "game/contracts/game_states.h"
#include "game/map/map_screen.h"
#include "game/map/recurring/cinema_reward_track.h"
#include "game/map/recurring/gift_tile.h"
#include "game/ui/buttons_categories.h"

namespace Cinema_CateroriesEnum {
ENUM(Types, none, cinema, cinematics)
}

/// The cinema's two tabs: rewarded ads, and cut scenes to watch again.
class Cinema_Categories : public AbstractButtonsCategories<Cinema_CateroriesEnum::Types> {
public:
    using Types = Cinema_CateroriesEnum::Types;
    Types Current() const override { return _current; }
    void SetCurrent(Types category) override { _current = category; }
    FIELDS_OF(AbstractButtonsCategories<Cinema_CateroriesEnum::Types>)

private:
    Types _current = Types::none;
};

/// A reward on the cinema's reward track. Rewards are taken one after another, each by watching an ad.
class Map_UI_Cinema_Panel : public GiftTile {
public:
    void Init(int index, std::function<void()> onReward);
    void ReInit();
    void Take_Press() { _onReward(); }

    FIELDS_OF(GiftTile, TakeReward_Btn, TakeReward_VIP_Btn, TimeToUnloked, Waits)
    METHODS_OF(GiftTile, Take_Press)

protected:
    void OnEnabled() override;

private:
    Ref<SceneObject> TakeReward_Btn, TakeReward_VIP_Btn, Waits;
    Ref<Text> TimeToUnloked;
    int _index = 0;
    std::function<void()> _onReward;
};

/// A cut scene that can be watched again once it has been seen in the game.
class Map_UI_Cinema_Cinematic : public Component {
public:
    void Init(int index, const CinemaConfig::Cinematic& row, std::function<void(const std::string&)> onWatch);
    void ReInit();
    bool IsUnlocked() const;
    void Watch_Press();

    FIELDS_OF(Component, _stateAnimator, Picture, Caption, Number)
    METHODS_OF(Component, Watch_Press)

private:
    Ref<Animator> _stateAnimator; // its flag is_UNLOCKED shows that the cut scene can be played
    Ref<Image> Picture;
    Ref<Text> Caption, Number;
    CinemaConfig::Cinematic _row;
    std::function<void(const std::string&)> _onWatch;
};

class Map_UI_Cinema : public MapScreen {
public:
    using Types = Cinema_CateroriesEnum::Types;

    void Show() override { Show(Types::cinema); }
    void Show(Types type);

    /// Plays a cut scene on top of the map. Does nothing while another one is playing.
    void ShowCinematic(const std::string& nameScene);

    Contracts::Game::GameState GameState() const override { return Contracts::Game::GameState::Cinema; }
    std::optional<TopBarParts> BarParts() const override {
        return TopBarParts{.button = TopBarParts::Button::Back, .leftPanel = true, .resources = true, .keys = true, .shop = true};
    }

    FIELDS_OF(MapScreen, _switchAnimator, Categories, TimeToReset_Text, countUnlockedCinematics_Text, PanelsList, PanelTemplate, FilmTemplate, Holes,
              EndProgressPoint)

protected:
    void Fill() override;
    void Tick() override;
    void Reopen() override;
    void OnCreated() override;
    void OnFrame() override;

private:
    void FillPanels();
    void FillFilms();
    void RewardTake();
    void TakeVideoReward();
    Routine BeginNewLine();
    Routine ScrollToNext();
    Routine Replay(std::string film);
    /// Offers to download the environment that a cut scene needs, then plays it.
    void Fetch(const std::string& film);

    Ref<Animator> _switchAnimator; // its flag is_ON shows the cut scenes instead of the rewards
    Ref<Cinema_Categories> Categories;
    Ref<Text> TimeToReset_Text, countUnlockedCinematics_Text;
    Ref<ScrollView> PanelsList;
    Ref<SceneObject> PanelTemplate, FilmTemplate, EndProgressPoint;
    std::vector<Ref<Transform>> Holes; ///< the two rows of film perforation; each starts with a single hole, which is then copied

    std::vector<Ref<Map_UI_Cinema_Panel>> _panels;
    std::vector<Ref<Map_UI_Cinema_Cinematic>> _films;
    RoutineHandle _scroll, _replay;
};
