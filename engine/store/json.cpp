#include "engine/store/json.h"

#include "engine/core/field_list.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/store/json_document.h"

#include <cmath>
#include <limits>
#include <utility>

namespace {
using Kind = Type::Kind;

class Reader {
public:
    explicit Reader(bool skipsUnknown = false) : _skipsUnknown(skipsUnknown) {}
    std::vector<std::string> mistakes;

    void Value(const JsonDocument& json, void* value, const Type& type) {
        if (json.is_null() && type.kind != Kind::Optional && type.kind != Kind::Pointer) return;
        switch (type.kind) {
        case Kind::Bool:
            if (json.is_boolean()) *static_cast<bool*>(value) = json.get<bool>();
            else if (json.is_number_integer()) *static_cast<bool*>(value) = json.get<int64_t>() != 0;
            else Wrong(json, type);
            break;
        case Kind::Int: {
            const auto number = Whole(json);
            if (number && *number >= INT32_MIN && *number <= INT32_MAX) *static_cast<int*>(value) = int(*number);
            else Wrong(json, type);
            break;
        }
        case Kind::Long:
            if (const auto number = Whole(json)) *static_cast<int64_t*>(value) = *number;
            else Wrong(json, type);
            break;
        case Kind::Float:
            if (json.is_number() && std::abs(json.get<double>()) <= std::numeric_limits<float>::max())
                *static_cast<float*>(value) = json.get<float>();
            else Wrong(json, type);
            break;
        case Kind::Double:
            if (json.is_number()) *static_cast<double*>(value) = json.get<double>();
            else Wrong(json, type);
            break;
        case Kind::Text:
            if (json.is_string()) *static_cast<std::string*>(value) = json.get_ref<const std::string&>();
            else Wrong(json, type);
            break;
        case Kind::Enum: {
            const auto* member = json.is_string() ? type.names->Find(json.get_ref<const std::string&>()) : nullptr;
            const auto number = json.is_string() ? std::nullopt : Whole(json);
            if (member) *static_cast<int*>(value) = member->value;
            else if (number && *number == int(*number) && IsMember(int(*number), *type.names)) *static_cast<int*>(value) = int(*number);
            else if (_skipsUnknown && (json.is_string() || number)) _isUnknown = true;
            else Wrong(json, type);
            break;
        }
        case Kind::Date:
            if (!json.is_string() || !DateTime::ParseIso(json.get_ref<const std::string&>(), *static_cast<DateTime*>(value))) Wrong(json, type);
            break;
        case Kind::Span:
            if (json.is_number()) *static_cast<TimeSpan*>(value) = TimeSpan::FromSeconds(json.get<double>());
            else Wrong(json, type);
            break;
        case Kind::Value:
            if (!Text(json, value, type)) Wrong(json, type);
            break;
        case Kind::Optional:
        case Kind::Pointer:
            if (json.is_null()) type.clear(value);
            else {
                void* inner = type.inner(value);
                Value(json, inner ? inner : type.make(value), *type.item);
            }
            break;
        case Kind::List: List(json, value, type); break;
        case Kind::Object: Object(json, value, type); break;
        case Kind::Reference: break;
        }
    }

private:
    static std::optional<int64_t> Whole(const JsonDocument& json) {
        if (json.is_number_unsigned() && json.get<uint64_t>() > uint64_t(INT64_MAX)) return std::nullopt;
        if (json.is_number_integer()) return json.get<int64_t>();
        if (json.is_number_float() && json.get<double>() == std::trunc(json.get<double>()) && std::abs(json.get<double>()) < 9e15)
            return int64_t(json.get<double>());
        return std::nullopt;
    }

    /// Also accepts numbers from a newer version, if the enum keeps those.
    bool IsMember(int number, const EnumTable& names) const { return names.Find(number) || (_skipsUnknown && names.KeepsUnknown()); }

    /// Reads a value that is written as one string or as an array of numbers, such as a vector.
    static bool Text(const JsonDocument& json, void* value, const Type& type) {
        if (json.is_string()) return type.parse(value, json.get_ref<const std::string&>());
        std::string text;
        if (!json.is_array()) return false;
        for (const auto& number : json) text += (text.empty() ? "" : ",") + number.dump();
        return type.parse(value, text);
    }

