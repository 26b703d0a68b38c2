#include "game/map/map_planet.h"

#include "engine/core/random.h"
#include "game/contracts/game_states.h"
#include "game/contracts/items.h"
#include "game/data/config/block_levels.h"
#include "game/data/config/missions.h"
#include "game/data/config/rocket_parts.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/time_left.h"
#include "game/map/map_camera.h"
#include "game/shell/game.h"
#include "game/shell/game_funcs.h"
#include "game/ui/panel.h"

COMPONENT(MapLevelStar)
COMPONENT(Map_Level_Item)
COMPONENT(Map_Level_Block)
COMPONENT(Map_CarOnMap)
COMPONENT(Map_GiftboxOnLevel)
COMPONENT(Map_UFOBlock)
COMPONENT(Map_CarStanding)
COMPONENT(Map_Planet)

namespace {
constexpr uint32_t Bone = 0xFFF0D2, Sun = 0xFFD21F, Tangerine = 0xFF6A13, Done = 0x2A8C94, Closed = 0x66728C, ClosedRim = 0x4A5470,
                   ClosedName = 0xA8B0C4, NotWon = 0x3A4660, Oil = 0x06191E;
}

void MapLevelStar::Show(bool isOn, bool isNew) {
    _model->SetPaint(Color::Hex(isOn && !isNew ? Sun : NotWon));
    if (!isNew) return;
    GameFuncs::Instance().DoActionAfterTime(0.5f, [star = Ref<MapLevelStar>(this)] {
        if (!star) return;
        star->_model->SetPaint(Color::Hex(Sun));
        star->_animator->SetTrigger(AnimatorParams::IsOn);
    });
}

void Map_Level_Item::OnCreated() {
    GetTransform().SetLocalRotation(Facing(_place));
    _name->text = MissionsConfig::Instance().GetPackSimbol(Pack) + std::to_string(Level);
    if (Level >= 10) _name->size *= 0.72f; // otherwise it wouldn't fit on the disc
}

void Map_Level_Item::OnEnabled() {
    if (!std::exchange(_isInitedRocketPart, true)) SetRocketPart();
    const auto first = Progress::game().GetRocketPart(1);
    if (first && first->IsFound) first->IsAnimateOnMap = true;
}

/// Returns nothing if the level is behind the globe's rim.
std::optional<Rect> Map_Level_Item::FocusPlace() const {
    const Camera* camera = Camera::Main();
    const auto state = Game::CurrentState();
    if (!camera || (state != Game::GameState::Map && state != Game::GameState::Briffing)) return {};
    const Vec3 up = (Top() - GetTransform().Position()).Normalized(), view = (camera->GetTransform().Position() - Top()).Normalized();
    if (Dot(up, view) < 0.35f) return {};
    constexpr float Height = 0.2f, Radius = 0.65f; // of the disc
    return camera->AreaOnScreen(Top() + up * Height, {Radius, Radius});
}

void Map_Level_Item::SetRocketPart() {
    const auto* config = LevelsConfig::Instance().GetLevelInfo(Pack, Level);
    const auto part = config && config->RocketPartID != -1 ? Progress::game().GetRocketPart(config->RocketPartID) : nullptr;
    if (!part) return;
    if (part->IsFound) {
        part->IsAnimateOnMap = true;
        return;
    }
    const auto* row = RocketPartsConfig::Instance().GetPart(config->RocketPartID);
    if (row) Templates::Make(row->PathPart, rocketArt.Get());
    _rocketPartConnector->Object().SetActive(true);
    animatorRocket->SetBool("idle", Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate);
}

void Map_Level_Item::PlayAnimFallRocketPart(AnimFallRocketPartType type) {
    static constexpr const char* Ways[] = {"is_01", "is_02", "is_03", "is_04"};
    animatorRocket->SetTrigger(Ways[size_t(type)]);
    animatorRocket->SetBool("idle", true); // from now on, the part lies on its side
}

void Map_Level_Item::ReInit() {
    const auto saved = Progress::levels().GetLevel(Pack, Level);
    _isLocked = !Progress::levels().IsUnlockedLevel(Pack, Level);
    const bool isWon = saved && saved->Complate;
    _isComplete = isWon && !saved->LevelNextAnim; // shown as completed once its animation has played
    const auto* config = LevelsConfig::Instance().GetLevelInfo(Pack, Level);
    _horns->Object().SetActive(config && config->IsBossLevel() && !isWon);
    LevelNext_Animator->SetBool("is_NEXT", !_isLocked && saved && saved->StarsCurrent == 0);
    Paint();
    SetStars();
}

