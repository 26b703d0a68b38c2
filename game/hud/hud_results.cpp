#include "game/hud/hud_results.h"

#include "engine/core/text.h"
#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/contracts/game_states.h"
#include "game/data/config/cars.h"
#include "game/data/config/enemies.h"
#include "game/data/config/equipment.h"
#include "game/data/config/gift_boxes.h"
#include "game/data/config/level_name.h"
#include "game/data/config/rocket_parts.h"
#include "game/data/level_title.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/data/progress/profile.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/hud/hud_defeat.h"
#include "game/services/analytics_manager.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/shell/game.h"
#include "game/ui/count_animation.h"
#include "game/ui/equipment_views.h"
#include "game/ui/pictures.h"

COMPONENT(HUD_SetResources_Result)
COMPONENT(HUD_Results)

namespace {
const char* PictureOf(ResourcesType type) {
    static constexpr const char* Names[] = {"ruby", "alloy", "chems", "electronics", "energycell"};
    return Names[size_t(type)];
}
}

void HUD_SetResources_Result::DisableAllRewards() {
    _pattern->SetActive(false);
    for (const auto& row : _rows)
        if (row->object) row->object->SetActive(false);
}
HUD_SetResources_Result::Row& HUD_SetResources_Result::Find(const std::string& key, const std::string& picture) {
    for (const auto& row : _rows)
        if (row->key == key) return *row;
    SceneObject& made = Templates::Copy(*_pattern, _pattern->GetTransform().Parent());
    _rows.push_back(std::make_unique<Row>(Row{key, &made, 0}));
    Pictures::Show(*made.Find("Picture")->Get<Image>(), picture);
    return *_rows.back();
}
Routine HUD_SetResources_Result::UpdateData(std::string key, std::string picture, int add, bool hasNumber) {
    if (add <= 0) co_return;
    Row& row = Find(key, picture);
    const int before = std::exchange(row.count, row.count + add);
    row.object->SetActive(true);
    if (!hasNumber && row.count < 2) row.object->Find("Amount")->Get<Text>()->SetText("");
    if (auto* animator = row.object->Get<Animator>(); animator && before == 0) animator->SetTrigger(AnimatorParams::IsOn);
    Sound::PlayOnce("event:/UI/reward");
    co_await Seconds(0.2f);
    if (hasNumber || row.count > 1) Count(row);
}
void HUD_SetResources_Result::Count(Row& row) {
    row.counting.Stop();
    row.counting = Start(CountUp(row));
}
Routine HUD_SetResources_Result::CountUp(Row& row) { // `row` stays valid: rows never move in memory
    const Ref<Text> text = row.object->Find("Amount")->Get<Text>();
    CountAnimation animation(row.shown, row.count);
    for (; text && animation.Next(row.shown); co_await NextFrame()) text->SetText(std::to_string(row.shown));
}
Routine HUD_SetResources_Result::UpdateEquipment(EquipmentType type, int id, int tier, int count) {
    const auto* item = EquipmentsManager::GetAbstractEquipmentBy(type, id);
    if (!item || count <= 0) co_return;
    const std::string key = Format("{}{}/{}", EnumName(type), id, tier);
    Find(key, item->Ico).object->Get<RewardTile>()->Insert({type, id, tier});
    co_await Start(UpdateData(key, item->Ico, count, false));
}
Routine HUD_SetResources_Result::UpdateCards(int idCar, int count) {
    const auto* car = CarsData::Instance().GetCarData(idCar);
    if (!car) co_return;
    co_await Start(UpdateData(Format("card{}", idCar), car->CardUpgIco, count));
}
void HUD_SetResources_Result::SetCurrency(int rewardCurrency, int lastCountRuby) {
    Row& row = Find("ruby", "ruby");
    row.count += rewardCurrency - lastCountRuby;
    row.object->SetActive(true);
    Count(row);
}