    void List(const JsonDocument& json, void* value, const Type& type) {
        if (json.is_object() && json.contains("from")) {
            Curve(json, value, type);
            return;
        }
        if (!json.is_array()) {
            Wrong(json, type);
            return;
        }
        type.clear(value);
        std::vector<const JsonDocument*> known;
        for (size_t i = 0; i < json.size(); ++i) {
            if (json[i].is_null() && type.item->kind == Kind::Pointer) continue; // skips null items, which no code expects
            const Inside inside(*this, {.index = i, .item = &json[i]});
            const bool wasUnknown = std::exchange(_isUnknown, false);
            Value(json[i], type.add(value), *type.item);
            if (!std::exchange(_isUnknown, wasUnknown)) known.push_back(&json[i]);
        }
        if (known.size() == type.count(value)) return;
        type.clear(value);
        for (const JsonDocument* item : known) Value(*item, type.add(value), *type.item);
    }

    void Curve(const JsonDocument& json, void* value, const Type& type) {
        double from = 0, to = 0;
        int count = 2;
        std::string growth = "linear";
        const size_t before = mistakes.size();
        const auto read = [&](const char* name, auto& value) {
            if (json.contains(name)) Value(json[name], &value, TypeOf<std::decay_t<decltype(value)>>());
        };
        read("from", from);
        to = from;
        read("to", to);
        read("count", count);
        read("growth", growth);
        const bool isGrowth = growth == "linear" || (growth == "geometric" && from > 0 && to > 0);
        if (count < 1 || count > 1000 || !isGrowth || std::max(std::abs(from), std::abs(to)) > 9e15) Wrong(json, type);
        if (mistakes.size() > before) return;
        type.clear(value);
        for (int i = 0; i < count; ++i) {
            const double fraction = count > 1 ? double(i) / (count - 1) : 0;
            const double number = growth == "linear" ? from + (to - from) * fraction : from * std::pow(to / from, fraction);
            const bool whole = type.item->kind == Kind::Int || type.item->kind == Kind::Long;
            Value(whole ? JsonDocument(std::llround(number)) : JsonDocument(number), type.add(value), *type.item);
        }
    }

    void Object(const JsonDocument& json, void* object, const Type& type) {
        if (!json.is_object() && !json.is_array()) {
            Wrong(json, type);
            return;
        }
        FieldList fields;
        type.visit(object, fields);
        if (json.is_array()) { // an array may stand for a class whose only field is a list
            const bool isList = fields.slots.size() == 1 && fields.slots[0].type->kind == Kind::List;
            if (isList) Value(json, fields.slots[0].value, *fields.slots[0].type);
            else Wrong(json, type);
            return;
        }
        for (const auto& [name, member] : json.items()) {
            if (name == "class") continue;
            const Inside inside(*this, {.name = name});
            if (const FieldList::Slot* found = fields.Find(name)) {
                Value(member, found->value, *found->type);
                continue;
            }
            if (_skipsUnknown) continue;
            const std::string text = name + "." + (member.is_string() ? member.get<std::string>() : member.dump());
            const bool taken = std::ranges::any_of(
                fields.slots, [&](const FieldList::Slot& slot) { return slot.type->kind == Kind::Value && slot.type->parse(slot.value, text); });
            if (!taken) mistakes.push_back(Format("{}: {} has no such member", Path(), type.name));
        }
    }

    void Wrong(const JsonDocument& json, const Type& type) {
        const std::string value = json.is_string() ? json.get<std::string>() : json.dump();
        const std::string wanted = type.kind == Kind::Enum   ? "is none of " + Json::Names(*type.names)
                                   : type.kind == Kind::List ? "is no list of " + type.name
                                                             : "is no " + type.name;
        mistakes.push_back(Format("{}: {} {}", Path(), value.substr(0, 60), wanted));
    }

    /// A step on the path to a value: a member, or an item of a list.
    struct Step {
        std::string_view name;
        size_t index = 0;
        const JsonDocument* item = nullptr;
    };
    struct Inside {
        Inside(Reader& reader, Step step) : reader(reader) { reader._steps.push_back(step); }
        ~Inside() { reader._steps.pop_back(); }
        Reader& reader;
    };

    /// Returns the path to the current value: "Drone 7, Upgrades[2].Damage". Rows with an id are named by it.
    std::string Path() const {
        std::string path;
        for (const auto& [name, index, item] : _steps) {
            if (!item) path += (path.empty() ? "" : path.ends_with(',') ? " " : ".") + std::string(name);
            else if (const std::string id = Json::IdOf(*item); id.empty()) path += Format("[{}]", int64_t(index));
            else path = (path.ends_with('s') ? path.substr(0, path.size() - 1) : path) + " " + id + ",";
        }
        if (path.ends_with(',')) path.pop_back();
        return path;
    }

