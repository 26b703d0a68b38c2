#include "engine/store/preferences_file.h"

#include "engine/core/hash.h"
#include "engine/core/text.h"

#include <algorithm>
#include <vector>

namespace PreferencesFile {
namespace {
// The first line names the format. Each entry follows as a line with its key, its kind and its length, then its text and a line feed.
// The last entry holds the checksums of all others, one per line; the last line is the checksum of all before it.
constexpr std::string_view Head = "autovore preferences 1\n", Sums = "checksums";

void Append(std::string& text, std::string_view key, bool isNumber, std::string_view value) {
    text += key;
    text += isNumber ? " n " : " t ";
    text += std::to_string(value.size());
    text += '\n';
    text += value;
    text += '\n';
}

struct Piece {
    std::string_view key, text, whole;
    bool isNumber = false;
};
/// Returns the entry that the text starts with.
std::optional<Piece> First(std::string_view rest) {
    const auto end = rest.find('\n');
    if (end == std::string_view::npos) return std::nullopt;
    const std::string_view line = rest.substr(0, end);
    const auto space = line.rfind(' ');
    if (space == std::string_view::npos || space < 2 || line[space - 2] != ' ') return std::nullopt;
    const char kind = line[space - 1];
    const auto length = ParseLong(line.substr(space + 1));
    if ((kind != 'n' && kind != 't') || !length || *length < 0 || size_t(*length) >= rest.size() - end - 1) return std::nullopt;
    if (rest[end + 1 + size_t(*length)] != '\n') return std::nullopt;
    return Piece{line.substr(0, space - 2), rest.substr(end + 1, size_t(*length)), rest.substr(0, end + 2 + size_t(*length)), kind == 'n'};
}
}

std::string Compose(const Entries& entries) {
    std::string text(Head);
    size_t size = text.size() + 32;
    for (const auto& [key, entry] : entries) size += 2 * key.size() + entry.text.size() + 40;
    text.reserve(size);
    for (const auto& [key, entry] : entries)
        if (key != Sums) Append(text, key, entry.isNumber, entry.text);
    return text;
}

std::string AppendChecksums(std::string text) {
    std::string sums;
    std::string_view rest = std::string_view(text).substr(Head.size());
    while (const auto piece = First(rest)) {
        sums += std::to_string(Hash(piece->whole)) + "\n";
        rest.remove_prefix(piece->whole.size());
    }
    Append(text, Sums, false, sums);
    text += std::to_string(Hash(text)) + "\n";
    return text;
}

std::optional<Entries> Parse(std::string_view text) {
    const auto last = text.size() < 2 ? std::string_view::npos : text.rfind('\n', text.size() - 2);
    if (!text.starts_with(Head) || last == std::string_view::npos || text.back() != '\n') return std::nullopt;
    const std::string_view checksum = text.substr(last + 1, text.size() - last - 2), body = text.substr(0, last + 1);
    if (checksum != std::to_string(Hash(body))) return std::nullopt;
    Entries entries;
    for (std::string_view rest = body.substr(Head.size()); !rest.empty();) {
        const auto piece = First(rest);
        if (!piece) return std::nullopt;
        if (piece->key != Sums) entries[std::string(piece->key)] = {piece->isNumber, std::string(piece->text)};
        rest.remove_prefix(piece->whole.size());
    }
    return entries;
}

Salvaged Salvage(std::string_view text) {
    std::vector<Piece> pieces;
    std::set<std::string_view> sums;
    for (std::string_view rest = text; !rest.empty();) {
        const auto piece = First(rest);
        if (piece && piece->key == Sums)
            for (std::string_view lines = piece->text; !lines.empty(); lines.remove_prefix(std::min(lines.find('\n'), lines.size() - 1) + 1))
                sums.insert(lines.substr(0, lines.find('\n')));
        else if (piece) pieces.push_back(*piece);
        const auto line = rest.find('\n'); // after corrupt text the next entry may start on any line
        rest.remove_prefix(piece ? piece->whole.size() : line == std::string_view::npos ? rest.size() : line + 1);
    }
    Salvaged found;
    for (const Piece& piece : pieces) {
        const std::string key(piece.key);
        const bool isWhole = sums.contains(std::to_string(Hash(piece.whole)));
        if (!isWhole && found.entries.contains(key)) continue;
        found.entries[key] = {piece.isNumber, std::string(piece.text)};
        if (isWhole) found.doubtful.erase(key);
        else found.doubtful.insert(key);
    }
    return found;
}
}
