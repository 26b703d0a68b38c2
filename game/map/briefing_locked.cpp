#include "game/map/briefing_locked.h"

#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/shop.h"
#include "game/contracts/top_bar.h"
#include "game/data/config/block_levels.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/transaction.h"
#include "game/foundation/localization.h"
#include "game/map/map_controller.h"
#include "game/map/map_planet.h"
#include "game/map/top_bar.h"

#include <algorithm>
#include <stdexcept>

COMPONENT(BrieffingViewLocked)

namespace {
constexpr uint32_t IsComplete = NameId("is_COMPLETE");
constexpr Color Met{1, 1, 1, 1}, Lacking{1, 0, 0, 1};
}

void BrieffingViewLocked::OnCreated() {
    Stars_GoTo->onClick.Add(*this, [this] { Stars_GoTo_Press(); });
    Keys_Use->onClick.Add(*this, [this] { Keys_Use_Press(); });
    ButtonRepair->onClick.Add(*this, [this] { RepairStackOnRoad(); });
}

void BrieffingViewLocked::SetModel(std::shared_ptr<AbstractBrieffingModel> model) {
    _model = std::move(model);
    _currentShowedLevelInfo = LevelsConfig::Instance().GetLevelInfo(_model->pack, _model->level);
    const bool hasStars = SetStars(), isOpenByKeys = SetKeys(), isRoadOpen = SetRoad();
    ReInit_SpecOffer_UnlockBlockedLevel();
    // Nothing to show if all requirements are met.
    if (!hasStars || !isRoadOpen || !isOpenByKeys) Show();
}

std::string BrieffingViewLocked::GetCaption() { return LevelTitle(_model->pack, _model->level); }

bool BrieffingViewLocked::SetStars() {
    const int needed = _currentShowedLevelInfo->StarsToOpen;
    const bool isMet = Progress::game().AllStars() >= needed;
    Stars_Panel->SetActive(needed > 0);
    Stars_Count_Text->SetText(std::to_string(needed));
    Stars_Animator->SetBool(IsComplete, isMet);
    return isMet;
}

bool BrieffingViewLocked::SetKeys() {
    const int golden = _currentShowedLevelInfo->GoldKeyToUnlockLevel, silver = _currentShowedLevelInfo->SilverKeyToUnlockLevel;
    const bool isMet = Progress::levels().GetLevelState_Keys(_model->pack, _model->level);
    Keys_Panel->SetActive(!isMet);
    const auto show = [](SceneObject& icon, SceneObject& object, int count, int owned) {
        icon.SetActive(count > 0);
        object.SetActive(count > 0);
        auto& text = *object.Get<Text>();
        text.SetText(std::to_string(count));
        text.color = owned >= count ? Met : Lacking;
    };
    show(*GoldKeyGO, *GoldKeyTextGO, golden, Progress::game().GoldenKeys);
    show(*SilverKeyGO, *SilverKeyTextGO, silver, Progress::game().SilverKeys);
    return isMet;
}

// The blocked road

Animator& BrieffingViewLocked::GroupOf(Resource::ResourceTypeToUnlock type) const {
    using Type = Resource::ResourceTypeToUnlock;
    switch (type) {
    case Type::Alloy: return *CurencyAlloy_Animarot;
    case Type::Chems: return *CurencyChems_Animarot;
    case Type::Electronics: return *CurencyElectronics_Animarot;
    case Type::Energycell: return *CurencyEnergycell_Animarot;
    case Type::Ruby: return *CurencyRuby_Animarot;
    case Type::Stars: return *CurencyStars_Animator;
    }
    throw std::out_of_range("Undefine type");
}

bool BrieffingViewLocked::SetRoad() {
    const auto* block = Map_Controller::Instance()->GetCurrentPlanet().GetBlockLevelByID(_currentShowedLevelInfo->BlockLevelID);
    const bool isOpen = Progress::levels().GetLevelState_StackOnRoad(_model->pack, _model->level);
    Stack_Panel->SetActive(block && !isOpen);
    if (!block || isOpen) return isOpen;

    using Type = Resource::ResourceTypeToUnlock;
    for (const Type type : EnumValues<Type>()) GroupOf(type).Object().SetActive(false);
    const auto* config = BlockLevels::Instance().GetBlockLevelByID(block->ID);
    if (!config) return false;
    Stack_Description->SetText(Localizator::ByKey(config->Description));
    for (const Resource& resource : config->ResourceToUnlocks) {
        SceneObject& group = GroupOf(resource.ResourceType).Object();
        group.SetActive(true);
        auto* text = group.GetInChildren<Text>();
        text->SetText(std::to_string(resource.Count));
        text->color = resource.IsMet() ? Met : Lacking;
    }
    UI_TopPane::Instance()->ShowResourcesBelow(true);
    return false;
}

