#pragma once

#include "game/contracts/users.h"
#include "game/data/config/leagues.h"
#include "game/ui/ierarchy_items.h"
#include "game/ui/user_views.h"

#include <functional>
#include <memory>

/// One user in the table of a league.
class ItemLeagueUserUI : public Component {
public:
    struct ColorData {
        Color body, frame, marking;
    };
    struct Model {
        using FuncGetColorData = std::function<ColorData(int place)>;
        using FuncGetPosition = std::function<int(const IUserData& user)>;

        Model(std::shared_ptr<IUserData> user, FuncGetColorData getColorData, FuncGetPosition getPosition)
            : userData(std::move(user)), _funcGetColorDataByPosition(std::move(getColorData)), _funcGetPlayerPosition(std::move(getPosition)) {}
        int GetPosition() const { return GetPosition(*userData); }
        int GetPosition(const IUserData& user) const { return _funcGetPlayerPosition(user); }
        ColorData GetColorDataByPosition(int place) const { return _funcGetColorDataByPosition(place); }

        std::shared_ptr<IUserData> userData;
        LeaguesConfig::Data::RewardList Rewards; ///< of the place where the user stands now

    private:
        FuncGetColorData _funcGetColorDataByPosition;
        FuncGetPosition _funcGetPlayerPosition;
    };

    void SetModel(std::shared_ptr<Model> model) { _model = std::move(model); }
    void UpdateVisual();

    FIELDS_OF(Component, _txtPosition, _txtName, _txtKills, _avatar, _row)

private:
    Ref<Text> _txtPosition, _txtName, _txtKills;
    Ref<UserAvatar> _avatar;
    Ref<Box> _row;
    std::shared_ptr<Model> _model;
};

/// The league that runs: its name, how long it runs still, and who stands where.
class LeagueBriefingUI : public AnimPanel {
public:
    struct Model {
        int leagueId = 0;
        std::vector<std::shared_ptr<ItemLeagueUserUI::Model>> users;
    };

    std::function<void()> actLeagueInfo; ///< what the button with the i does

    void SetModel(Model model) { _model = std::move(model); }
    void UpdateVisual();
    /// That user's kills have changed.
    void UpdateVisual(const IUserData& user);
    /// That user's name or picture has changed.
    void UpdateVisualByUserId(int userId);
    /// Until the next full redraw.
    void DisableVisulizeUserUpdate() { _canVisulizeUserUpdate = false; }
    /// Forgets what the player saw last.
    void ClearCache() {}

    ItemLeagueUserUI::ColorData GetColorDataByPosition(int place) const;
    /// From 1; -1 when he isn't in the table.
    int GetPosition(const IUserData& user) const;

    FIELDS_OF(AnimPanel, _leagueInfoBtn, _leagueIco, _leagueName, _leagueTimeLeft, _items)

protected:
    void OnCreated() override;
    void OnStep() override;

private:
    void UpdateTimeLeft();

    Ref<Button> _leagueInfoBtn;
    Ref<Box> _leagueIco;
    Ref<Text> _leagueName, _leagueTimeLeft;
    IerarchyItems<ItemLeagueUserUI> _items;
    Model _model;
    bool _canVisulizeUserUpdate = false;
    int _steps = 0;
};
