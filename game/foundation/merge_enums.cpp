#include "game/foundation/merge_enums.h"

#include <algorithm>

MergeEnums::MergeEnums(const std::vector<const EnumTable*>& typesEnums) {
    for (const EnumTable* table : typesEnums) {
        auto members = table->Members();
        std::ranges::stable_sort(members, {}, [](const EnumTable::Member& member) { return unsigned(member.value); }); // -1 is the last
        for (const auto& member : members) {
            _enumsValues.push_back({SerializedEnum::FullName(*table), member.value});
            _stringEnumElems.push_back(ModifyEnumName(std::string(table->Name())) + "_" + member.name);
        }
    }
}

std::string MergeEnums::ModifyEnumName(std::string enumTypeName) {
    for (const std::string_view word : {"Enums", "Enum", "Types", "types", "Type", "type", "_"})
        for (size_t at; (at = enumTypeName.find(word)) != std::string::npos;) enumTypeName.erase(at, word.size());
    return enumTypeName;
}