    bool _skipsUnknown;
    bool _isUnknown = false;  ///< the value just read names an enum member that this version doesn't know
    std::vector<Step> _steps; ///< path to the current value
};

/// Only malicious documents are nested deeper, to overflow the stack of recursive functions.
constexpr int DeepestNesting = 100;

std::vector<std::string> ReadAll(const JsonDocument& document, void* object, const Type& type, bool skipsUnknown) {
    Reader reader(skipsUnknown);
    try {
        reader.Value(document, object, type);
    } catch (const std::exception& error) {
        reader.mistakes.push_back(error.what());
    }
    return std::move(reader.mistakes);
}
}

namespace Json {
std::string IdOf(const JsonDocument& row) {
    for (const char* name : {"id", "ID"})
        if (row.is_object() && row.contains(name)) return row[name].is_string() ? row[name].get<std::string>() : row[name].dump();
    return "";
}

std::string Names(const EnumTable& table) {
    std::string names;
    for (const auto& member : table.Members()) names += (names.empty() ? "" : ", ") + member.name;
    return names;
}

std::vector<std::string> Read(const JsonDocument& document, void* object, const Type& type) { return ReadAll(document, object, type, false); }

JsonDocument Parse(std::string_view text, std::string* reason) {
    try {
        const auto watch = [](int depth, JsonDocument::parse_event_t, JsonDocument&) {
            if (depth > DeepestNesting) throw std::runtime_error("it is nested too deeply");
            return true;
        };
        return JsonDocument::parse(text, watch, true, true);
    } catch (const std::exception& error) {
        if (reason) *reason = error.what();
        return JsonDocument(JsonDocument::value_t::discarded);
    }
}

std::vector<std::string> Read(std::string_view text, void* object, const Type& type) {
    std::string reason;
    const JsonDocument document = Parse(text, &reason);
    return document.is_discarded() ? std::vector{reason} : Read(document, object, type);
}

bool ReadExternal(std::string_view text, void* object, const Type& type, std::string& reason) {
    const JsonDocument document = Parse(text, &reason);
    if (document.is_discarded()) return false;
    const auto mistakes = document.is_null() ? std::vector<std::string>{"it is empty"} : ReadAll(document, object, type, true);
    if (!mistakes.empty()) reason = mistakes.front();
    return mistakes.empty();
}

JsonDocument ToDocument(const void* object, const Type& type) {
    void* value = const_cast<void*>(object);
    switch (type.kind) {
    case Kind::Bool: return *static_cast<const bool*>(value);
    case Kind::Int: return *static_cast<const int*>(value);
    case Kind::Long: return *static_cast<const int64_t*>(value);
    case Kind::Float: { // as the shortest text of the float: 0.1, not 0.10000000149011612
        const float number = *static_cast<const float*>(value);
        return std::isfinite(number) ? JsonDocument(*ParseDouble(ToText(number))) : JsonDocument(0);
    }
    case Kind::Double: return *static_cast<const double*>(value);
    case Kind::Text: return *static_cast<const std::string*>(value);
    case Kind::Enum: return *static_cast<const int*>(value);
    case Kind::Date: return static_cast<const DateTime*>(value)->ToIso();
    case Kind::Span: return static_cast<const TimeSpan*>(value)->TotalSeconds();
    case Kind::Value: return type.format(value);
    case Kind::Optional:
    case Kind::Pointer: {
        const void* inner = type.inner(value);
        return inner ? ToDocument(inner, *type.item) : JsonDocument();
    }
    case Kind::List: {
        JsonDocument list = JsonDocument::array();
        for (size_t i = 0, count = type.count(value); i < count; ++i) list.push_back(ToDocument(type.at(value, i), *type.item));
        return list;
    }
    case Kind::Object: {
        struct Members : FieldVisitor {
            JsonDocument members = JsonDocument::object();
            void Field(const char* name, void* value, const Type& type) override {
                if (type.kind != Kind::Reference) members[name] = ToDocument(value, type);
            }
        } members;
        type.visit(value, members);
        return std::move(members.members);
    }
    case Kind::Reference: break;
    }
    return {};
}

std::string Write(const void* object, const Type& type, bool pretty) {
    return ToDocument(object, type).dump(pretty ? 2 : -1, ' ', false, JsonDocument::error_handler_t::replace);
}

bool ReadAsset(const std::string& path, void* object, const Type& type, std::vector<std::string>* mistakes) {
    const auto text = Files::Read(Files::Assets() / path);
    if (!text) return false;
    std::string reason;
    const JsonDocument document = Parse(*text, &reason);
    std::vector<std::string> found = document.is_discarded() ? std::vector{reason} : Read(document, object, type);
    for (std::string& mistake : found) {
        mistake = path + ": " + mistake;
        Log::Error("{}", mistake);
        if (mistakes) mistakes->push_back(mistake);
    }
    return !document.is_discarded();
}
}
