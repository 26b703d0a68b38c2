#include "engine/core/random.h"
#include "engine/ui/text_widget.h"
#include "game/arena/league_briefing.h"
#include "game/arena/users.h"
#include "game/contracts/game_clock.h"
#include "tests/game/arena/arena_calendar.h"
#include "tests/play/offscreen.h"

namespace {
struct LeagueTable : ArenaCalendar {
    struct Row {
        std::string place, name, kills;
        size_t prizes;
        bool operator==(const Row&) const = default;
    };
    void Open() {
        play.Open("arenaLobby_scene");
        play.Frames(3);
    }
    LeagueBriefingUI& Briefing() { return *Scenes::FindFirst<LeagueBriefingUI>(); }

    static std::string TextOf(SceneObject& row, std::string_view name) { return row.Find(name)->Get<Text>()->GetText(); }
    /// Returns the rows as the screen shows them.
    std::vector<Row> Shown() {
        std::vector<Row> rows;
        const Transform& table = play.Find("Table").GetTransform();
        for (int i = 0; i < table.ChildCount(); ++i) {
            SceneObject& row = table.Child(i).Object();
            if (row.Get<ItemLeagueUserUI>())
                rows.push_back(
                    {TextOf(row, "Place"), TextOf(row, "Name"), TextOf(row, "Kills"), size_t(row.Find("Prizes")->GetTransform().ChildCount())});
        }
        return rows;
    }
    static std::vector<Row> Ranking() {
        std::vector<Row> rows;
        const auto& league = *LeaguesConfig::Instance().TryGetById(Progress::arena().currentLeagueId);
        for (const auto& user : UsersUtility::SortByKillsButPlayerUpper(GameBase::usersRepository().GetUsersByLeagueId(league.id))) {
            const int place = int(rows.size()) + 1;
            rows.push_back({std::to_string(place), user->Name(), std::to_string(user->Kills()), league.GetRewardsByPosition(place).Items().size()});
        }
        return rows;
    }
};
std::ostream& operator<<(std::ostream& out, const LeagueTable::Row& row) {
    return out << row.place << " " << row.name << " " << row.kills << " (" << row.prizes << ")";
}
}

TEST_F(LeagueTable, AgreesWithTheRankingAfterHundredsOfKills) {
    BeginLeague();
    Open();
    Random::Seed(5);
    for (int i = 0; i < 400; ++i) {
        const auto users = GameBase::usersRepository().GetUsersByLeagueId(1);
        const auto& user = users[size_t(Random::Range(0, int(users.size())))];
        user->AddKills(Random::Range(0, 9));
        Briefing().UpdateVisual(*user);
        if (i % 7 == 0) play.Run(Random::Range(0.0f, 1.5f));
        if (i % 90 == 0) Briefing().UpdateVisual();
    }
    for (int seconds = 0; seconds < 200 && Shown() != Ranking(); ++seconds) play.Run(1);
    play.Run(5);
    EXPECT_EQ(Shown(), Ranking());
    EXPECT_EQ(play.Find("NextLeagueLine").GetTransform().SiblingIndex(), 5) << "below the fifth place";
    for (const auto* row : Scenes::FindAll<ItemLeagueUserUI>()) EXPECT_EQ(row->GetTransform().LocalPosition().y, 0);
}

TEST_F(LeagueTable, ThePlayerClimbsFromTheLastShownPlace) {
    BeginLeague();
    for (size_t i = 0; i < League().users.size(); ++i) League().users[i]->kills = 100 - int(i);
    Progress::user().kills = 60;
    Open();
    const auto before = Shown();
    ASSERT_EQ(before, Ranking());
    play.Open("flat");
    Progress::user().kills += 38;
    Open();
    EXPECT_EQ(Shown(), before);
    play.Run(1);
    EXPECT_NE(Shown(), Ranking()) << "still climbing";
    play.Run(4);
    EXPECT_EQ(Shown(), Ranking());

    Open();
    EXPECT_EQ(Shown(), Ranking()) << "climbs only once";

    for (const auto& user : League().users) user->kills += 40;
    Open();
    Progress::user().kills += 40;
    Open();
    play.Run(0.5f);
    Briefing().Hide(); // as when the player searches for opponents right away
    play.Frames(2);
    EXPECT_EQ(Shown(), Ranking()) << "no climbing while the table is hidden";
}

TEST_F(LeagueTable, CutsOffThePlayersRowAtNoPlace) {
    const Offscreen window(600, 1066); // portrait: the shortest table
    BeginLeague();
    for (size_t i = 0; i < League().users.size(); ++i) League().users[i]->kills = 100 - int(i);
    for (const int kills : {200, 96, 95, 94, 90, 70, 0}) {
        Progress::user().kills = kills;
        LeagueUsersVisualizerUI::ClearCachedUsers(); // no climb
        Open();
        play.Run(0.5f);
        const auto& list = *Scenes::FindFirst<LeagueUsersVisualizerUI>()->Get<Widget>();
        for (const auto* row : Scenes::FindAll<ItemLeagueUserUI>()) {
            if (row->Id() != GameBase::usersRepository().GetCurrent()->Id()) continue;
            const Affine inList = list.CanvasTransform().Inverse() * row->Get<Widget>()->CanvasTransform();
            EXPECT_GE((inList * Vec2{}).y, -0.1f) << kills;
            EXPECT_LE((inList * Vec2{0, row->Get<Widget>()->Height()}).y, list.Height() + 0.1f) << kills;
        }
    }
}

TEST_F(LeagueTable, ShowsTheFinalRankingAtOnceWhenTheLeagueEnds) {
    BeginLeague();
    for (size_t i = 0; i < League().users.size(); ++i) League().users[i]->kills = 100 - int(i);
    Open();
    play.Run(0.5f);
    Progress::user().kills = 98;
    Briefing().UpdateVisual(*GameBase::usersRepository().GetCurrent());
    play.Run(0.5f);
    EXPECT_NE(Shown(), Ranking());
    League().dateTimeEndLeague = GameClock::Now();
    play.Run(0.5f);
    EXPECT_TRUE(League().isExistReward);
    EXPECT_EQ(Shown(), Ranking());
    play.Run(5);
    EXPECT_EQ(Shown(), Ranking());
}

TEST_F(LeagueTable, FillsUpOnceTheFirstLeagueStarts) {
    RestartBackgroundHandlers();
    Open();
    play.Run(1); // the first visit starts the league
    EXPECT_EQ(Shown().size(), 50u);
    EXPECT_EQ(Shown(), Ranking());
}
