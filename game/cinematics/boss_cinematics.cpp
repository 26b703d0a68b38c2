#include "game/cinematics/boss_cinematics.h"

#include "engine/core/text.h"
#include "game/data/config/cars.h"
#include "game/data/config/enemies.h"
#include "game/data/config/levels.h"
#include "game/foundation/localization.h"
#include "game/shell/scene_parameters.h"

COMPONENT(CinematicBoss)
COMPONENT(Cinematic_ImprisonedCar)

namespace {
/// Returns the boss of that level, and sets `light` to the lighting of the boss's cut scenes.
const EnemiesConfig::EnemyData* FindBoss(int pack, int level, Atmosphere& light) {
    const auto* row = LevelsConfig::Instance().GetLevelInfo(pack, level);
    const auto* boss = row ? EnemiesConfig::Instance().GetEnemyByType(row->LevelMission.BossType) : nullptr;
    if (boss) light.SetPlace(Format("Boss{}", boss->bossIndex));
    return boss;
}
}

void CinematicBoss::SetLevel(int pack, int level) {
    const auto* boss = FindBoss(pack, level, *_light);
    if (!boss) return;
    _boss->SetArt(boss->pathToPrefab);
    _nameKey = boss->name;
}
void CinematicBoss::Init(std::function<void()> onCinematicEnd) {
    if (_name) _name->SetText(Localizator::ByKey(_nameKey));
    LevelCinematic::Init(std::move(onCinematicEnd));
}

void Cinematic_ImprisonedCar::SetLevel(int pack, int level) {
    const auto* car = CarsData::Instance().GetCarUnlockedByKillBoss(pack, level);
    if (!car) return;
    FindBoss(pack, level, *_light);
    _isUnlockedGator = car->ID == int(Cars::GATOR);
    _freed->SetArt(car->pathOnlyArt);
    _nameKey = car->Name;
}

void Cinematic_ImprisonedCar::Init(std::function<void()> onCinematicEnd) {
    _name->SetText(Localizator::ByKey("SCENE_FREED", Localizator::ByKey(_nameKey)));
    LevelCinematic::Init(std::move(onCinematicEnd));
}

void Cinematic_ImprisonedCar::Play(std::function<void()> onCinematicEnd) {
    if (_isUnlockedGator) SceneParameters::Instance().isShowRocketAfterLevelCinematicWithGator = true;
    LevelCinematic::Play(std::move(onCinematicEnd));
}

void Cinematic_ImprisonedCar::OnCinematicEnd() {
    if (std::exchange(_isUnlockedGator, false)) GetAnimator().Play("gator_rocket");
    else LevelCinematic::OnCinematicEnd();
}

void Cinematic_ImprisonedCar::Skip() {
    FallSilent(Object());
    if (_isUnlockedGator) OnCinematicEnd();
    if (GetAnimator().CurrentState() == "gator_rocket") GetAnimator().SetNormalizedTime(0.9f);
    else LevelCinematic::Skip();
}