void Map_Level_Item::Paint() {
    const bool isChosen = Progress::levels().LastLoad_Pack == Pack && Progress::levels().LastLoad_Level == Level;
    _rim->SetPaint(Color::Hex(_isLocked ? ClosedRim : isChosen ? Tangerine : _isComplete ? Sun : Bone));
    _face->SetPaint(Color::Hex(_isLocked ? Closed : isChosen ? Sun : Done));
    _name->color = Color::Hex(_isLocked ? ClosedName : isChosen ? Oil : Bone);
}

void Map_Level_Item::SetStars() {
    const auto saved = Progress::levels().GetLevel(Pack, Level);
    const auto* config = LevelsConfig::Instance().GetLevelInfo(Pack, Level);
    auto* catalog = Game::GetLevel(Pack, Level);
    _stars->Object().SetActive(!_isLocked && saved && config);
    if (_isLocked || !saved || !config) return;
    const auto stars = _stars->Object().GetAllInChildren<MapLevelStar>();
    const bool isSingle = config->Stages.size() == 1; // a single star is in the middle
    for (size_t i = 0; i < stars.size(); ++i) {
        stars[i]->Object().SetActive(!isSingle || i == 1);
        const size_t star = isSingle ? 0 : i;
        const bool isNew = catalog && star < catalog->stars.size() && std::exchange(catalog->stars[star].isNeedAnimAtMap, false);
        stars[i]->Show(int(star) < saved->StarsCurrent, isNew);
    }
}

void Map_Level_Item::SetLevelNext_Animator() { LevelNext_Animator->SetTrigger("is_COMPLETE"); }
void Map_Level_Item::ShowRefused() { LevelNext_Animator->SetTrigger("is_REFUSED"); }

void Map_Level_Block::OnCreated() { GetTransform().SetLocalRotation(Facing(_place)); }

void Map_Level_Block::OnEnabled() {
    _animator->SetBool("is_LOCKED", !IsUnlock());
    RefreshArrow();
}

bool Map_Level_Block::IsUnlock() const {
    const auto saved = Progress::levels().GetLockedBlockByID(ID);
    return saved && saved->IsUnlocked;
}

void Map_Level_Block::RefreshArrow() {
    const auto level = LevelsConfig::Instance().GetPackAndLevelByBlockedId(ID);
    _animatorArrow->SetBool(AnimatorParams::IsOn, !level.LockedCommingSoon && !IsUnlock() && BlockLevels::Instance().GetCanByuBlockById(ID));
}

void Map_Level_Block::PlayAnimationUnlockBlockLevel() {
    _animator->SetBool("is_LOCKED", false);
    RefreshArrow();
}

void Map_CarOnMap::SetOnLevel(Transform& anchor, bool animate) {
    if (IsStayOnThisTransform(anchor)) return;
    _iterator = Random::Range(200, 500);
    _staingTransform = &anchor;
    _delayer.Stop();
    if (animate && IsRunning()) _delayer = Start(MoveTo(&anchor));
    else StandOn(anchor);
}

Routine Map_CarOnMap::MoveTo(Ref<Transform> anchor) {
    StateAnimator->SetBool("hide", true);
    co_await Seconds(0.25f);
    if (anchor) StandOn(*anchor);
    StateAnimator->SetBool("hide", false);
}

void Map_CarOnMap::StandOn(Transform& anchor) {
    GetTransform().SetParent(&anchor, false);
    GetTransform().SetLocalPosition({});
    GetTransform().SetLocalRotation({});
}

void Map_CarOnMap::OnFrame() {
    if (--_iterator > 0) return;
    _iterator = Random::Range(200, 500);
    StateAnimator->SetTrigger("active_01");
}

void Map_GiftboxOnLevel::Init(Transform& anchor) {
    GetTransform().SetParent(&anchor, false);
    Object().SetActive(true);
    const bool isSilver = Progress::levels().BoxOnLevel_Type == Progress::Levels::GiftBox_Type::Silver;
    SilverBox->SetActive(isSilver);
    GoldBox->SetActive(!isSilver);
    StopRoutines();
    if (IsRunning()) Start(Remind());
}

TimeSpan Map_GiftboxOnLevel::TimeLeft() {
    return Progress::levels().BoxOnLevel_StartTime.AddHours(LevelsConfig::Instance().BoxOnMap_LifeTime_Hour) - Game::timeNow();
}

