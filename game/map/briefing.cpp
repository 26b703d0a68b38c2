#include "game/map/briefing.h"

#include "engine/core/text.h"
#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/contracts/items.h"
#include "game/contracts/pool_keys.h"
#include "game/contracts/shop.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/icons.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/map/map_controller.h"
#include "game/map/map_planet.h"
#include "game/shell/game.h"
#include "game/ui/pictures.h"

#include <algorithm>
#include <stdexcept>

INTERFACE(AbsctractBrieffingView)
COMPONENT(ItemRewardView)
COMPONENT(BrieffingMissionView)
COMPONENT(Map_UI_Brieffing_TopStars)
COMPONENT(BrieffingViewCommon)
COMPONENT(BrieffingViewComingSoon)
COMPONENT(Map_UI_Brieffing_ButsNextLevel)
COMPONENT(Map_UI_Brieffing_BoxOnMap)
COMPONENT(BrieffingUI_v3)

void BrieffingUI_v3::OnCreated() {
    _btnStart->onClick().Add(*this, [this] {
        if (_viewKey == BrieffingViewType::CommonView) {
            Start(PressStart());
            return;
        }
        Sound::PlayOnce("event:/UI/ui_refuse");
        View(_viewKey).Remind();
    });
}

AbsctractBrieffingView& BrieffingUI_v3::View(BrieffingViewType key) {
    for (auto* view : Object().GetAllInChildren<AbsctractBrieffingView>())
        if (view->Type() == key) return *view;
    throw std::out_of_range("the briefing has no view " + EnumName(key));
}

void BrieffingUI_v3::ReInitContent(int pack, int level) {
    for (auto* view : Object().GetAllInChildren<AbsctractBrieffingView>()) view->Hide();
    const auto saved = Progress::levels().GetLevel(pack, level);
    const auto* config = LevelsConfig::Instance().GetLevelInfo(pack, level);
    if (!saved || !config) return;

    const int seconds = saved->SecondsInWhichLevelCompleted;
    _boxOnMap->Init(pack, level);
    _objTimeBest->SetActive(seconds > 0);
    _txtTimeBest->SetText(StrMinutes(seconds));

    const bool isOpen = Progress::levels().IsUnlockedLevel(pack, level);
    _btnStart->StateManager().SwitchState(isOpen ? ButtonStateManager::States::Normal : ButtonStateManager::States::UnActive);
    _btnStart->Object().GetInChildren<Text>()->SetText(Format("<icon={}> {}", isOpen ? "play" : "lock", Localizator::ByKey("START")));
    _viewKey = isOpen ? BrieffingViewType::CommonView : config->IsLocked_ComingSoon ? BrieffingViewType::ComingSoon : BrieffingViewType::Locked;
    if (isOpen) RoadOffer()->Hide();
    UI_TopPane::Instance()->ShowResourcesBelow(false); // shown only for a blocked road that costs resources

    AbsctractBrieffingView& view = View(_viewKey);
    if (_viewKey != BrieffingViewType::Locked) view.Show(); // the locked view decides by itself whether to show
    view.SetModel(Brieffing::GenerateModel(_viewKey, pack, level));
    _caption->SetText(view.GetCaption());
}

void BrieffingUI_v3::Hide() {
    RoadOffer()->Hide();
    ScreenPanel::Hide();
}

Routine BrieffingUI_v3::PressStart() {
    _btnStart->Button().SetInteractable(false);
    onPressStart();
    co_await RealSeconds(2);
    _btnStart->Button().SetInteractable(true);
}

void BrieffingViewCommon::SetModel(std::shared_ptr<AbstractBrieffingModel> model) {
    _model = std::dynamic_pointer_cast<BrieffingCommonModel>(model);
    _mainMissionView->SetModel(_model->mainMission, _model->isShowSecretPlace, _model->isShowRocketPart);
    _starsManager->Init(_model->maxStars, _model->currentStars);
}

std::string BrieffingViewCommon::GetCaption() {
    return _model->mainMission.BossType != Pool::Enemy::none ? Localizator::ByKey("BOSS LEVEL") : LevelCaption(_model->pack, _model->level);
}

void BrieffingMissionView::SetModel(const AbstractBrieffingModel::Mission& mission, bool isSecret, bool isRocket) {
    using Star = GameConstants::StarEnum;
    Pictures::Show(*_img, mission.Ico);
    _img->size = mission.Ico.starts_with("front:") ? Vec2{108, 108} : Vec2{82, 82};
    _caption->SetText(mission.GetLocalizedDescriptionWithTarget());
    _youCanWin->SetKey(isSecret || isRocket ? "YOU CAN FIND" : "YOU CAN WIN"); // secret lanes and rocket parts are found, not won
    _ierarchyItemsRewards.DestroyAll();
    if (isSecret) AddReward(ProxyEnumData::GetSpriteBy(Star::Secret, -1), 1);
    if (isRocket) AddReward(ProxyEnumData::GetSpriteBy(Star::Rocket, -1), 1);
    for (const ModelReward& reward : mission.rewards) AddReward(ProxyEnumData::GetSpriteBy(reward.enumType, reward.idEquipment), reward.quantity);
}

