#include "game/garage/merge_ui.h"

#include "engine/core/text.h"
#include "engine/sound/sound.h"
#include "engine/ui/visuals.h"
#include "game/data/config/equipment.h"
#include "game/data/config/tiers.h"
#include "game/foundation/localization.h"
#include "game/ui/drag_and_drop.h"

COMPONENT(MergeSlot)
COMPONENT(MergeEquipmentInfo)
COMPONENT(PanelAttentionMaxEquipmentTier)
COMPONENT(MergeUI)

namespace {
constexpr float TimeToChangeState = 0.15f; // seconds
const TiersConfig::Tier& Tier(int tier) { return TiersConfig::Instance().GetTierByLevel(tier); }

void ShowTier(Teeth& teeth, int tier) {
    teeth.count = tier;
    teeth.color = Tier(tier).colorGlow;
}
}

void MergeSlot::OnCreated() {
    Get<Button>()->onClick.Add(*this, [this] { onClick(); });
    auto& button = *Get<DragAndDropButton>();
    button.GetItem = [this] { return _held; };
    button.OnDropAction.Add(*this, [this](const Progress::Equipments::Item& item) { onDrop(item); });
}
void MergeSlot::Insert(const Progress::Equipments::Item& item) {
    _held = item;
    if (item) Insert(EquipmentModel(*item));
}
void MergeSlot::Insert(const EquipmentModel& model) { _item->Insert(model); }
void MergeSlot::DoState(State state) {
    Animator& look = *Get<Animator>();
    look.SetBool("is_ADD", state == State::WaitForAdd);
    look.SetBool("is_FILLED", state == State::Filled || state == State::ActiveToMerge);
    look.SetBool("is_ACTIVE", state == State::ActiveToMerge);
}
void MergeSlot::ChangeColorByTier(int tier) {
    Get<ChangerColorByTier>()->ReInit(tier);
    _sparks->colors = {Tier(tier).colorGlow};
}

void MergeEquipmentInfo::OnCreated() {
    _mergeButtons->Init([this] { onClickMergeActive(); }, [this] { onClickMergeDeActive(); });
}

void MergeEquipmentInfo::ReInit(const MergeSystem& merge) {
    const auto item = merge.BaseElemToMerge();
    SwitchTo(item != nullptr);
    if (!item) return;
    _txtCaption->SetText(Localizator::ByKey(item->Config()->Name));
    ShowTier(*_tierNow, item->tier);
    ShowTier(*_tierNext, item->tier + 1);
    _uiEquipmentsStatsVizualizer->ReInit({item->type, item->configElemID, item->tier, item->tier + 1});
    _mergePrices->ReInit(*merge.Price());
    _mergeButtons->SetState(merge.IsAllSlotsAreFull() && merge.IsEnoughResources());
    const char* icon = merge.IsEnoughResources() ? "compress" : "shopping-cart"; // leads to the shop if the player can't pay
    Object().Find("CantMerge")->GetInChildren<Text>()->SetText(Format("<icon={}> {}", icon, Localizator::ByKey("MERGE")));
}

void PanelAttentionMaxEquipmentTier::OnCreated() {
    for (const auto& button : {_btnShade, _btnProcede}) button->onClick.Add(*this, [this] { Hide(); });
}

void MergeUI::OnCreated() {
    for (size_t i = 0; i < _mergeSlots.size(); ++i) {
        _mergeSlots[i]->onClick.Add(*this, [this, i] { onClickSlot(i); });
        _mergeSlots[i]->onDrop.Add(*this, [this](const Progress::Equipments::Item& item) { onDropOnSlot(item); });
    }
    for (const auto& button : {_btnTake, _btnOutsideTapZone}) button->onClick.Add(*this, [this] { onClickTake(); });
    _resultSlot->onClick.Add(*this, [this] {
        if (_btnTake->Object().IsActive()) onClickTake();
    });
}

void MergeUI::Hide() {
    _lighting.Stop();
    GarageScreen::Hide();
}

void MergeUI::ReInit(const MergeSystem& merge) {
    using State = MergeSlot::State;
    _lighting.Stop();
    const bool isMerged = merge.OutputElem() != nullptr;
    Get<Animator>()->SetBool("is_WAIT_TO_TAKE", isMerged);
    if (isMerged) { // the slots keep their look while the items melt into the result
        for (const auto& slot : _mergeSlots) slot->Insert(nullptr);
        _resultSlot->Insert(EquipmentModel(*merge.OutputElem()));
        return;
    }

    const auto base = merge.BaseElemToMerge();
    for (size_t i = 0; i < _mergeSlots.size(); ++i) {
        const auto& item = merge.ElemsToMerge().at(i);
        _mergeSlots[i]->ChangeColorByTier(base ? base->tier : TiersConfig::MIN_TIER);
        _mergeSlots[i]->Insert(item);
        _mergeSlots[i]->DoState(item ? State::Filled : base ? State::WaitForAdd : State::Empty);
        _slotsConnectors.at(i)->value = 0;
        if (base) _slotsConnectors[i]->color = Tier(base->tier + 1).colorLineShaderMask;
    }
    if (base) _resultSlot->Insert(merge.GetExpectedItem());
    _resultSlot->ChangeColorByTier(base ? base->tier + 1 : TiersConfig::MIN_TIER);
    _resultSlot->DoState(base ? State::Filled : State::Empty);
    _txtInfo->SetKey(base ? "MERGE_INFO" : "MERGE_SELECT");
    Get<Animator>()->SetBool("is_FULL", merge.IsAllSlotsAreFull());
    if (merge.IsAllSlotsAreFull()) _lighting = Start(LightUp());
}

void MergeUI::ShowFree(const MergeSystem& merge) {
    for (size_t i = 0; i < _mergeSlots.size(); ++i)
        if (!merge.ElemsToMerge().at(i)) _mergeSlots[i]->DoState(MergeSlot::State::WaitForAdd);
}

Routine MergeUI::LightUp() {
    for (size_t i = 0; i < _mergeSlots.size(); ++i) {
        co_await RealSeconds(TimeToChangeState);
        _mergeSlots[i]->DoState(MergeSlot::State::ActiveToMerge);
        _slotsConnectors.at(i)->value = 1;
    }
}
