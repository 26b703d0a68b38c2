#include "game/level/level_feedback.h"

#include "engine/core/random.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"
#include "game/actors/car_enemy.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/contracts/missions.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/musics.h"
#include "game/foundation/entities_enurable_handler.h"
#include "game/level/level_controller.h"
#include "game/shell/game.h"

COMPONENT(DoubleKill_Controller)
COMPONENT(Music_DistToEnemy)
INTERFACE(IHUD_Facade)

void DoubleKill_Controller::Watch(IActor& watched) {
    Fight::onKill().Add(*this, [this, player = Ref<IActor>(&watched)](const Fight::Kill& kill) {
        if (player) Praise(kill, *player);
    });
}
void DoubleKill_Controller::Praise(const Fight::Kill& kill, const IActor& player) {
    constexpr float Far = 10; // units; a kill from at least this far away is praised
    const auto& [attacker, type, damage, weapon] = kill.hit;
    const bool isHis = attacker == &player || weapon.owner == &player;
    if (!isHis || !dynamic_cast<Car_Enemy*>(&kill.victim)) return;
    EnemyDeath();
    const bool isCounting = _enemyDeathCounter > 1 || !_listShauts.empty();
    const auto* level = Level_Controller::Instance();
    const bool hasWon = level && level->IsWon(); // no praise after the win: the HUD, which would show it, disappears in this frame
    if (isCounting || hasWon || !_hud) return;
    if (type == Contracts::Car::DamageType::EatTuboBite) _hud->ShowTurboBite();
    if (Distance(player.Position(), kill.victim.Position()) >= Far) _hud->ShowHidenKill();
}
void DoubleKill_Controller::EnemyDeath() {
    ++_enemyDeathCounter;
    _curTimeToDoubleKill = 0;
    if (_enemyDeathCounter < 2) return;
    _curFrame = 0;
    _isNeedShowShaut = true;
    if (_enemyDeathCounter == 2) ServiceHooks::Get().onWeeklyAction(Contracts::WeeklyMissions_Manager::Type::DoubleKills, 1);
}
void DoubleKill_Controller::OnStep() {
    if (!_isNeedShowShaut) {
        _curTimeToDoubleKill += Time::Step();
        if (_curTimeToDoubleKill > TimeToDoubleKill) _enemyDeathCounter = 0;
        return;
    }
    _curTimeToDoubleKill = 0;
    if (++_curFrame <= _maxFrame) return;
    _isNeedShowShaut = false;
    _listShauts.push_back(_enemyDeathCounter);
}
void DoubleKill_Controller::OnFirstFrame() { Start(Shout()); }
Routine DoubleKill_Controller::Shout() {
    while (true) {
        if (_listShauts.empty()) {
            co_await NextFrame();
            continue;
        }
        if (_hud) _hud->ShowMultiKill(_listShauts.front());
        co_await Seconds(1.35f);
        _listShauts.pop_front();
    }
}

namespace {
int lastPiece = -1;
std::string piece; // chosen for the next level, not played yet
const bool resets = Frame::AddCallback(Frame::Stage::Reset, [] {
    lastPiece = -1;
    piece.clear();
});

void DrawPiece() {
    const auto& pieces = MusicsConfig::Instance().Datas();
    if (pieces.empty()) return;
    const int count = int(pieces.size()), drawn = Random::Range(0, count);
    lastPiece = drawn == lastPiece ? (drawn + 1) % count : drawn; // never the same twice in a row
    piece = pieces[size_t(lastPiece)].refSound;
    Sound::Prepare(piece);
}
/// Chooses and loads the music while the loading screen is up.
const Subscription drawsEarly = Game::onSceneLoad().AddForever([] {
    using Scene = Game::Scenes;
    const Scene next = Game::loadingScene;
    if (next == Scene::Level || next == Scene::LevelTutorial || Game::GetIsArena(next)) DrawPiece();
});
}
void Music_DistToEnemy::PlayRandomMusic() {
    if (piece.empty()) DrawPiece();
    if (piece.empty() || !_levelMusic) return;
    _levelMusic->SetEvent(std::exchange(piece, ""));
    _levelMusic->Play();
}
void Music_DistToEnemy::OnDestroyed() {
    if (_levelMusic) _levelMusic->Stop();
}
bool Music_DistToEnemy::IsEnemyNear() const {
    using namespace EntitiesEnurableHandler;
    if (!Fight::IsGamePlay()) return false;
    const auto opponents = FilterByTeams(FilterByValid(Fight::GetActors()), TeamsUtility::GetOpponentTeams(_player->Team()));
    const auto fighters = FilterByActorTypes(opponents, ActorsTypesUtility::GetActorTypesBy(true, false, true));
    return Nearest(FilterByDist(fighters, _player->Position(), DistanceToSoundOn), _player->Position());
}
void Music_DistToEnemy::OnStep() {
    if (--_tempFrames > 0) return;
    _tempFrames = FrameToRecheck;
    if (!_player) return;
    const bool isNear = IsEnemyNear();
    if (isNear == _musicOn) return;
    _musicOn = isNear;
    musicDelayer.Stop();
    musicDelayer = Start(Fade(isNear));
}
Routine Music_DistToEnemy::Fade(bool in) {
    if (!in) co_await Seconds(TimeDelayer_Out);
    while (in ? t < 1 : t > 0) {
        t = Clamp01(t + (in ? Time::Delta() / TimeIn : -Time::Delta() / TimeOut));
        if (_levelMusic) _levelMusic->SetParameter("enemyCount", t);
        co_await NextFrame();
    }
}
