#pragma once

#include "engine/ui/text_widget.h"

#include <string>
#include <vector>

/// Fills the text on its own object with the words of a key, in the player's language.
class Label : public Component {
public:
    void SetKey(std::string key);
    void RefreshLanguageLables();
    FIELDS_OF(Component, _key, _icon)

protected:
    void OnFirstFrame() override;

private:
    std::string _key;
    std::string _icon; ///< stands before the words
};

struct TextAndKey {
    std::string key;
    Ref<Text> textMeshPro;
    FIELDS(key, textMeshPro)
};

/// Several rich texts at once; a missing key shows.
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

/// Several plain texts at once; one whose key is missing keeps what it shows.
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

/// Fills every label of the loaded scenes anew, hidden ones too.
void RefreshAllLabels();
