#include "engine/scene/component.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/world.h"

#include <map>
#include <stdexcept>
#include <typeindex>
#include <unordered_map>

Component::~Component() = default;

void Component::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    World::Get().RefreshComponent(*this);
}

RoutineHandle Component::Start(Routine routine) {
    _hasRoutines = true;
    return Routines::Start(this, std::move(routine));
}

void Component::StopRoutines() {
    if (std::exchange(_hasRoutines, false)) Routines::StopAllOf(*this);
}

void Component::Destroy() { World::Get().Destroy(*this); }

bool Component::Call(std::string_view method, std::string_view argument) {
    MethodCall call(method, argument);
    return TryCall(call);
}

bool Component::CanCall(std::string_view method, std::string_view argument) {
    MethodCall call(method, argument, true);
    return TryCall(call);
}

// These base versions run only if a class doesn't override the hook. They make sure that the hook isn't called again.
void Component::OnStep() {
    _lacksHook[World::Step] = true;
    World::Get().Unlist(*this, World::Step);
}
void Component::OnFrame() {
    _lacksHook[World::Frame] = true;
    World::Get().Unlist(*this, World::Frame);
}
void Component::OnLateFrame() {
    _lacksHook[World::Late] = true;
    World::Get().Unlist(*this, World::Late);
}

namespace {
std::map<std::string, ComponentType, std::less<>>& Types() {
    static std::map<std::string, ComponentType, std::less<>> types;
    return types;
}

std::unordered_map<std::type_index, const ComponentType*>& ByInfo() {
    static std::unordered_map<std::type_index, const ComponentType*> types;
    return types;
}
}

const ComponentType* ComponentType::Find(std::string_view name) {
    const auto found = Types().find(name);
    return found == Types().end() ? nullptr : &found->second;
}

void Component::VisitAllFields(FieldVisitor& visitor) {
    if (_type) _type->visit(*this, visitor);
}

const ComponentType* ComponentType::Find(const std::type_info& info) {
    const auto found = ByInfo().find(info);
    return found == ByInfo().end() ? nullptr : found->second;
}

void ComponentType::Register(ComponentType type) {
    const std::string name = type.name;
    const auto [entry, isNew] = Types().emplace(name, std::move(type));
    if (!isNew) throw std::logic_error("two component classes are called " + name);
    ByInfo()[*entry->second.info] = &entry->second;
}

const std::vector<const ComponentType*>& ComponentType::All() {
    static const std::vector<const ComponentType*> all = [] {
        std::vector<const ComponentType*> list;
        for (const auto& [name, type] : Types()) list.push_back(&type);
        return list;
    }();
    return all;
}

void MethodCall::Read(void* value, const Type& type) const {
    using Kind = Type::Kind;
    bool ok = true;
    if (type.kind == Kind::Text) {
        *static_cast<std::string*>(value) = argument;
    } else if (type.kind == Kind::Bool) {
        const auto flag = ParseBool(argument);
        if ((ok = flag.has_value())) *static_cast<bool*>(value) = *flag;
    } else if (type.kind == Kind::Int) {
        const auto number = ParseInt(argument);
        if ((ok = number.has_value())) *static_cast<int*>(value) = *number;
    } else if (type.kind == Kind::Float) {
        const auto number = ParseFloat(argument);
        if ((ok = number.has_value())) *static_cast<float*>(value) = *number;
    } else if (type.kind == Kind::Enum) {
        const auto* member = type.names->Find(argument);
        if ((ok = member != nullptr)) *static_cast<int*>(value) = member->value;
    } else {
        ok = false;
    }
    if (!ok) throw std::runtime_error(Format("{}: \"{}\" is no {}", name, argument, type.name));
}
