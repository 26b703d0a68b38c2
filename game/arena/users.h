#pragma once

#include "game/contracts/users.h"
#include "game/data/progress/arena.h"

#include <algorithm>

/// The player as a user of leagues and matches.
class CurrentUserData : public IUserData {
public:
    Event<int>& onAddedKills() override { return _onAddedKills; }
    int Id() const override { return 0; }
    std::string Ico() const override;
    std::string IcoFrame() const override;
    std::string Name() const override;
    int Kills() const override;
    void AddKills(int value) override;

private:
    Event<int> _onAddedKills;
};

/// A simulated user of a league: a view of the saved record.
class FakeProgressUserData : public IUserData {
public:
    using Saved = Progress::Arena::League::User;

    explicit FakeProgressUserData(std::shared_ptr<Saved> user) : _user(std::move(user)) {}
    Event<int>& onAddedKills() override { return _onAddedKills; }
    int Id() const override { return _user->id; }
    std::string Ico() const override;
    std::string IcoFrame() const override;
    std::string Name() const override { return _user->name.value_or(""); }
    int Kills() const override { return _user->kills; }
    void AddKills(int value) override;

private:
    std::shared_ptr<Saved> _user;
    Event<int> _onAddedKills;
};

/// A simulated user for one search and one match.
class FakeUserData : public IUserData {
public:
    FakeUserData(int userId, int avaId, int frameId, std::string name);
    /// Returns a user with an id that isn't in the list; null if none is left.
    static std::shared_ptr<IUserData> Generate(const std::vector<int>& exludeIds);
    static std::shared_ptr<IUserData> GenerateIsHaveId(int id);

    Event<int>& onAddedKills() override { return _onAddedKills; }
    int Id() const override { return _id; }
    std::string Ico() const override { return _ico; }
    std::string IcoFrame() const override { return _icoFrame; }
    std::string Name() const override { return _name; }
    int Kills() const override { return _kills; }
    void AddKills(int value) override;

private:
    int _id, _kills = 0;
    std::string _ico, _icoFrame, _name;
    Event<int> _onAddedKills;
};

class IUsersRepository {
public:
    using Users = std::vector<std::shared_ptr<IUserData>>;

    virtual ~IUsersRepository() = default;
    /// Users in saved order. In the current league the player comes last.
    virtual Users GetUsersByLeagueId(int leagueId) const = 0;
    virtual std::shared_ptr<IUserData> GetCurrent() const = 0;
};
namespace GameBase {
IUsersRepository& usersRepository();
}

/// Functions that rank users by kills, highest first. To rank other elements, pass a function `user` that returns the user of an
/// element.
namespace UsersUtility {
struct Identity {
    template<class T> const IUserData& operator()(const std::shared_ptr<T>& user) const { return *user; }
};

/// Users with equal kills keep their order.
template<class T, class User = Identity> std::vector<T> SortByKills(std::vector<T> users, User user = {}) {
    std::ranges::stable_sort(users, [&](const T& a, const T& b) { return user(a).Kills() > user(b).Kills(); });
    return users;
}

/// Ranks the player above users with equal kills, but last of all if the player has no kills.
template<class T, class User = Identity> std::vector<T> SortByKillsButPlayerUpper(std::vector<T> users, User user = {}) {
    users = SortByKills(std::move(users), user);
    const int playerId = GameBase::usersRepository().GetCurrent()->Id();
    const auto player = std::ranges::find_if(users, [&](const T& each) { return user(each).Id() == playerId; });
    if (player == users.end()) return users;
    const int kills = user(*player).Kills();
    if (kills == 0) std::rotate(player, player + 1, users.end());
    else std::iter_swap(player, std::ranges::find_if(users, [&](const T& each) { return user(each).Kills() == kills; }));
    return users;
}
}
