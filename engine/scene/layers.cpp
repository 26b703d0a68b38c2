#include "engine/scene/layers.h"

#include "engine/core/log.h"
#include "engine/store/json.h"

#include <algorithm>

namespace {
struct Row {
    int number = 0;
    std::string name;
    std::vector<std::string> meets;
    FIELDS(number, name, meets)
};
struct Table {
    std::vector<Row> layers;
    FIELDS(layers)
};

const std::vector<Row>& Rows() {
    static const std::vector<Row> rows = [] {
        Table table;
        Json::ReadAsset("config/layers.json", table);
        std::erase_if(table.layers, [](const Row& row) {
            if (row.number >= 0 && row.number < 32) return false;
            Log::Error("config/layers.json: {} isn't one of 0 to 31", row.number);
            return true;
        });
        return table.layers;
    }();
    return rows;
}
}

int LayerTable::Find(std::string_view name) {
    const auto found = std::ranges::find(Rows(), name, &Row::name);
    return found == Rows().end() ? -1 : found->number;
}

uint32_t LayerTable::Mask(const std::vector<std::string>& names) {
    uint32_t bits = 0;
    for (const std::string& name : names) {
        const int layer = Find(name);
        if (layer < 0) Log::Error("no layer is called \"{}\"", name);
        else bits |= 1u << layer;
    }
    return bits;
}

const std::array<uint32_t, 32>& LayerTable::CollisionMasks() {
    static const std::array<uint32_t, 32> matrix = [] {
        std::array<uint32_t, 32> read{};
        if (Rows().empty()) read.fill(~0u);
        for (const Row& row : Rows()) {
            read[size_t(row.number)] |= Mask(row.meets);
            for (const std::string& name : row.meets)
                if (const int other = Find(name); other >= 0) read[size_t(other)] |= 1u << row.number;
        }
        return read;
    }();
    return matrix;
}
