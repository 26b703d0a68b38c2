#include "game/data/progress/arena.h"

#include "engine/core/random.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/leagues.h"
#include "game/data/progress/profile.h"
#include "game/foundation/custom_extensions.h"
#include "game/foundation/time_left.h"

void Progress::Arena::League::GenerateNewUsers(DateTime startOfLeague) {
    constexpr int Opponents = 49;
    users.clear();
    const auto& leagues = LeaguesConfig::Instance();
    const auto* league = leagues.TryGetById(id);
    if (!league) return;
    const auto& all = UsersConfig::Instance().Datas();
    const auto pool = CustomExtensions::RandomUnique(all, std::min(Opponents, int(all.size())));
    const int count = int(pool.size());
    using Kind = Contracts::NickNamesGenerationSettings::GenerationSettings;
    const auto names = ServiceHooks::Get().generateNickNames(
        count, {{Kind::DefaultNickName, count * leagues.PercentNamePlayers / 100, 100}, {Kind::WithYearOfBirth, 10, 30}});
    const auto avas = leagues.GetAllUnlockedAvasByLeagueId(id), frames = leagues.GetAllUnlockedFramesByLeagueId(id);
    for (size_t i = 0; i < pool.size(); ++i) {
        auto user = std::make_shared<User>();
        user->id = pool[i].id;
        user->name = names.at(i);
        user->dateTimeLastAddedKills = startOfLeague;
        user->indexLeagueUserData = league->GetRandomUserByPercent();
        user->lastDayUpdateKills = DayOfYear(startOfLeague) - 1;
        user->hourWhenStartPlay = Random::Range(0, 18);
        user->avaId = CustomExtensions::Random(avas);
        user->frameId = CustomExtensions::Random(frames);
        users.push_back(std::move(user));
    }
}

std::shared_ptr<Progress::Arena::League::User> Progress::Arena::FindUserById(int userId) const {
    for (const auto& league : leagues)
        if (auto user = league->FindUserById(userId)) return user;
    return nullptr;
}
void Progress::Arena::ModifyByConfig() {
    for (const auto& league : LeaguesConfig::Instance().Datas()) {
        if (FindById(league.id)) continue;
        leagues.push_back(std::make_shared<League>());
        leagues.back()->id = league.id;
    }
}

void Progress::User::ModifyByConfig() {
    const auto bring = [](Icons& icons, const std::vector<UsersIconsConfig::Data>& rows, const std::vector<int>& open) {
        for (const auto& row : rows) {
            if (GetById(icons, row.id)) continue;
            icons.push_back(std::make_shared<IcoData>());
            icons.back()->id = row.id;
        }
        for (const int id : open)
            if (const auto icon = GetById(icons, id)) icon->isUnlocked = true;
    };
    const auto& config = UsersIconsConfig::Instance();
    bring(avaDatas, config.AvaDatas(), config.DefaultUnlockedAvas());
    bring(framesDatas, config.FramesDatas(), config.DefaultUnlockedFrames());
    using Kind = Contracts::NickNamesGenerationSettings::GenerationSettings;
    if (name.value_or("").empty()) name = ServiceHooks::Get().generateNickNames(1, {{Kind::DefaultNickName, 1, 100}}).at(0);
}
