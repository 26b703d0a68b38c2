#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/scene/time.h"
#include "game/actors/car_sounds.h"
#include "game/actors/turbo_bite.h"
#include "game/actors/wagons.h"
#include "game/contracts/items.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/premium_shop_goods.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/foundation/pool_v2.h"
#include "game/level/camera_controller.h"
#include "game/level/collectibles.h"
#include "game/level/destructibles/cocoon.h"
#include "game/level/factories.h"
#include "game/level/level_controller.h"
#include "game/level/resource_pickups.h"
#include "game/services/analytics_manager.h"
#include "game/services/story_steps.h"
#include "game/shell/game.h"
#include "game/weapons/bomb.h"

// The rest of `Level_Controller`: what happens during play, and how the level ends.

using Moment = ILevelCinematic::Moment;
using Weekly = Contracts::WeeklyMissions_Manager::Type;

namespace {
void CountWeekly(Weekly type, float value = 1) { ServiceHooks::Get().onWeeklyAction(type, value); }

/// Counts a kill for the weekly missions. For kills by rams and drones, `isByPlayer` is false and `by` names the weapon. All victims of
/// rams, drones and turrets count as enemies.
void CountForWeek(Contracts::Car::DamageType type, bool isByPlayer, bool isCivil, EquipmentType by) {
    using enum Contracts::Car::DamageType;
    const bool isBitten = type == Eat || (type == EatTuboBite && !isCivil);
    if (isByPlayer && type == Bomb) CountWeekly(Weekly::BombKills);
    if (by == EquipmentType::Ram || (isByPlayer && isBitten)) CountWeekly(Weekly::EatsKills);
    if (isByPlayer && isCivil) CountWeekly(Weekly::KillCivils);
    if ((isByPlayer && !isCivil) || by == EquipmentType::Ram || by == EquipmentType::Drone || by == EquipmentType::Turret)
        CountWeekly(Weekly::KillEnemies);
}
}

void Level_Controller::ListenToPlayer() {
    _player->onTakeDamage().Add(*this, [this](IActor*, DamageType, float) {
        if (_player->CurrentHP() < _player->MaxHP()) Tally.isPlayerWasDamaged = true; // otherwise the shield has absorbed all damage
    });
    _player->onActorDeath.Add(*this, [this] {
        Tally.isPlayerWasDamaged = true;                 // water kills without any damage
        if (!Tally.LastWreck) Tally.LastWreck.emplace(); // a fall out of the world isn't a kill, so `CountKill` doesn't note it
        _wreckHold.Set({.stopsClock = true});
    });
    _player->onActorRevive.Add(*this, [this] { _wreckHold.Release(); });
    if (auto* bombs = _player->BombSystem()) bombs->onSpawnBomb.Add(*this, [this](Bomb&) { Tally.isUsedBomb = true; });
    DoubleKill->Watch(*_player);
}

void Level_Controller::CountKill(const Fight::Kill& kill) {
    const auto& [attacker, type, damage, weapon] = kill.hit;
    const IActor* player = _player.Get();
    if (&kill.victim == player) {
        const IActor* who = attacker ? attacker : weapon.owner.Get(); // bullets, fire and shocks have no attacker, only an owner
        const auto* whose = dynamic_cast<const Component*>(who);
        const bool isMud = type == DamageType::Water && damage > 0; // water with damage is mud, in which no car drowns
        Tally.LastWreck = {whose ? whose->Object().Name() : "", who ? who->CurrentActorType() : ActorType::None, isMud ? DamageType::Undefine : type};
        return;
    }
    auto* civil = dynamic_cast<Car_Civil*>(&kill.victim);
    const bool isByPlayer = attacker && attacker == player && dynamic_cast<Car*>(&kill.victim);
    CountForWeek(type, isByPlayer, civil, weapon.countsForWeek && weapon.owner == _player ? weapon.type : EquipmentType::None);
    if (isByPlayer) civil ? ++Tally.killedCivils : ++Tally.killedEnemies[type];
    const bool isMinion = kill.victim.CurrentActorType() == ActorType::Minion; // many blow themselves up, so only the player's kills count
    if (isMinion && (attacker == player || weapon.owner == _player)) ++Tally.deadEnemies;
    if (civil && dynamic_cast<Car_Enemy*>(attacker)) Cocoon::Spin(*civil);
}