void BrieffingViewLocked::ReInit_SpecOffer_UnlockBlockedLevel() {
    const auto* road = BlockLevels::Instance().GetBlockLevelByID(_currentShowedLevelInfo->BlockLevelID);
    // Offers a free repair only if the player can't pay the price. Otherwise no one would pay.
    if (!road || std::ranges::all_of(road->ResourceToUnlocks, &Resource::IsMet)) {
        RoadOffer()->Hide();
        return;
    }
    RoadOffer()->ReInit(road->ID);
    RoadOffer()->SwitchTo(!RoadOffer()->IsUnlocked());
}

void BrieffingViewLocked::RepairStackOnRoad() {
    const int id = _currentShowedLevelInfo->BlockLevelID;
    const auto* config = BlockLevels::Instance().GetBlockLevelByID(id);
    const auto saved = Progress::levels().GetLockedBlockByID(id);
    if (!config || !saved || saved->IsUnlocked) return;
    bool isPaid = true;
    for (const Resource& resource : config->ResourceToUnlocks) {
        if (resource.IsMet()) continue;
        GroupOf(resource.ResourceType).SetTrigger(AnimatorParams::IsOn);
        isPaid = false;
    }
    if (!isPaid) {
        Sound::PlayOnce("event:/UI/ui_refuse");
        ReInit_SpecOffer_UnlockBlockedLevel();
        return;
    }
    const Transaction transaction;
    for (const Resource& resource : config->ResourceToUnlocks)
        if (const auto type = resource.Resource()) Progress::game().IncreaseResourceByType(*type, -resource.Count);
    saved->IsUnlocked = true;
    Sound::PlayOnce("event:/UI/buy");
    Map_Controller::Instance()->OnRoadRepaired(id);
    TopBar()->ReInitResources(false);
    Start(CloseRoadGroup());
    ReInit_SpecOffer_UnlockBlockedLevel();
}

Routine BrieffingViewLocked::CloseRoadGroup() {
    // The resource counters run for a second, and `Refill` would cut them off. So this waits for a second and one frame.
    co_await NextFrame();
    Stack_Animator->SetBool(IsComplete, true);
    co_await Seconds(1);
    Refill();
}

void BrieffingViewLocked::Refill() {
    auto* briefing = GetInParents<BrieffingUI_v3>();
    if (briefing && briefing->IsShowed()) briefing->ReInitContent(_model->pack, _model->level); // also changes the shared top bar
}

// The buttons for keys, stars and resources

void BrieffingViewLocked::Keys_Use_Press() {
    auto& game = Progress::game();
    const auto saved = Progress::levels().GetLevel(_model->pack, _model->level);
    const int golden = _currentShowedLevelInfo->GoldKeyToUnlockLevel, silver = _currentShowedLevelInfo->SilverKeyToUnlockLevel;
    if (!saved || saved->IsUnlockedByKey) return;
    if (game.GoldenKeys < golden || game.SilverKeys < silver) return Sound::PlayOnce("event:/UI/ui_refuse");
    const Transaction transaction;
    game.GoldenKeys -= golden;
    game.SilverKeys -= silver;
    saved->IsUnlockedByKey = true;
    Sound::PlayOnce("event:/UI/buy");
    Map_Controller::Instance()->OnLevelOpened(_model->pack, _model->level);
    Refill();
    TopBar()->ReInitResources(false);
}

void BrieffingViewLocked::Stars_GoTo_Press() {
    for (const auto& pack : LevelsConfig::Instance().Packs)
        for (const auto& level : pack.Levels) {
            const auto saved = Progress::levels().GetLevel(pack.Pack, level.Level);
            if (pack.Pack == 0 || level.type == LevelsConfig::LevelClass::Types::Arena || !saved || saved->StarsCurrent >= 3) continue;
            return Map_Controller::Instance()->GoToLevel(pack.Pack, level.Level);
        }
}

void BrieffingViewLocked::Stack_GoTo_Press() {
    const auto& planet = Map_Controller::Instance()->GetCurrentPlanet();
    if (const auto* block = planet.GetBlockLevelByID(_currentShowedLevelInfo->BlockLevelID)) planet.RotateTo(*block);
}

void BrieffingViewLocked::Remind() {
    for (Button* button : {ButtonRepair.Get(), Keys_Use.Get(), Stars_GoTo.Get()})
        if (button->IsRunning())
            if (auto* animator = button->Get<Animator>()) {
                animator->SetTrigger(AnimatorParams::Remind);
                return;
            }
}
