#pragma once

#include "engine/ui/scroll.h"
#include "game/arena/rewards_visualizer.h"
#include "game/ui/user_views.h"

/// One user in the table of a league.
class ItemLeagueUserUI : public Component {
public:
    int Id() const { return _id; }
    void UpdateVisual(const IUserData& user, int place, const LeaguesConfig::Data& league);
    /// It stands out while it climbs.
    void SetIsMove(bool isMove);
    /// So many units above the place where the table has put it.
    void SetLift(float units) { GetTransform().SetLocalPosition({0, units, 0}); }

    FIELDS_OF(Component, _txtPosition, _imgBody, _avatar, _txtName, _txtKills, _animator, _pnlPrizes, _rewardsVisualizer, _colorPositions,
              _colorLater, _colorEven)

private:
    Ref<Text> _txtPosition, _txtName, _txtKills;
    Ref<Box> _imgBody, _pnlPrizes;
    Ref<UserAvatar> _avatar;
    Ref<Animator> _animator;
    RewardsVisualizer _rewardsVisualizer;
    std::vector<Color> _colorPositions; ///< of the first places' numbers
    Color _colorLater, _colorEven;      ///< of all other numbers; of every other row
    int _id = -1;
};

/// Who stands where in a league. Whoever overtakes others climbs past them, one user after another. The player does so when he comes
/// back with more kills than he had when he saw the table last.
class LeagueUsersVisualizerUI : public Component {
public:
    using Users = std::vector<std::shared_ptr<IUserData>>;

    void SetModel(const LeaguesConfig::Data& league, Users users);
    /// All rows anew.
    void UpdateVisual();
    /// Shows in its turn what has become of a user.
    void AddUserToStack(const IUserData& user);
    void UpdateVisualByUserId(int userId);
    /// Stands as the league has ended, whoever was on his way up.
    void EndLeague();
    /// Forgets what the player saw last; that outlives the lobby.
    static void ClearCachedUsers() { _usersCached.clear(); }

    FIELDS_OF(Component, _items, _itmAccendLeague, _scroll, _switchSpeed)

private:
    /// A user as he was when he was shown.
    class CachedUser;
    using Cache = std::vector<std::shared_ptr<CachedUser>>;

    // Places count from 0 here.
    std::vector<Ref<ItemLeagueUserUI>>& Rows() { return _items.GetAllElements(); }
    int IndexOf(int userId) const;
    void Draw();
    Routine Open();
    Routine ShowStack();
    Routine Climb(int from, int to);
    void PutLine();
    float HeightOf(float place) const; ///< in rows from the top
    bool IsItemOnScreen(int place) const;
    void ScrollTo(float place);

    static std::shared_ptr<CachedUser>* FindCached(int userId);
    static inline Cache _usersCached; ///< in the order of the league

    const LeaguesConfig::Data* _league = nullptr;
    Users _users;
    Cache _userNeedUpdateVisual;
    IerarchyItems<ItemLeagueUserUI> _items; ///< the first place first
    Ref<Widget> _itmAccendLeague;           ///< parts those who go up from the others, in a row of its own
    Ref<ScrollView> _scroll;
    float _switchSpeed = 500; ///< units a second
    RoutineHandle _work;
};
