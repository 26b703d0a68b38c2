#include "game/arena/users.h"

#include "game/arena/nick_names.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/leagues.h"
#include "game/data/progress/profile.h"
#include "game/foundation/custom_extensions.h"
#include "game/shell/game.h"

namespace {
const bool generates = ServiceHooks::Get().generateUser.SetHandler(FakeUserData::Generate);

std::string Ava(int id) { return UsersIconsConfig::Instance().GetAvaById(id).ico; }
std::string Frame(int id) { return UsersIconsConfig::Instance().GetAvaFrameById(id).ico; }

class FakeUsersRepository : public IUsersRepository {
public:
    Users GetUsersByLeagueId(int leagueId) const override {
        Users users;
        if (const auto league = Progress::arena().FindById(leagueId))
            for (const auto& user : league->users) users.push_back(std::make_shared<FakeProgressUserData>(user));
        if (leagueId == Progress::arena().currentLeagueId) users.push_back(_current);
        return users;
    }
    std::shared_ptr<IUserData> GetCurrent() const override { return _current; }

private:
    std::shared_ptr<IUserData> _current = std::make_shared<CurrentUserData>();
};
}

IUsersRepository& GameBase::usersRepository() {
    static FakeUsersRepository repository;
    return repository;
}

std::string CurrentUserData::Ico() const { return Ava(Progress::user().avaId); }
std::string CurrentUserData::IcoFrame() const { return Frame(Progress::user().frameId); }
std::string CurrentUserData::Name() const { return Progress::user().name.value_or(""); }
int CurrentUserData::Kills() const { return Progress::user().kills; }
void CurrentUserData::AddKills(int value) {
    Progress::user().kills += value;
    _onAddedKills(value);
}

std::string FakeProgressUserData::Ico() const { return Ava(_user->avaId); }
std::string FakeProgressUserData::IcoFrame() const { return Frame(_user->frameId); }
void FakeProgressUserData::AddKills(int value) {
    _user->kills += value;
    _onAddedKills(value);
}

FakeUserData::FakeUserData(int userId, int avaId, int frameId, std::string name)
    : _id(userId), _ico(Ava(avaId)), _icoFrame(Frame(frameId)), _name(std::move(name)) {}

std::shared_ptr<IUserData> FakeUserData::Generate(const std::vector<int>& exludeIds) {
    std::vector<int> ids;
    for (const auto& row : UsersConfig::Instance().Datas())
        if (std::ranges::find(exludeIds, row.id) == exludeIds.end()) ids.push_back(row.id);
    return ids.empty() ? nullptr : GenerateIsHaveId(CustomExtensions::Random(ids));
}

std::shared_ptr<IUserData> FakeUserData::GenerateIsHaveId(int id) {
    const auto& leagues = LeaguesConfig::Instance();
    const int league = Progress::arena().currentLeagueId;
    const auto names = NickNamesController::GenerateNickNames(5, {{NickNamesController::GenerationSettings::DefaultNickName, 1, 20}});
    // Avoids the names of the match's other users, and those in the league's table, since the kills of this match don't count there.
    const auto isTaken = [saved = Progress::arena().FindById(league)](const std::string& name) {
        return std::ranges::any_of(Game::Instance().GetUsersForArena(), [&](const auto& user) { return user->Name() == name; }) ||
               (saved && std::ranges::any_of(saved->users, [&](const auto& user) { return user->name == name; }));
    };
    const auto stranger = std::ranges::find_if_not(names, isTaken);
    return std::make_shared<FakeUserData>(id, CustomExtensions::Random(leagues.GetAllUnlockedAvasByLeagueId(league)),
                                          CustomExtensions::Random(leagues.GetAllUnlockedFramesByLeagueId(league)),
                                          stranger == names.end() ? names.front() : *stranger);
}
void FakeUserData::AddKills(int value) {
    _kills += value;
    _onAddedKills(value);
}
