#include "game/ui/labels.h"

#include "engine/core/log.h"
#include "engine/device/device.h"
#include "game/foundation/localization.h"
#include "game/services/build_settings.h"
#include "game/ui/pictures.h"

#include <cmath>
#include <limits>

COMPONENT(Label)
COMPONENT(EvenLabels)
COMPONENT(Localization_TextMeshPro)
COMPONENT(LocalizationObjectReferences)
COMPONENT(OpenHyperlinks)
COMPONENT(UIItemCount)
COMPONENT(ItemIcoValue)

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
    const std::string link = text->LinkAt(point);
    if (!link.empty()) Device::OpenPage(link.front() == '/' ? BuildSettings::Get().site + link : link);
}

void UIItemCount::SetCount(const std::string& count) { _txtCount->SetText(count); }
void UIItemCount::SetSprite(std::string picture) { Pictures::Show(*_img, picture); }

void ItemIcoValue::SetIco(std::string picture) {
    Pictures::Show(*_ico, picture);
    const float scale = _ico->IsModel() ? 1.35f : 1;
    _ico->GetTransform().SetLocalScale({scale, scale, 1});
}
void ItemIcoValue::SetText(const std::string& text) { _txt->SetText(text); }
