#pragma once

#include "engine/core/fields.h"

#include <algorithm>

/// Collects the fields of one object into a list, in the order in which its class lists them.
struct FieldList : FieldVisitor {
    struct Slot {
        const char* name;
        void* value;
        const Type* type;
    };
    std::vector<Slot> slots;

    void Field(const char* name, void* value, const Type& type) override { slots.push_back({name, value, &type}); }
    /// Finds a field by name, with or without the leading underscore; null if there is none.
    const Slot* Find(std::string_view name) const {
        const auto found =
            std::ranges::find_if(slots, [&](const Slot& slot) { return name == slot.name || (*slot.name == '_' && name == slot.name + 1); });
        return found == slots.end() ? nullptr : &*found;
    }
};