Routine HUD_SetResources_Result::SetResourcesCollected(LevelTally found) {
    for (const auto type : {ResourcesType::Ruby, ResourcesType::Alloy, ResourcesType::Chem, ResourcesType::Electronic, ResourcesType::Energycell})
        co_await Start(UpdateData(PictureOf(type), PictureOf(type), found.GetResource(type)));
    co_await Start(UpdateData("golden-key", "golden-key", found.GoldKey));
    co_await Start(UpdateData("silver-key", "silver-key", found.SilverKey));
    for (const auto type : found.giftBoxesRewards)
        if (const auto* box = GiftBoxesConfig::Instance().GetGiftBoxByType(type))
            co_await Start(UpdateData("box" + EnumName(type), box->Ico, 1, false));
    const int id = found.RocketPartOnLevel_Collect_ID;
    if (const auto* part = id == -1 ? nullptr : RocketPartsConfig::Instance().GetPart(id)) co_await Start(UpdateData("rocket", part->Ico, 1, false));
    for (const auto& item : found.rewardEquipment) co_await Start(UpdateEquipment(item.type, item.idEquipment, item.idTier, item.count));
    for (const auto& cards : found.rewardCards) co_await Start(UpdateCards(cards.idCar, cards.count));
}
Routine HUD_SetResources_Result::SetResources(Rewards rewards) {
    for (const auto& reward : rewards._array) {
        const auto& [kind, value] = reward;
        if (kind.Is<ResourcesType>()) {
            const char* picture = PictureOf(kind.As<ResourcesType>());
            co_await Start(UpdateData(picture, picture, value.quantity));
        } else if (kind.Is<Contracts::GiftBoxesConfig::GiftBox_Type>()) {
            const auto type = kind.As<Contracts::GiftBoxesConfig::GiftBox_Type>();
            if (const auto* box = GiftBoxesConfig::Instance().GetGiftBoxByType(type))
                co_await Start(UpdateData("box" + EnumName(type), box->Ico, 1, false));
        } else if (kind.Is<EquipmentType>()) co_await Start(UpdateEquipment(kind.As<EquipmentType>(), value.id, value.tier, value.quantity));
        else if (kind.Is<LevelsConfig::Cards>()) co_await Start(UpdateCards(value.id, value.quantity));
    }
}

void HUD_Results::OnFirstFrame() {
    const auto level = Progress::levels().GetLevel(1, 1);
    _isFirstLevelComplete = level && level->Complate;
}

void HUD_Results::Show(Ref<const LevelTally> tally, const Mission* mission, int multiplier, std::function<void(int)> onTakeReward,
                       OnFuncEvent onFuncEvent) {
    _isShown = true;
    _tally = tally;
    const bool isWin = tally->isWon;
    _multiplier = multiplier;
    _onTakeReward = std::move(onTakeReward);
    _onFuncEvent = std::move(onFuncEvent);
    _rewardCurrency = tally->GetResource(ResourcesType::Ruby);
    for (const auto& list : tally->allRewards)
        for (const auto& entry : list.Items())
            if (entry.Current.Is<ResourcesType>() && entry.Current.As<ResourcesType>() == ResourcesType::Ruby)
                _rewardCurrency += entry.value.quantity;
    _rewardAddDelta = _multiplier * _rewardCurrency - _rewardCurrency;

    const auto& levels = Progress::levels();
    const bool hasExtra = multiplier >= 2 && !(levels.LastLoad_Pack == 1 && levels.LastLoad_Level == 1) && _rewardAddDelta > 0;
    _panel->SetActive(true);
    _extra->SetActive(hasExtra);
    if (hasExtra) Start(ExtraShower());
    _extraVip->SetActive(Progress::game().VIP_Active);
    _extraWatch->SetActive(!Progress::game().VIP_Active);
    const auto boxes = Progress::tutorial().FindBy(Progress::Tutorial::Pattern::Type::Garage_Boxes);
    const bool hasGarage = Scenes::Exists(Game::GetSceneName(Game::Scenes::Garage));
    _garageBtn->SetActive(hasGarage);
    _restartBtn->SetActive(!isWin);
    _mapBtn->Get<Box>()->style = isWin ? "act" : "plain"; // after a defeat, "restart" is highlighted
    const bool leadsToMap = !hasGarage || (isWin && (!boxes || boxes->isComplete));
    _mapBtn->SetActive(leadsToMap);
    _garageBtn->Get<Box>()->style = isWin && !leadsToMap ? "act" : "plain";
    _title->SetText(Localizator::ByKey(isWin ? "VICTORY" : "DEFEAT"));
    _jaw->fill = Color::Hex(isWin ? 0xFF6A13 : 0x8E1B2C);
    _title->color = Color::Hex(isWin ? 0x06191E : 0xFFF0D2);
    _stars->SetActive(isWin);
    _story->SetActive(!isWin);
    if (!isWin && mission) _story->Get<HUD_Defeat>()->Show(*tally, *mission);
    LevelNum->SetText(ShortLevelTitle(levels.LastLoad_Pack, levels.LastLoad_Level));
    TimeSpent_Text->SetText("00:00");
    AliansKilled_Text->SetText("0");
    NewRecordObject->SetActive(tally->IsNewRecord);
    NewRecordObject->Get<Widget>()->opacity = 0; // until the time is shown
    _showAnimator->SetBool("is_WIN", isWin);
    _showAnimator->SetBool(AnimatorParams::IsOn, true);
    Sound::PlayOnce(isWin ? "event:/UI/win" : "event:/UI/lose");
    if (auto* music = Get<SoundEmitter>(); music && isWin) { // the level's own music has ended with the win
        music->SetEvent("event:/Music/results");
        music->Play();
    }
    Report();
    Start(PresentResults());
    if (isWin && hasGarage && !_isFirstLevelComplete) Start(Remind());
}