void BrieffingMissionView::AddReward(const std::string& picture, int count) {
    ItemRewardView& item = _ierarchyItemsRewards.CreateNewItem();
    item.SetSprite(picture);
    item.SetCount(count);
}

void ItemRewardView::SetCount(int count) { SetCount(count > 0 ? "×" + std::to_string(count) : std::string()); }

std::vector<Ref<Animator>> Map_UI_Brieffing_TopStars::Stars() {
    std::vector<Ref<Animator>> stars;
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
        if (auto* star = GetTransform().Child(i).Get<Animator>()) stars.push_back(star);
    return stars;
}

void Map_UI_Brieffing_TopStars::Init(int count, int currentStage) {
    for (const auto& star : Stars()) star->Object().SetActive(false); // reactivating the stars resets their animators
    for (int missing = count - int(Stars().size()); missing > 0; --missing) Templates::Copy(Stars().front()->Object(), &GetTransform());
    const auto stars = Stars();
    for (int i = 0; i < count; ++i) {
        stars[size_t(i)]->Object().SetActive(true);
        if (i < currentStage) stars[size_t(i)]->Play("won");
    }
}

void Map_UI_Brieffing_BoxOnMap::Init(int pack, int level) {
    const auto& levels = Progress::levels();
    const bool isThere = levels.BoxOnLevel_Active && levels.BoxOnLevel_Pack == pack && levels.BoxOnLevel_Level == level;
    Object().SetActive(isThere);
    if (!isThere) return;
    Pictures::Show(*Ico, ProxyEnumData::GetSpriteBy(levels.BoxOnLevel_Type));
    StopRoutines();
    Start(CountDown());
}

Routine Map_UI_Brieffing_BoxOnMap::CountDown() {
    for (TimeSpan left; !IsTimeUp(left = Map_GiftboxOnLevel::TimeLeft());) {
        Timer_Text->SetText(GetStrTimeLeft(left));
        co_await RealSeconds(1);
    }
    auto& levels = Progress::levels(); // read again: another saved game may have been loaded
    levels.BoxOnLevel_Active = false;
    levels.BoxOnLevel_Pack = 0;
    Map_Controller::Instance()->GetCurrentPlanet().BoxOnMap->HideGiftBoxOnLevel();
    Object().SetActive(false); // last, since deactivating the object ends this routine
}

std::optional<LevelsConfig::LevelClass::LevelToOpen>
Map_UI_Brieffing_ButsNextLevel::GetActiveNextLevel(int tPack, int tLevel, std::vector<LevelsConfig::PackAndLevel>& skipPackAndLevels) {
    skipPackAndLevels.push_back({tPack, tLevel});
    auto& levels = LevelsConfig::Instance();
    const auto* config = levels.GetLevelInfo(tPack, tLevel);
    if (!config) return std::nullopt;
    const auto savedOf = [](const LevelToOpen& next) { return Progress::levels().GetLevel(next.Pack, next.Level); };
    std::optional<LevelToOpen> best;
    for (const LevelToOpen& next : config->LevelsToOpen) {
        const auto saved = savedOf(next);
        if (!saved || saved->Complate || saved->Locked) continue;
        if (!best || saved->StageCurrent < savedOf(*best)->StageCurrent) best = next;
    }
    if (best) return best;
    for (const LevelToOpen& next : config->LevelsToOpen) {
        const auto* further = levels.GetLevelInfo(next.Pack, next.Level);
        const auto saved = savedOf(next);
        const bool isSkipped =
            std::ranges::any_of(skipPackAndLevels, [&](const auto& each) { return each.Pack == next.Pack && each.Level == next.Level; });
        if (!further || further->IsLocked_ComingSoon || isSkipped || !saved || saved->Locked) continue;
        if (const auto found = GetActiveNextLevel(next.Pack, next.Level, skipPackAndLevels)) return found;
    }
    return std::nullopt;
}

bool Map_UI_Brieffing_ButsNextLevel::TryGoToNextLevel(int pack, int level) {
    std::vector<LevelsConfig::PackAndLevel> skipped;
    const auto next = GetActiveNextLevel(pack, level, skipped);
    if (!next) return false;
    Map_Controller::Instance()->GoToLevel(next->Pack, next->Level);
    return true;
}
