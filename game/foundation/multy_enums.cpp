#include "game/foundation/multy_enums.h"

#include "engine/core/text.h"
#include "game/contracts/actors.h"
#include "game/contracts/items.h"

#include <utility>

namespace {
std::vector<std::pair<std::string, const EnumTable*>>& Known() {
    static std::vector<std::pair<std::string, const EnumTable*>> known;
    return known;
}
}

ENUM_TYPE(ResourcesType, "ResourcesType")
ENUM_TYPE(Keys, "Keys")
ENUM_TYPE(Contracts::AbstractEquipment::EquipmentType, "AbstractEquipment+EquipmentType")

const EnumTable* SerializedEnum::GetEnumType() const {
    for (const auto& [name, table] : Known())
        if (name == strType) return table;
    return nullptr;
}

const std::string& SerializedEnum::FullName(const EnumTable& table) {
    for (const auto& [name, known] : Known())
        if (known == &table) return name;
    throw std::invalid_argument("the enum " + std::string(table.Name()) + " isn't registered");
}

void SerializedEnum::Register(std::string fullName, const EnumTable& table) { Known().emplace_back(std::move(fullName), &table); }

bool ParseValue(SerializedEnum& value, std::string_view text) {
    text = Trim(text);
    const auto point = text.rfind('.');
    if (point == std::string_view::npos) return false;
    SerializedEnum read{std::string(text.substr(0, point)), 0};
    const EnumTable* table = read.GetEnumType();
    if (!table) return false;
    const auto* member = table->Find(text.substr(point + 1));
    const auto number = ParseInt(text.substr(point + 1));
    if (!member && !number) return false;
    read.enumValue = member ? member->value : *number;
    value = std::move(read);
    return true;
}

std::string FormatValue(const SerializedEnum& value) {
    const EnumTable* table = value.GetEnumType();
    const auto* member = table ? table->Find(value.enumValue) : nullptr;
    return value.strType + "." + (member ? member->name : std::to_string(value.enumValue));
}
