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
    std::string date = "M/D/Y"; ///< DD and MM are two digits wide
    std::string decimalPoint = ".";

    FIELDS(code, englishName, nativeName, isRightToLeft, date, decimalPoint)
};

/// All texts of the game by key, in the language that was loaded last. English until somebody chooses.
namespace StringTable {
const std::vector<Language>& Languages();
/// False for a language that the game doesn't have.
bool Load(std::string_view code);
const std::string& Code();
const std::map<std::string, std::string, std::less<>>& Texts();
/// The key itself, and a log line, when there is no text; nothing for the empty key.
std::string Text(std::string_view key);
Event<>& onChanged();
/// The device's language as a code of this table, or empty.
std::string DeviceCulture();

/// As people write it in the loaded language.
std::string ShortDate(DateTime date);
std::string TwoDecimals(double value);
std::string Number(float value); ///< with as many decimals as it has
}

namespace Localizator {
inline std::string ByKey(std::string_view key) { return StringTable::Text(key); }
/// With the value in place of each star.
std::string ByKey(std::string_view key, const std::string& value);
}
/// The player's choice of a language. One for each scene, made when the first label asks.
class LocalizationManager : public Component {
public:
    static LocalizationManager& instance();

    const std::map<std::string, std::string, std::less<>>& currentlyLanguageDatabase() const { return StringTable::Texts(); }
    const std::string& currentlyLanguageCode() const { return StringTable::Code(); }
    /// What was chosen; else the device's language; else English.
    std::string LoadLanguageCode() const;
    void SaveLanguageCode(const std::string& code) const;
    /// The next one of the list, after the last the first.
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
