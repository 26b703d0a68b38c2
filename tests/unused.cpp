#include "tests/unused.h"

#include <cctype>
#include <fstream>
#include <map>
#include <string>
#include <string_view>

namespace fs = std::filesystem;

namespace {
bool IsLetter(char c) { return std::isalnum(uint8_t(c)) || c == '_'; }

/// The word that ends there.
std::string_view WordBefore(std::string_view line, size_t end) {
    size_t start = end;
    while (start > 0 && IsLetter(line[start - 1])) --start;
    return line.substr(start, end - start);
}

/// The function that a line declares or defines: behind a type, before the first bracket.
std::string_view Declared(std::string_view line, bool isHeader) {
    const size_t bracket = line.find('('), first = line.find_first_not_of(' ');
    if (bracket == std::string_view::npos || first > bracket || line[first] == '#' || line.find("override") != std::string_view::npos) return {};
    if (!isHeader && (first > 0 || line.ends_with(';'))) return {};
    const std::string_view name = WordBefore(line, bracket), before = line.substr(first, bracket - name.size() - first);
    if (before.find_first_of("=(") != std::string_view::npos || before.starts_with("return") || before.starts_with("co_")) return {};
    const bool hasType = before.find(' ') != std::string_view::npos && (before.ends_with(' ') || before.ends_with('&') || before.ends_with('*'));
    return hasType || (!isHeader && before.ends_with(':')) ? name : std::string_view();
}
}

void ListUnused(const fs::path& root, const fs::path& list) {
    std::map<std::string, int, std::less<>> uses;
    std::map<std::string, std::string, std::less<>> places; // in headers
    for (const char* folder : {"engine", "game", "assets"})
        for (const auto& entry : fs::recursive_directory_iterator(root / folder)) {
            const bool isHeader = entry.path().extension() == ".h", isSource = entry.path().extension() == ".cpp";
            std::ifstream file(entry.path());
            int number = 0;
            for (std::string text; std::getline(file, text);) {
                ++number;
                const std::string_view line = isHeader || isSource ? std::string_view(text).substr(0, text.find("//")) : text;
                for (size_t end = 1; end <= line.size(); ++end)
                    if (IsLetter(line[end - 1]) && (end == line.size() || !IsLetter(line[end]))) {
                        const std::string_view word = WordBefore(line, end);
                        const auto found = uses.find(word);
                        ++(found == uses.end() ? uses[std::string(word)] : found->second);
                    }
                const std::string_view name = isHeader || isSource ? Declared(line, isHeader) : std::string_view();
                if (name.empty()) continue;
                --uses[std::string(name)];
                if (isHeader) places.try_emplace(std::string(name), fs::relative(entry.path(), root).string() + ":" + std::to_string(number));
            }
        }
    std::ofstream out(list);
    for (const auto& [name, place] : places)
        if (uses[name] <= 0) out << place << " " << name << "\n";
}
