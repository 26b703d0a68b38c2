#pragma once

#include "engine/ui/text_widget.h"

#include <string>
#include <vector>

/// Fills the text on its own object with the translation of a key.
class Label : public Component {
public:
    void SetKey(std::string key);
    void RefreshLanguageLables();
    FIELDS_OF(Component, _key, _icon)

protected:
    void OnFirstFrame() override;

private:
    std::string _key;
    std::string _icon; ///< placed before the text
};

struct TextAndKey {
    std::string key;
    Ref<Text> textMeshPro;
    FIELDS(key, textMeshPro)
};

/// Translates a list of rich texts. A missing key shows as "???".
class Localization_TextMeshPro : public Component {
public:
    void RefreshLanguageLables();
    FIELDS_OF(Component, texts)

protected:
    void OnFirstFrame() override { RefreshLanguageLables(); }

private:
    std::vector<TextAndKey> texts;
};

struct LocalizationPair {
    std::string StringKey;
    Ref<Text> UITextReference;
    FIELDS(StringKey, UITextReference)
};

/// Translates a list of plain texts. A text whose key is missing stays as it is.
class LocalizationObjectReferences : public Component {
public:
    void RefreshLanguageLables();
    FIELDS_OF(Component, Pairs, Reinit_OnEnable)

protected:
    void OnFirstFrame() override { RefreshLanguageLables(); }
    void OnEnabled() override {
        if (Reinit_OnEnable) RefreshLanguageLables();
    }

private:
    std::vector<LocalizationPair> Pairs;
    bool Reinit_OnEnable = false;
};

/// Refreshes the labels of all loaded scenes, including hidden ones.
void RefreshAllLabels();
