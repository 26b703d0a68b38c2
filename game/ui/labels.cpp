#include "game/ui/labels.h"

#include "engine/core/log.h"
#include "engine/device/device.h"
#include "game/foundation/localization.h"
#include "game/ui/pictures.h"

#include <cmath>
#include <limits>

COMPONENT(CustomTextComponent)
COMPONENT(Label)
COMPONENT(EvenLabels)
COMPONENT(Localization_TextMeshPro)
COMPONENT(LocalizationObjectReferences)
COMPONENT(OpenHyperlinks)
COMPONENT(ChangeCharInLocalization)
COMPONENT(ItemWithTextUI)
COMPONENT(UIItemCount)
COMPONENT(ItemIcoValue)
COMPONENT(ItemIcoValueAutoWidth)

void CustomTextComponent::SetText(std::string value) {
    Text::SetText(std::move(value));
    onChanage(text);
}

void Label::OnFirstFrame() { RefreshLanguageLables(); }

void Label::SetKey(std::string key) {
    _key = std::move(key);
    RefreshLanguageLables();
}

void Label::RefreshLanguageLables() {
    LocalizationManager::instance();
    if (auto* text = Get<Text>(); text && !_key.empty()) text->SetText((_icon.empty() ? "" : "<icon=" + _icon + "> ") + Localizator::ByKey(_key));
}

void EvenLabels::OnLateFrame() {
    const auto forEach = [this](auto&& work) {
        for (int i = 0; i < GetTransform().ChildCount(); ++i) {
            const SceneObject& button = GetTransform().Child(i).Object();
            const SceneObject* label = button.IsActive() ? button.Find("Label") : nullptr;
            if (auto* text = label ? label->Get<Text>() : nullptr; text && text->Width() > 0) work(*text);
        }
    };
    float fitting = std::numeric_limits<float>::max();
    forEach([&](Text& text) {
        if (_fontSize == 0) _fontSize = text.fontSize;
        fitting = std::min(fitting, text.fontSize * text.Width() / std::max(text.PreferredSize(0).x, 1.0f));
    });
    fitting = std::min(std::floor(fitting), _fontSize);
    forEach([&](Text& text) { text.fontSize = fitting; });
}

void Localization_TextMeshPro::RefreshLanguageLables() {
    const auto& database = LocalizationManager::instance().currentlyLanguageDatabase();
    for (const TextAndKey& each : texts) {
        const auto found = database.find(each.key);
        if (found == database.end()) Log::Error("LOCALIZATION => TEXT MESH PRO [KEY] = {}, DB COUNT {}", each.key, int(database.size()));
        if (each.textMeshPro) each.textMeshPro->SetText(found == database.end() ? "???" : found->second);
    }
}

void LocalizationObjectReferences::RefreshLanguageLables() {
    const auto& database = LocalizationManager::instance().currentlyLanguageDatabase();
    for (const LocalizationPair& pair : Pairs)
        if (const auto found = database.find(pair.StringKey); pair.UITextReference && found != database.end())
            pair.UITextReference->SetText(found->second);
}

void OpenHyperlinks::OnPointerUp(Vec2 point, bool inside) {
    const Text* text = pTextMeshPro ? pTextMeshPro.Get() : Get<Text>();
    if (!inside || !text) return;
    if (const std::string link = text->LinkAt(point); !link.empty()) Device::OpenPage(link);
}

std::string ChangeCharInLocalization::ReplaceString(std::string text) const {
    for (const auto& [doChange, changeOn] : replaceStrOtStr)
        for (size_t at = 0; !doChange.empty() && (at = text.find(doChange, at)) != std::string::npos; at += changeOn.size())
            text.replace(at, doChange.size(), changeOn);
    return text;
}

void ChangeCharInLocalization::OnEnabled() { Start(Change()); }

Routine ChangeCharInLocalization::Change() {
    co_await RealSeconds(TimeDelay);
    if (txtToReplace) txtToReplace->SetText(ReplaceString(txtToReplace->GetText()));
}

void ItemWithTextUI::SetSprite(std::string picture) { Pictures::Show(*_ico, picture); }
void ItemWithTextUI::SetText(const std::string& text) {
    if (_txt) _txt->SetText(text);
}

void UIItemCount::SetCount(const std::string& count) { _txtCount->SetText(count); }
void UIItemCount::SetSprite(std::string picture) { Pictures::Show(*_img, picture); }

void ItemIcoValue::SetIco(std::string picture) {
    Pictures::Show(*_ico, picture);
    const float scale = _ico->IsModel() ? 1.35f : 1;
    _ico->GetTransform().SetLocalScale({scale, scale, 1});
}
void ItemIcoValue::SetText(const std::string& text) { _txt->SetText(text); }

void ItemIcoValueAutoWidth::SetText(const std::string& text) {
    ItemIcoValue::SetText(text);
    if (_layoutElement) _layoutElement->size.x = _baseWidth + _widthPerChar * float(Fonts::CountLetters(text));
}
