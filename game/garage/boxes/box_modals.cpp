#include "game/garage/boxes/box_modals.h"

#include "engine/core/text.h"
#include "engine/ui/text_widget.h"
#include "engine/ui/visuals.h"
#include "game/contracts/game_clock.h"
#include "game/data/box_transactions.h"
#include "game/data/config/game_constants.h"
#include "game/data/config/icons.h"
#include "game/data/progress/game_section.h"
#include "game/foundation/localization.h"
#include "game/services/lab_cave_wrapper.h"
#include "game/ui/pictures.h"

COMPONENT(SlotsForBoxesPickBoxModal)
COMPONENT(SlotsForBoxesUnlockingBoxModal)

void SlotsForBoxesPickBoxModal::Show() {
    if (!IsShowed()) _boxesItemsCount->ReInit();
    AbstractModal::Show();
}

void SlotsForBoxesUnlockingBoxModal::OnCreated() {
    _btnUnlockByKey->onClick.Add(*this, [this] { OnClickUnlockByKey(); });
    _btnSpeedUpByAds->onClick.Add(*this, [this] { OnClickSpeedUpByAd(); });
    _btnUnlockByVIP->onClick.Add(*this, [this] { BoxTransactions::UnlockByVIP(_slot->progressId); });
}

void SlotsForBoxesUnlockingBoxModal::ReInit(std::shared_ptr<Slot> slot) {
    _slot = std::move(slot);
    _unlocked.End();
    _unlocked = _slot->onUnlockedBox.Add(*this, [this](int) { Hide(); });
    if (const auto* box = _slot->ContainedBox()) Pictures::Show(*_imageIcoBox, box->Ico);
    _txtName->SetText(Localizator::ByKey("BOX_" + EnumName(_slot->ContainsBoxType())));
    _keysUI->ReInit();

    const Keys key = _slot->KeyTypeForUnlockBox();
    _btnUnlockByKey->Object().SetActive(key != Keys::None);
    if (key != Keys::None) Pictures::Show(*_imgKeyForUnlock, ProxyEnumData::GetSpriteBy(key));
}

void SlotsForBoxesUnlockingBoxModal::OnFrame() {
    if (!IsShowed() || _slot->CurrentState() != Slot::State::UnlockingBox) return;
    _txtTimeLeft->SetText(_slot->TimeLeft());
    _imgFillAmount->SetValue(float(_slot->ProgressUnlockingNormalized()));

    const bool isVIP = Progress::game().VIP_Active; // read every frame: VIP may end while the window is open
    _btnSpeedUpByAds->Object().SetActive(!isVIP);
    _btnUnlockByVIP->Object().SetActive(isVIP);
    if (const Keys key = _slot->KeyTypeForUnlockBox(); key != Keys::None)
        _btnUnlockByKey->Get<Box>()->style = Progress::game().GetKeysCountByType(key) <= 0 ? "cannot" : isVIP ? "plain" : "buy";
    const int saved = GameConstants::Instance().SubstractTimePickLockGiftBoxForAd / 60; // minutes saved by watching an ad
    const bool isEnough = (_slot->EndTimeToUnlockedWithSubtract() - GameClock::Now()).TotalMinutes() <= saved;
    _btnSpeedUpByAds->GetInChildren<Text>()->SetText("<icon=play-circle> " +
                                                     (isEnough ? Localizator::ByKey("OPEN") : Format("−{} {}", saved, Localizator::ByKey("M"))));
}

void SlotsForBoxesUnlockingBoxModal::OnClickUnlockByKey() {
    if (BoxTransactions::UnlockByKey(_slot->progressId) == Transaction::Result::CantPay) onFailUnlockByKey();
}

void SlotsForBoxesUnlockingBoxModal::OnClickSpeedUpByAd() {
    LabCaveWrapper::Instance().ShowVideo("garage box timer", [slot = _slot->progressId, box = _slot->containsBoxId](bool success) {
        if (success) BoxTransactions::SpeedUpByVideo(slot, box);
    });
}
