#pragma once

#include "engine/ui/text_widget.h"
#include "game/actors/car_player.h"
#include "game/hud/hud_results.h"
#include "game/ui/user_views.h"

#include <algorithm>

/// The result of one player in an arena match. Each player is a team of their own.
struct ArenaPlayerResult {
    struct Model {
        std::shared_ptr<IUserData> userData;
        std::string face; ///< icon of the player's car
        int kills = 0;
        bool isPlayer = false; ///< the human player, not a simulated one
        Ref<Car_Player> actor;
    };
};

struct HUD_Results::ArenaModel {
    std::vector<ArenaPlayerResult::Model> Players; ///< all players of the match, not sorted by rank
};

/// The card of one rank, with the player who finished there.
class HUD_NewResultsArenaItemPlayerInfo : public Component {
public:
    void Setup(const ArenaPlayerResult::Model& player);
    /// Largest font size at which the name fits.
    float NameSize() const { return txtName->fontSize * std::min(1.0f, txtName->size.x / std::max(txtName->PreferredSize(0).x, 1.0f)); }
    void SetNameSize(float size) { txtName->fontSize = size; }
    void Show() { animShow->SetBool(AnimatorParams::IsOn, true); }
    FIELDS_OF(Component, card, avatar, face, txtPlace, txtName, txtKills, animShow)

private:
    Ref<Box> card;
    Ref<UserAvatar> avatar;
    Ref<Image> face;
    Ref<Text> txtPlace, txtName, txtKills;
    Ref<Animator> animShow;
};

/// The stand for a car on the result screen. Each rank has its own stand.
class HUD_NewResultsArenaItemPlaceholder : public Component {
public:
    void SetCar(Car_Player& car);
    void Show() { AnimPlaceHolder->SetBool(AnimatorParams::IsOn, true); }
    void SetWinLose(bool isWin);
    FIELDS_OF(Component, ParentFromCar, AnimPlaceHolder)

private:
    Ref<Transform> ParentFromCar;
    Ref<Animator> AnimPlaceHolder;
};

/// The result screen of an arena match: all cars on their stands, the best one highest, and a button to the prize or to the lobby.
class HUD_NewResultsArena : public Component {
public:
    void Show(bool isWin, const HUD_Results::ArenaModel& arenaModel, HUD_Results::OnFuncEvent onFuncEvent);
    void Hide() { Object().SetActive(false); }
    void OnClickArenaLobby();

    FIELDS_OF(Component, ListPlaceHolders, ListPlayerInfo, animHeader, title, jaw, imgLeagueBadge, animGetReward, btnGetReward, btnGoLobby,
              timeDelayShow)
    METHODS_OF(Component, OnClickArenaLobby)

private:
    Routine Reveal();

    std::vector<Ref<HUD_NewResultsArenaItemPlaceholder>> ListPlaceHolders;
    std::vector<Ref<HUD_NewResultsArenaItemPlayerInfo>> ListPlayerInfo;
    Ref<Animator> animHeader, animGetReward;
    Ref<Text> title;
    Ref<Box> jaw, imgLeagueBadge;
    Ref<SceneObject> btnGetReward, btnGoLobby;
    float timeDelayShow = 0.2f;
    bool _win = false;
    HUD_Results::OnFuncEvent _onFuncEvent;
};
