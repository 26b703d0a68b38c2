#include "game/ai/tree/values.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/store/json.h"
#include "game/data/config/config.h"

#include <map>
#include <stdexcept>

namespace BehaviourTree {
bool HasValue(const Value& value) { return !std::holds_alternative<std::monostate>(value); }
bool IsNumber(const Value& value) { return std::holds_alternative<int>(value) || std::holds_alternative<float>(value); }

float ToFloat(const Value& value) {
    if (const auto* number = std::get_if<int>(&value)) return float(*number);
    if (const auto* number = std::get_if<float>(&value)) return *number;
    if (HasValue(value)) throw std::invalid_argument(ToText(value) + " is no number");
    return 0;
}

bool ToBool(const Value& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return *flag;
    if (HasValue(value)) throw std::invalid_argument(ToText(value) + " is neither true nor false");
    return false;
}

std::string ToText(const Value& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "true" : "false";
    if (const auto* number = std::get_if<int>(&value)) return ::ToText(int64_t(*number));
    if (const auto* number = std::get_if<float>(&value)) return ::ToText(*number);
    if (const auto* actor = std::get_if<IActor*>(&value)) return *actor ? EnumName((*actor)->CurrentActorType()) : "nobody";
    if (const auto* actors = std::get_if<Actors>(&value)) return Format("{} actors", actors->size());
    if (const auto* bonuses = std::get_if<Bonuses>(&value)) return Format("{} bonuses", bonuses->size());
    return "nothing";
}

std::shared_ptr<ValueData> ValuesManager::FindByName(std::string_view valueName) const {
    for (const auto& data : _valueDatas)
        if (data->ValueName == valueName) return data;
    return nullptr;
}

std::shared_ptr<ValueData> ValuesManager::GetValueData(std::string_view valueName) {
    if (auto found = FindByName(valueName)) return found;
    _valueDatas.push_back(std::make_shared<ValueData>(ValueData{std::string(valueName), 0}));
    return _valueDatas.back();
}

std::shared_ptr<ConfigValuesManager> ConfigValuesManager::Find(const std::string& resource) {
    static std::map<std::string, std::shared_ptr<ConfigValuesManager>> known;
    Configs::AddReloader([] { known.clear(); });
    auto& manager = known[resource];
    if (manager) return manager;
    manager = std::make_shared<ConfigValuesManager>();
    if (!Json::ReadAsset(resource + ".json", *manager)) Log::Error("{}.json can't be read: all numbers of this driver are 0", resource);
    return manager;
}
}
