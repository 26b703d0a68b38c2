#pragma once

#include "engine/core/date_time.h"
#include "engine/core/event.h"
#include "engine/scene/scene_object.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

struct Language {
    std::string code; ///< "en-US"
    std::string englishName, nativeName;
    bool isRightToLeft = false;
    std::string date = "M/D/Y"; ///< DD and MM are padded to two digits
    std::string decimalPoint = ".";

    FIELDS(code, englishName, nativeName, isRightToLeft, date, decimalPoint)
};

/// All texts of the game, by key, in the current language: English until another one is loaded.
namespace StringTable {
const std::vector<Language>& Languages();
/// Loads a language. False if the game doesn't have it.
bool Load(std::string_view code);
const std::string& Code();
const std::map<std::string, std::string, std::less<>>& Texts();
/// Returns the text for a key. If there is none, logs that and returns the key itself.
std::string Text(std::string_view key);
Event<>& onChanged();
/// Returns the code of the game's language that matches the device's language, or an empty string if none does.
std::string DeviceCulture();

/// Formats a date as usual in the loaded language. The functions below do the same for numbers.
std::string ShortDate(DateTime date);
std::string TwoDecimals(double value);
std::string Number(float value); ///< with as many decimals as necessary
}

namespace Localizator {
inline std::string ByKey(std::string_view key) { return StringTable::Text(key); }
/// Returns the text with `value` in place of each asterisk.
std::string ByKey(std::string_view key, const std::string& value);
}
/// Saves and loads the language that the player has chosen. Each scene has its own instance, created when the first label needs it.
class LocalizationManager : public Component {
public:
    static LocalizationManager& instance();

    const std::map<std::string, std::string, std::less<>>& currentlyLanguageDatabase() const { return StringTable::Texts(); }
    const std::string& currentlyLanguageCode() const { return StringTable::Code(); }
    /// Returns the chosen language, or else the device's, or else English.
    std::string LoadLanguageCode() const;
    void SaveLanguageCode(const std::string& code) const;
    /// Switches to the next language in the list, or from the last one to the first.
    void SaveNextAvailableLanguage(bool apply);
    void SaveNextAvailableLanguage(const std::string& language);
    void SaveNextAvailableLanguage(const char* language) { SaveNextAvailableLanguage(std::string(language)); }

    FIELDS_OF(Component, keyForSaving)

private:
    std::string keyForSaving = "currentlyLanguageCode";
};

namespace TextDecorator {
std::string DecorateTagColor(std::string_view text, std::string_view colorHex);
std::string DecorateTagSize(std::string_view text, float size);
}
