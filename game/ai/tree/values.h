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

/// What one node hands to another. Whole numbers stand for enums, too; nothing at all is `std::monostate`.
using Value = std::variant<std::monostate, bool, int, float, IActor*, Actors, Bonuses>;

bool HasValue(const Value& value);
bool IsNumber(const Value& value);
/// Nothing reads as 0; what is no number throws.
float ToFloat(const Value& value);
/// Nothing reads as false; what is no boolean throws.
bool ToBool(const Value& value);
std::string ToText(const Value& value);

/// A number with a name that nodes share.
struct ValueData {
    std::string ValueName;
    float Value = 0;
    FIELDS(ValueName, Value)
};

/// Numbers by name. Who asks first for a name creates its value, which is 0 then.
class ValuesManager {
public:
    const std::vector<std::shared_ptr<ValueData>>& ValuesDatas() const { return _valueDatas; }
    std::shared_ptr<ValueData> GetValueData(std::string_view valueName);
    std::shared_ptr<ValueData> FindByName(std::string_view valueName) const; ///< or null

private:
    std::vector<std::shared_ptr<ValueData>> _valueDatas;
    FIELDS(_valueDatas)
};

/// What a tree remembers from tick to tick; one for each runner.
using RuntimeValuesManager = ValuesManager;

/// The authored numbers of a profile, shared by all who drive by it.
class ConfigValuesManager : public ValuesManager {
public:
    /// Those of `assets/RESOURCE.json`, read once; null and a log line when there is no such file.
    static std::shared_ptr<ConfigValuesManager> Find(const std::string& resource);
};
}
