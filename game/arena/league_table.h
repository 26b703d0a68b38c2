#pragma once

#include "engine/ui/scroll.h"
#include "game/arena/rewards_visualizer.h"
#include "game/ui/user_views.h"

/// One user in the table of a league.
class ItemLeagueUserUI : public Component {
public:
    int Id() const { return _id; }
    void UpdateVisual(const IUserData& user, int rank, const LeaguesConfig::Data& league);
    /// Highlights the row while its user climbs in the table.
    void SetIsMove(bool isMove);
    /// Draws the row `units` above its place in the table.
    void SetLift(float units) { GetTransform().SetLocalPosition({0, units, 0}); }

    FIELDS_OF(Component, _txtPosition, _imgBody, _avatar, _txtName, _txtKills, _animator, _pnlPrizes, _rewardsVisualizer, _colorPositions,
              _colorLater, _colorEven)

private:
    Ref<Text> _txtPosition, _txtName, _txtKills;
    Ref<Box> _imgBody, _pnlPrizes;
    Ref<UserAvatar> _avatar;
    Ref<Animator> _animator;
    RewardsVisualizer _rewardsVisualizer;
    std::vector<Color> _colorPositions; ///< colors of the rank numbers of the first few users
    Color _colorLater, _colorEven;      ///< `_colorLater`: color of all other rank numbers; `_colorEven`: background of every second row
    int _id = -1;
};

/// The ranking of a league. Users who overtake others climb past them, one user at a time. The player's own climb is shown when they
/// return to the lobby with more kills.
class LeagueUsersVisualizerUI : public Component {
public:
    using Users = std::vector<std::shared_ptr<IUserData>>;

    void SetModel(const LeaguesConfig::Data& league, Users users);
    /// Rebuilds all rows.
    void UpdateVisual();
    /// Queues a user whose kills have changed: climbs are shown one at a time.
    void AddUserToStack(const IUserData& user);
    void UpdateVisualByUserId(int userId);
    /// Shows the final ranking immediately, ending any climb.
    void EndLeague();
    /// Forgets the ranking shown last, which is kept even when the lobby closes.
    static void ClearCachedUsers() { _usersCached.clear(); }

    FIELDS_OF(Component, _items, _itmAccendLeague, _scroll, _switchSpeed)

private:
    /// Snapshot of a user as last shown.
    class CachedUser;
    using Cache = std::vector<std::shared_ptr<CachedUser>>;

    // In the functions below, ranks start at 0.
    std::vector<Ref<ItemLeagueUserUI>>& Rows() { return _items.GetAllElements(); }
    int IndexOf(int userId) const;
    void Draw();
    Routine Open();
    Routine ShowStack();
    Routine Climb(int from, int to);
    void PlacePromotionLine();
    float HeightOf(float rank) const; ///< distance from the top of the table to a rank, in rows
    bool IsItemOnScreen(int rank) const;
    void ScrollTo(float rank);

    static std::shared_ptr<CachedUser>* FindCached(int userId);
    static inline Cache _usersCached; ///< in the league's saved order

    const LeaguesConfig::Data* _league = nullptr;
    Users _users;
    Cache _userNeedUpdateVisual;
    IerarchyItems<ItemLeagueUserUI> _items; ///< top rank first
    Ref<Widget> _itmAccendLeague;           ///< promotion line, in a row of its own
    Ref<ScrollView> _scroll;
    float _switchSpeed = 500; ///< units per second
    RoutineHandle _presentation;
};