void HUD_Results::Report() const {
    const int pack = _tally->Pack, number = _tally->Level;
    const bool isWin = _tally->isWon;
    const std::string label = isWin ? Format("star{}", _tally->allRewards.size()) : "lose", symbol = MissionsConfig::Instance().GetPackSimbol(pack);
    if (pack != 0) {
        AnalyticsManager::LogEvent("level_mission_new", symbol + std::to_string(number), label);
        AnalyticsManager::LogEventFA("level_" + symbol + std::to_string(number), "level", label);
    }
    AnalyticsManager::LogEvent("result_level", isWin ? "win" : "lose", LevelName::Of(pack, number));
    const auto* level = LevelsConfig::Instance().GetLevelInfo(pack, number);
    const auto* boss = level ? EnemiesConfig::Instance().GetEnemyByType(level->LevelMission.BossType) : nullptr;
    if (boss && boss->bossIndex <= 3) AnalyticsManager::LogEvent("result_boss", boss->boss_name_from_analitycs, isWin ? "win" : "lose");
    if (pack == 0 && number == 0) {
        AnalyticsManager::LogEvent("controls", "controls", "default");
        AnalyticsManager::LogEventFA("controls", "controls", "default");
    }
}

Routine HUD_Results::PresentResults() {
    Resources->DisableAllRewards();
    co_await Seconds(_tally->isWon ? 0.7f : 0.5f);
    Start(TimeShower());
    Start(KilledShower());
    co_await Seconds(0.2f);
    co_await Start(Resources->SetResourcesCollected(*_tally));
    for (size_t i = 0; i < _tally->allRewards.size(); ++i) {
        co_await Seconds(0.3f);
        if (i < _starsAnimator.size()) {
            _starsAnimator[i]->SetBool(AnimatorParams::IsOn, true);
            Sound::PlayOnce(Format("event:/UI/star_{}", i + 1));
        }
        co_await Start(Resources->SetResources(_tally->allRewards[i]));
    }
}
Routine HUD_Results::TimeShower() {
    CountAnimation animation(0, int(_tally->seconds));
    for (int shown; animation.Next(shown); co_await NextFrame()) TimeSpent_Text->SetText(StrMinutes(shown));
    NewRecordObject->Get<Widget>()->opacity = 1;
}
Routine HUD_Results::KilledShower() {
    CountAnimation animation(0, _tally->deadEnemies);
    for (int shown; animation.Next(shown); co_await NextFrame()) AliansKilled_Text->SetText(std::to_string(shown));
}
Routine HUD_Results::ExtraShower() {
    const auto show = [this](int rubies) { _extraCount->SetText(Format("{} +{}", Pictures::TextTag("ruby"), rubies)); };
    show(0);
    co_await Seconds(0.5f);
    CountAnimation animation(0, _rewardAddDelta);
    for (int shown; animation.Next(shown); co_await NextFrame()) show(shown);
}
Routine HUD_Results::Remind() {
    co_await Seconds(3);
    while (true) {
        if (auto* animator = _garageBtn->Get<Animator>()) animator->SetTrigger(AnimatorParams::Remind);
        co_await Seconds(6);
    }
}

void HUD_Results::OnClickTakeByWatchWideo() {
    const Ref<HUD_Results> self = this;
    LabCaveWrapper::Instance().ShowVideo("result reward", [self](bool isComplete) {
        if (!self || !isComplete) return;
        if (int& watched = Game::Instance().CountWatchVideo; watched > 0) --watched;
        if (self->_multiplier == 3 || self->_multiplier == 5) AnalyticsManager::LogEventFA(Format("ad_watch_x{}", self->_multiplier));
        self->TakeReward();
    });
}
void HUD_Results::TakeReward() {
    if (_rewardAddDelta <= 0) return;
    if (_onTakeReward) _onTakeReward(_rewardAddDelta);
    _rewardAddDelta = 0;
    onTakedRewardFromRewardedAd();
    Resources->SetCurrency(_rewardCurrency * _multiplier, _rewardCurrency);
    _extra->SetActive(false);
}