void Level_Controller::EnemyDead(Car& car) {
    const bool isBoss = car.CurrentActorType() == ActorType::Boss; // bosses drop no resources: the mission itself rewards their defeat
    CarDead(car, LevelInfo && !isBoss ? LevelInfo->EnemiesPercent : -1);
    if (car.CurrentActorType() != ActorType::Minion) ++Tally.deadEnemies;
}
void Level_Controller::CarDead(Car& car, float percent) {
    _collectibles->DropRuby(car.PointDropResourcesOrSelf().Position());
    if (percent >= float(Random::Range(0, 100)) && car.ResourcesCounter_Max >= 1)
        _resources->ResourcesSpawn(car.Position(), Random::Range(car.ResourcesCounter_Min, car.ResourcesCounter_Max + 1));
}

void Level_Controller::AddResource(ResourcesType resourcesType, int quantity) {
    for (const auto& [owner, handler] : Fight::handlersOnAddResource)
        if (owner) quantity = handler(resourcesType, quantity);
    if (quantity < 0) return;
    Tally.dictResourceTypeValue[resourcesType] += quantity;
    onAddResource(resourcesType, quantity);
    CountWeekly(Weekly::ResourcesCollect, float(quantity));
}

namespace {
constexpr float UntilDefeat = 1; // seconds until the result of a lost level appears
}

void Level_Controller::FailLevel() {
    if (Fight::IsOver() || IsWon()) return;
    Tally.End(false, 0);
    EndGame(false);
    for (const auto type : PremiumShopGoods::OfferAfterFail()) Start(OfferToTry(type));
    LevelTally::SaveNow();
    _hud->Result(&Tally, UntilDefeat);
}

void Level_Controller::EndGame(bool isWin) {
    EndFight(); // from now on, nothing counts toward the mission
    _reviveTimer.Stop();
    _hud->HideRevive(isWin ? 0 : UntilDefeat + 0.4f); // stays until the result covers it
    Log::Info("EndGame isWin: {}", isWin);
    if (Tally.Pack == 1 && Tally.Level == 1 && !Progress::tutorial().IsCompleted()) LogStoryStep("08_level1_finish");
    if (!isWin) _hud->HideAllMissions(); // after a win, they stay until the result appears
    Start(EndInvasion(isWin));
}
Routine Level_Controller::EndInvasion(bool isWin) {
    co_await Frames(3);
    AliensFactory->SetEndGame();
    if (!isWin) co_return;
    for (auto* cocoon : Scenes::FindAll<Cocoon>())
        if (cocoon->IsActive()) cocoon->DestroyCocoon();
}

Routine Level_Controller::OfferToTry(Contracts::Purchaser_v2::Type type) {
    co_await RealSeconds(3.7f);
    ServiceHooks::Get().onTrialOffer(type);
}