Routine Map_GiftboxOnLevel::Remind() {
    for (;;) {
        co_await Seconds(10);
        if (IsTimeUp(TimeLeft())) break;
        StateAnimator->SetTrigger("Reminder");
    }
    HideGiftBoxOnLevel(); // last, since this ends the routine
}

void Map_UFOBlock::OnCreated() { Object().SetActive(!Progress::levels().GetUFOInMapByID(ID)->isAnimaited); }
bool Map_UFOBlock::IsDue() const { return !Progress::levels().GetUFOInMapByID(ID)->isAnimaited && !Level().IsLocked(); }
void Map_UFOBlock::RemoveForGood() {
    Progress::levels().GetUFOInMapByID(ID)->isAnimaited = true;
    Object().SetActive(false);
}
Map_Level_Item& Map_UFOBlock::Level() const { return *GetInParents<Map_Level_Item>(); }

void Map_CarStanding::OnCreated() {
    GetTransform().SetLocalRotation(Facing(_place));
    Object().SetActive(!Progress::cars().IsBuyedCarFromId(ID));
}

void Map_Planet::Init() {
    for (auto* item : Object().GetAllInChildren<Map_Level_Item>()) _levels.push_back(item);
    for (auto* block : Object().GetAllInChildren<Map_Level_Block>()) _blocks.push_back(block);
    ReinitAllItmLevels();
    auto& levels = Progress::levels();
    levels.TryGenerateGiftBoxOnLevel();
    const auto* item = levels.BoxOnLevel_Active ? GetLevel_ItemByPackAndLevel(levels.BoxOnLevel_Pack, levels.BoxOnLevel_Level) : nullptr;
    if (item) BoxOnMap->Init(item->BoxConnector());
}

Map_Level_Item* Map_Planet::GetLevel_ItemByPackAndLevel(int pack, int level) const {
    for (const auto& item : _levels)
        if (item->Pack == pack && item->Level == level) return item.Get();
    return nullptr;
}
Map_Level_Block* Map_Planet::GetBlockLevelByID(int id) const {
    for (const auto& block : _blocks)
        if (block->ID == id) return block.Get();
    return nullptr;
}
Map_PlaceMarker* Map_Planet::GetPlace(Map_PlaceMarker::Place kind) const {
    for (auto* marker : Object().GetAllInChildren<Map_PlaceMarker>())
        if (marker->Kind() == kind) return marker;
    return nullptr;
}
Map_UFOBlock* Map_Planet::DueUFOBlock() const {
    for (auto* saucer : Object().GetAllInChildren<Map_UFOBlock>())
        if (saucer->IsDue()) return saucer;
    return nullptr;
}
void Map_Planet::RefreshMarkersOfPlaces() {
    for (auto* marker : Object().GetAllInChildren<Map_PlaceMarker>()) marker->ReInitMarker();
}
void Map_Planet::ReinitAllItmLevels() {
    for (const auto& item : _levels) item->ReInit();
}
void Map_Planet::RefreshAllArrowInBlocks() {
    for (const auto& block : _blocks) block->RefreshArrow();
}

void Map_Planet::SetSelectedPackAndLevel(int pack, int level) {
    auto& levels = Progress::levels();
    auto* before = GetLevel_ItemByPackAndLevel(levels.LastLoad_Pack, levels.LastLoad_Level);
    levels.LastLoad_Pack = pack;
    levels.LastLoad_Level = level;
    for (auto* item : {before, GetLevel_ItemByPackAndLevel(pack, level)})
        if (item) item->Paint();
}

void Map_Planet::RotateTo(int pack, int level) const {
    if (const auto* item = GetLevel_ItemByPackAndLevel(pack, level)) RotateTo(*item);
}
void Map_Planet::RotateTo(const Map_Level_Item& item) const { MapCameraRotator->RotateToTargetRot(item.GetTransform().Rotation()); }
void Map_Planet::RotateTo(const Map_Level_Block& block) const { MapCameraRotator->RotateToTargetRot(block.GetTransform().Rotation()); }
void Map_Planet::FastRotateTo(int pack, int level) const {
    if (const auto* item = GetLevel_ItemByPackAndLevel(pack, level)) MapCameraRotator->RotateToTargetRotFast(item->GetTransform().Rotation());
}
LevelsConfig::PackAndLevel Map_Planet::LevelInView() const {
    const Vec3 view = MapCameraRotator->GetTransform().Forward();
    const auto closest = std::ranges::max_element(_levels, {}, [view](const auto& item) { return Dot(item->GetTransform().Forward(), view); });
    if (closest == _levels.end()) return {};
    return {(*closest)->Pack, (*closest)->Level};
}
