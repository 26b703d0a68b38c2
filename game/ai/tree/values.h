#pragma once

#include "engine/core/fields.h"
#include "game/contracts/actors.h"

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace BehaviourTree {
using Actors = ActorList;
using Bonuses = std::vector<IBonus*>;

/// A value passed between nodes. Enums are passed as `int`. `std::monostate` means that there is no value.
using Value = std::variant<std::monostate, bool, int, float, IActor*, Actors, Bonuses>;

bool HasValue(const Value& value);
bool IsNumber(const Value& value);
/// Returns 0 if there is no value. Throws if the value isn't a number.
float ToFloat(const Value& value);
/// Returns false if there is no value. Throws if the value isn't a boolean.
bool ToBool(const Value& value);
std::string ToText(const Value& value);

/// A named number that nodes share.
struct ValueData {
    std::string ValueName;
    float Value = 0;
    FIELDS(ValueName, Value)
};

/// Named numbers. Requesting an unknown name adds a number of that name, with the value 0.
class ValuesManager {
public:
    const std::vector<std::shared_ptr<ValueData>>& ValuesDatas() const { return _valueDatas; }
    std::shared_ptr<ValueData> GetValueData(std::string_view valueName);
    std::shared_ptr<ValueData> FindByName(std::string_view valueName) const; ///< null if there is none

private:
    std::vector<std::shared_ptr<ValueData>> _valueDatas;
    FIELDS(_valueDatas)
};

/// The values that a tree remembers from tick to tick. Each runner has its own.
using RuntimeValuesManager = ValuesManager;

/// The numbers of a driver's profile, shared by all drivers that use it.
class ConfigValuesManager : public ValuesManager {
public:
    /// Returns the values from `assets/RESOURCE.json`, read once. Never null: if the file can't be read, an error is logged, and all
    /// values are 0.
    static std::shared_ptr<ConfigValuesManager> Find(const std::string& resource);
};
}