void Level_Controller::OnWinLevel() {
    if (Fight::IsOver()) return;
    AnalyticsManager::LogEventFA("finish_race");
    Tally.End(true, Missions->getCountStarIHaveIsNow());
    if (_player->IsDeath()) _player->Revive(); // killed by the bomb that won the level
    // The camera makes room for the rewards, unless they are shown later: after the first victory over a boss, the cut scenes come
    // first.
    _cameraControllerSystem->SetFifnishAnim(!Tally.IsNewBoss && !Progress::Levels::IsTutorialLevel(Tally.Pack, Tally.Level));
    _player->StopTurbo();
    if (_player->carSound) _player->carSound->PlayOneShotByEvent(CarSound::PlayerEvents::Win, _player->Position());
    if (_player->EatAnimator) {
        _player->EatAnimator->SetTrigger("is_VOICE_01");
        _player->EatAnimator->SetBool("is_ATTACK", false);
    }
    _hud->DisableControls();
    if (Body* body = _player->Rigidbody()) body->SetVelocity(body->Velocity() * 0.7f);
    EndGame(true);
    LevelTally::SaveNow();
    for (SoundEmitter* emitter : Scenes::FindAll<SoundEmitter>()) emitter->Stop();
    Start(Celebrate(!IsWonAtFinish()));
    Start(GatherLoot());
    if (Tally.IsNewBoss) Start(PlayBossEnd());
    else ShowResult();
}

Routine Level_Controller::Celebrate(bool isSlow) {
    constexpr float Pace = 0.3f;
    float wait = 0.75f;
    if (isSlow) {
        const Fight::Hold slow({.timeScale = Pace});
        co_await RealSeconds(1);
        wait -= Pace;
    }
    co_await Seconds(wait);
    if (SceneObject* particles = Templates::Make("effects/finish")) particles->GetTransform().SetPosition(_player->Position());
}

/// Lets the loot of the last kills fly to the player's car, since the result appears before they could collect it.
Routine Level_Controller::GatherLoot() {
    std::vector<Ref<BaseCollectible>> loot;
    for (auto* pickUp : Scenes::FindAll<BaseCollectible>())
        if (pickUp->Object().Layer() == Layers::Scraps) loot.push_back(pickUp); // still in the air
    co_await Seconds(0.5f);
    for (const auto& pickUp : loot)
        if (pickUp) pickUp->Object().SetLayer(Layers::CollectibleObject);
    for (float left = 0.5f; left > 0; left -= Time::Delta(), co_await NextFrame())
        for (const auto& pickUp : loot) {
            if (!pickUp) continue;
            Transform& place = pickUp->GetTransform();
            place.SetPosition(Lerp(place.Position(), _player->Position(), Clamp01(Time::Delta() / left)));
        }
}

Routine Level_Controller::PlayBossEnd() {
    co_await Seconds(2);
    DisableObjectsForShowCinematic();
    co_await PlayCinematic(Moment::BossDefeat, "");
    Progress::levels().GetCurrentLevel()->IsKilledBossCinematic = true;
    if (const auto defeat = FindCinematic(Moment::BossDefeat); defeat && FindCinematic(Moment::FreedCar)) defeat->Leave();
    co_await PlayCinematic(Moment::FreedCar, "");
    _hud->SetTutorialCinematicLines(false, {}, ""); // hides the letterbox; the scene's last frame remains as the background of the results
    ShowResult();
}

void Level_Controller::DisableObjectsForShowCinematic() {
    const auto hide = [](const auto& components) {
        for (const auto& component : components)
            if (component) component->Object().SetActive(false);
    };
    hide(_collectibles->GetAllCollectible());
    hide(AliensFactory->GetAll());
    if (Car_Enemy* boss = AliensFactory->GetBoss()) boss->Object().SetActive(false); // `GetAll` omits a dead boss, but its wreck is still visible
    hide(CivilFactory->GetAll());
    hide(Scenes::FindAll<AbstractWagon>());
    hide(Scenes::FindAll<Bomb>()); // so that none explodes in the cut scene
    _player->Object().SetActive(false);
}

bool Level_Controller::IsWonAtFinish() const {
    return std::ranges::any_of(Missions->GetMissions(),
                               [](const auto& mission) { return MissionsConfig::Instance().GetGoToFinishAfterMission(mission->MissionType); });
}
void Level_Controller::ShowResult() {
    const float wait = Missions->MissionCompletedGoFinish ? 4 : IsWonAtFinish() ? 0.1f : 1.5f; // seconds; leaves time to watch the helicopter
    _hud->Result(&Tally, wait);
}
