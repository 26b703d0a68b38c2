#include "engine/core/enums.h"

#include "engine/core/text.h"

#include <algorithm>
#include <stdexcept>

EnumTable::EnumTable(std::string_view name, std::string_view members) : _name(name) {
    int next = 0;
    while (!Trim(members).empty()) {
        const std::string_view member = TakeBefore(members, ',');
        const auto equals = member.find('=');
        if (equals != std::string_view::npos) {
            const auto value = ParseInt(member.substr(equals + 1));
            if (!value) throw std::logic_error("enum " + _name + ": give plain numbers, not " + std::string(member));
            next = *value;
        }
        _members.push_back({std::string(Trim(member.substr(0, equals))), next++});
    }
}

int EnumTable::Add(std::string name) {
    if (const Member* known = Find(name)) return known->value;
    const int next = _members.empty() ? 0 : std::ranges::max_element(_members, {}, &Member::value)->value + 1;
    _members.push_back({std::move(name), next});
    return next;
}

std::optional<int> EnumTable::FindForeign(std::string_view name) const {
    constexpr size_t Most = 100; // more unknown names than this mean a corrupt file
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_'; };
    if (!_keepsForeign || name.empty() || !std::ranges::all_of(name, isLetter)) return {};
    const auto found = std::ranges::find(_foreign, name);
    const auto place = found - _foreign.begin();
    if (found == _foreign.end()) {
        if (_foreign.size() == Most) return {};
        _foreign.emplace_back(name);
    }
    return FirstForeign + int(place);
}

const std::string* EnumTable::ForeignName(int value) const {
    const int place = value - FirstForeign;
    return value >= FirstForeign && place < int(_foreign.size()) ? &_foreign[size_t(place)] : nullptr;
}

const EnumTable::Member* EnumTable::Find(int value) const {
    for (const Member& member : _members)
        if (member.value == value) return &member;
    return nullptr;
}

const EnumTable::Member* EnumTable::Find(std::string_view name) const {
    for (const Member& member : _members)
        if (member.name == name) return &member;
    return nullptr;
}
