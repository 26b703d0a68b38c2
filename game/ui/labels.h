#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"
#include "engine/ui/visuals.h"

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

/// Writes the labels of the buttons on its row in one size: as small as the longest of them needs it.
class EvenLabels : public Component {
public:
    FIELDS_OF(Component)

protected:
    void OnLateFrame() override;

private:
    float _fontSize = 0; ///< as authored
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

/// Opens a link of its text in the system's browser: https only. One that begins with / is a page of the game's own site.
class OpenHyperlinks : public PointerTarget {
public:
    void OnPointerUp(Vec2 point, bool inside) override;
    FIELDS_OF(PointerTarget, pTextMeshPro)

private:
    Ref<Text> pTextMeshPro;
};

/// An icon with a count.
class UIItemCount : public Component {
public:
    virtual void SetCount(int count) { SetCount(std::to_string(count)); }
    virtual void SetCount(const std::string& count);
    virtual void SetSprite(std::string picture);
    FIELDS_OF(Component, _txtCount, _img)

private:
    Ref<Text> _txtCount;
    Ref<Image> _img;
};

/// An icon with a value.
class ItemIcoValue : public Component {
public:
    virtual void SetIco(std::string picture);
    virtual void SetText(const std::string& text);
    FIELDS_OF(Component, _ico, _txt)

private:
    Ref<Image> _ico;
    Ref<Text> _txt;
};
