#include "game/garage/boxes/waiting_boxes.h"

#include "engine/sound/sound.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/tutorial_state.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/time_left.h"
#include "game/ui/pictures.h"

COMPONENT(KeysUI)
COMPONENT(BoxItemUI)
COMPONENT(BoxesItemsCount)

void KeysUI::ReInit() {
    for (auto& pair : _dictionaryKeyTypeTextPair._keyValuePairs) pair._value->SetText(std::to_string(Progress::game().GetKeysCountByType(pair._key)));
}

void BoxItemUI::OnCreated() {
    _btn->onClick.Add(*this, [this] { onClick(); });
}
void BoxItemUI::Init(Progress::GiftBoxes boxes, bool showsTime) {
    _boxes = std::move(boxes);
    const auto& row = *GiftBoxesConfig::Instance().GetGiftBoxByType(_boxes.at(0)->type);
    Pictures::Show(*_img, row.Ico);
    _txtCount->SetText("×" + std::to_string(_boxes.size()));
    _txtTime->SetText(GetStrTimeLeft(TimeSpan::FromSeconds(Progress::SlotBoxUnlocking::SecondsToUnlock(row))));
    _txtTime->Object().SetActive(showsTime);
}

void BoxItemUI::ShowNoFreeSlot() {
    Sound::PlayOnce("event:/UI/ui_refuse");
    Get<Animator>()->SetTrigger("is_REFUSED");
}

void BoxesItemsCount::ReInit() {
    _keysUI->ReInit();
    _boxes.DestroyAll();
    std::vector<Progress::GiftBoxes> kinds; // in the order in which the first box of each kind was won
    for (const auto& box : Progress::GetNotUnlockingBoxes()) {
        const auto kind = std::ranges::find_if(kinds, [&](const auto& boxes) { return boxes[0]->type == box->type; });
        if (kind == kinds.end()) kinds.push_back({box});
        else kind->push_back(box);
    }
    for (auto& boxes : kinds) {
        BoxItemUI& item = _boxes.CreateNewItem();
        item.Init(std::move(boxes), !IsActiveTutorial());
        item.onClick.Add(*this, [this, &item] { onPickedBox(item); });
    }
    _panelNoBoxes->SwitchTo(kinds.empty());
}
