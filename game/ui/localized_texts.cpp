#include "game/ui/localized_texts.h"

#include "engine/core/log.h"
#include "engine/scene/scenes.h"
#include "game/foundation/localization.h"

COMPONENT(Label)
COMPONENT(Localization_TextMeshPro)
COMPONENT(LocalizationObjectReferences)

void Label::OnFirstFrame() { RefreshLanguageLables(); }

void Label::SetKey(std::string key) {
    _key = std::move(key);
    RefreshLanguageLables();
}

void Label::RefreshLanguageLables() {
    LocalizationManager::instance();
    if (auto* text = Get<Text>(); text && !_key.empty()) text->SetText((_icon.empty() ? "" : "<icon=" + _icon + "> ") + Localizator::ByKey(_key));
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

void RefreshAllLabels() {
    for (auto* labels : Scenes::FindAll<LocalizationObjectReferences>(Scenes::Which::All)) labels->RefreshLanguageLables();
    for (auto* labels : Scenes::FindAll<Localization_TextMeshPro>(Scenes::Which::All)) labels->RefreshLanguageLables();
    for (auto* label : Scenes::FindAll<Label>(Scenes::Which::All)) label->RefreshLanguageLables();
}
