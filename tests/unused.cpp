#include "tests/unused.h"

#include "engine/core/files.h"
#include "engine/store/json_document.h"

#include <cctype>
#include <fstream>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace fs = std::filesystem;

namespace {
bool IsLetter(char c) { return std::isalnum(uint8_t(c)) || c == '_'; }

/// Returns the word that ends at a position.
std::string_view WordBefore(std::string_view line, size_t end) {
    size_t start = end;
    while (start > 0 && IsLetter(line[start - 1])) --start;
    return line.substr(start, end - start);
}

/// Returns the name of the function that a line declares or defines: the word after a type and before the first parenthesis.
std::string_view Declared(std::string_view line, bool isHeader) {
    const size_t bracket = line.find('('), first = line.find_first_not_of(' ');
    if (bracket == std::string_view::npos || first > bracket || line[first] == '#' || line.find("override") != std::string_view::npos) return {};
    if (!isHeader && (first > 0 || line.ends_with(';'))) return {};
    const std::string_view name = WordBefore(line, bracket), before = line.substr(first, bracket - name.size() - first);
    if (before.find_first_of("=(") != std::string_view::npos || before.starts_with("return") || before.starts_with("co_")) return {};
    const bool hasType = before.find(' ') != std::string_view::npos && (before.ends_with(' ') || before.ends_with('&') || before.ends_with('*'));
    return hasType || (!isHeader && before.ends_with(':')) ? name : std::string_view();
}

/// Adds all quoted texts of a line. Lists in attributes are split.
void FindQuoted(std::string_view line, std::set<std::string, std::less<>>& all) {
    for (size_t start = line.find('"'); start != std::string_view::npos; start = line.find('"', start + 1)) {
        const size_t end = line.find('"', start + 1);
        if (end == std::string_view::npos) return;
        for (std::string_view left = line.substr(start + 1, end - start - 1); !left.empty();) {
            const size_t comma = std::min(left.find_first_of(";,"), left.size());
            all.emplace(left.substr(0, comma));
            left.remove_prefix(std::min(left.size(), comma + 1));
            left.remove_prefix(std::min(left.find_first_not_of(' '), left.size()));
        }
        start = end;
    }
}
/// Returns whether a text is used, either by its whole key or by a part of it, like "BOX_" for all boxes or "BOSS NAME #{}".
bool IsTextUsed(const std::string& key, const std::set<std::string, std::less<>>& quoted) {
    if (quoted.contains(key)) return true;
    for (size_t cut = key.find_first_of("_#"); cut != std::string::npos; cut = key.find_first_of("_#", cut + 1)) {
        const std::string begin = key.substr(0, cut + 1);
        if (quoted.contains(begin) || quoted.contains(begin + "{}") || quoted.contains(key.substr(cut))) return true;
    }
    return false;
}

/// Returns whether a word only defines a class or its members, as in "class Word" and "Word::Run".
bool IsOwn(std::string_view line, size_t start, size_t end) {
    const std::string_view before = line.substr(0, start);
    return line.substr(end).starts_with("::") || before.ends_with("class ") || before.ends_with("COMPONENT(");
}
}

void ListUnused(const fs::path& root, const fs::path& list) {
    std::map<std::string, int, std::less<>> uses;
    std::map<std::string, std::string, std::less<>> functions, components; // with their file and line
    std::set<std::string, std::less<>> named, quoted;
    std::vector<fs::path> paths = {root / "main.cpp"};
    for (const char* folder : {"engine", "game", "assets"})
        for (const auto& entry : fs::recursive_directory_iterator(root / folder))
            if (entry.path().parent_path() != root / "assets" / "text") paths.push_back(entry.path());
    for (const fs::path& path : paths) {
        const bool isHeader = path.extension() == ".h", isSource = path.extension() == ".cpp";
        const auto place = [&](int number) { return fs::relative(path, root).string() + ":" + std::to_string(number) + " "; };
        std::ifstream file(path);
        int number = 0;
        for (std::string text; std::getline(file, text);) {
            ++number;
            const std::string_view line = isHeader || isSource ? std::string_view(text).substr(0, text.find("//")) : text;
            FindQuoted(line, quoted);
            for (size_t end = 1; end <= line.size(); ++end)
                if (IsLetter(line[end - 1]) && (end == line.size() || !IsLetter(line[end]))) {
                    const std::string_view word = WordBefore(line, end);
                    const auto found = uses.find(word);
                    ++(found == uses.end() ? uses[std::string(word)] : found->second);
                    if (!IsOwn(line, end - word.size(), end)) named.emplace(word);
                }
            if (isSource && line.starts_with("COMPONENT(")) components.emplace(line.substr(10, line.find(')') - 10), place(number));
            const std::string_view name = isHeader || isSource ? Declared(line, isHeader) : std::string_view();
            if (name.empty()) continue;
            --uses[std::string(name)];
            if (isHeader) functions.try_emplace(std::string(name), place(number));
        }
    }
    std::ofstream out(list);
    for (const auto& [name, place] : functions)
        if (uses[name] <= 0) out << place << name << "\n";
    for (const auto& [name, place] : components)
        if (!named.contains(name)) out << place << "component " << name << "\n";
    const JsonDocument texts = Json::Parse(*Files::Read(root / "assets" / "text" / "en.json"));
    for (const auto& [key, words] : texts.items())
        if (!IsTextUsed(key, quoted)) out << "assets/text: " << key << "\n";
}
