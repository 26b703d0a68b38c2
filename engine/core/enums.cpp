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

std::optional<int> EnumTable::FindUnknown(std::string_view name) const {
    constexpr size_t Most = 100; // more unknown names than this mean a corrupt file
    const auto isValid = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_'; };
    if (!_keepsUnknown || name.empty() || !std::ranges::all_of(name, isValid)) return {};
    const auto found = std::ranges::find(_unknown, name);
    const auto index = found - _unknown.begin();
    if (found == _unknown.end()) {
        if (_unknown.size() == Most) return {};
        _unknown.emplace_back(name);
    }
    return FirstUnknown + int(index);
}

const std::string* EnumTable::UnknownName(int value) const {
    const int index = value - FirstUnknown;
    return value >= FirstUnknown && index < int(_unknown.size()) ? &_unknown[size_t(index)] : nullptr;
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
