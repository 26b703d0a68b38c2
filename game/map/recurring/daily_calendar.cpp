#include "game/map/recurring/daily_calendar.h"

#include "engine/core/log.h"
#include "game/contracts/outside.h"
#include "game/contracts/owners.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/services/analytics_manager.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"

namespace DailyCalendar {
namespace {
constexpr int SecondsInDay = 86400;

int WholeDaysPassed() { return (GameClock::Now() - Progress::game().TimeLastCollected_DailyBonus).Days(); }
int DaysInCalendar() { return int(DailyBonusConfig::Instance().DailyBonusesList.size()); }

/// Both call them alike.
AbstractEquipment::EquipmentType KindOf(Reward::Type type) { return ParseEnum<AbstractEquipment::EquipmentType>(EnumName(type)).value(); }

void GiveCar(int id) {
    const auto car = Progress::cars().GetCarInfo(id);
    if (!car) return;
    if (!std::exchange(car->Buyed, true)) {
        using Events = AnalyticsManager;
        const std::string name = ToLower(CarsData::Instance().GetCarData(id)->Name);
        Events::LogEvent(Events::EventCategoty::cars_owned, Events::EventAction::cars_owned, name);
        Events::LogEventFA("cars_owned", "car", name);
    }
    if (const auto shop = Shop()) shop->OnBuyCar(id);
    GameFuncs::Instance().DoActionAfterOneFrame([id] {
        Game::Instance().openAfterLoadScene_Garage = Game::OpenAfterLoadGarage::Cars;
        Game::Instance().selectCarAfterLoadGarage = id;
        Game::LoadScene(Game::Scenes::Garage, Game::GameState::Garage, true);
    });
}

void Give(const Reward& reward) {
    using Type = Reward::Type;
    auto& game = Progress::game();
    switch (reward.BonusType) {
    case Type::Ruby: game.Currency += reward.Count; break;
    case Type::Alloy: game.Alloy += reward.Count; break;
    case Type::Chems: game.Chems += reward.Count; break;
    case Type::Electronics: game.Electronics += reward.Count; break;
    case Type::Energycell: game.Energycell += reward.Count; break;
    case Type::Key_Golden: game.GoldenKeys += reward.Count; break;
    case Type::Key_Silver: game.SilverKeys += reward.Count; break;
    case Type::Car: GiveCar(reward.Id); break;
    case Type::TicketUpgrade_Car:
        if (const auto car = Progress::cars().GetCarInfo(reward.Id)) car->UpgradeCards_Count += reward.Count;
        break;
    case Type::Drone:
    case Type::Bomb:
    case Type::Gadget:
    case Type::Ram:
    case Type::Turret:
        for (int i = 0; i < reward.Count; ++i) Progress::equipments().Add(KindOf(reward.BonusType), reward.Id, std::max(1, reward.tier));
        break;
    default: break; // gift boxes
    }
}
}

bool IsCurrentDayCanGet() { return WholeDaysPassed() > 0; }
bool IsMissedReward() { return WholeDaysPassed() > 1; }
int NextDay() { return Progress::game().DaysCollected_DailyBonus + 1; }
DateTime WhenCanCollect() { return Progress::game().TimeLastCollected_DailyBonus.AddDays(1); }

void CheckDailyBonus() {
    const auto& game = Progress::game();
    const bool isUsed = game.DaysCollected_DailyBonus > 0 || game.TimeLastCollected_DailyBonus != DateTime::MinValue();
    if (!isUsed || (IsCurrentDayCanGet() && game.DaysCollected_DailyBonus >= DaysInCalendar())) ResetDailyBonus();
}

void ResetDailyBonus() {
    auto& game = Progress::game();
    if (game.DaysCollected_DailyBonus > 0) ++game.IndexDailyBonusCycle;
    game.DaysCollected_DailyBonus = 0;
    game.TimeLastCollected_DailyBonus = GameClock::Now().AddDays(-1);
    Progress::Levels::ChangeToNextRewards_OnRestartDailyBonus();
}

std::optional<Reward> TakeDailyBonus_Successfully() {
    auto& game = Progress::game();
    const int day = NextDay();
    if (!IsCurrentDayCanGet() || day < 1 || day > DaysInCalendar()) return {};
    const Reward reward = DailyBonusConfig::Instance().GetBonusByDayNumber(day);
    const std::string label = Format("day {}", day);
    AnalyticsManager::LogEvent(AnalyticsManager::EventCategoty::daily_bonus, AnalyticsManager::EventAction::daily_bonus, label);
    AnalyticsManager::LogEventFA("daily_bonus", "daily_bonus", label);
    Log::Info("Collected Bonus day {}", game.DaysCollected_DailyBonus);

    Give(reward);
    game.Remind(0, "Daily reward available!", SecondsInDay);
    game.TimeLastCollected_DailyBonus = GameClock::Now().Date().WithKind(DateTime::Kind::Utc);
    if (const auto record = game.GetProgressDailyBonusArrByDayNumber(day)) ++record->LastIndexCollectedBonus;
    if (++game.DaysCollected_DailyBonus > DaysInCalendar()) game.DaysCollected_DailyBonus = 0;
    return reward;
}
}
