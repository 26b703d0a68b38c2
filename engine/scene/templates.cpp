#include "engine/core/field_list.h"
#include "engine/core/log.h"
#include "engine/scene/scene_reader.h"
#include "engine/scene/world.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace Templates {
namespace {
std::map<std::string, std::unique_ptr<SceneObject>, std::less<>>& Known() {
    static std::map<std::string, std::unique_ptr<SceneObject>, std::less<>> known;
    return known;
}

std::vector<Provider>& Providers() {
    static std::vector<Provider> providers;
    return providers;
}

/// Maps each original to its copy.
struct Pairs {
    std::vector<std::pair<const Tracked*, Tracked*>> list;

    void Sort() { std::ranges::sort(list); }
    Tracked* Find(const Tracked* original) const {
        const auto found = std::ranges::lower_bound(list, original, {}, &std::pair<const Tracked*, Tracked*>::first);
        return found != list.end() && found->first == original ? found->second : nullptr;
    }
};

/// Makes references to copied objects point to their copies.
void Redirect(void* value, const Type& type, const Pairs& pairs) {
    using Kind = Type::Kind;
    if (type.kind == Kind::Reference) {
        auto& reference = *static_cast<RefBase*>(value);
        const Tracked* original = reference.Target();
        if (Tracked* copy = original ? pairs.Find(original) : nullptr) {
            // The original and its copy have the same class, so the offset within the object is the same.
            const auto offset = static_cast<char*>(reference.Typed()) - reinterpret_cast<const char*>(original);
            reference.Assign(copy, reinterpret_cast<char*>(copy) + offset);
        }
    } else if (type.kind == Kind::List) {
        const Kind item = type.item->kind;
        if (item == Kind::Reference || item == Kind::Object || item == Kind::List || item == Kind::Pointer || item == Kind::Optional)
            for (size_t i = 0, count = type.count(value); i < count; ++i) Redirect(type.at(value, i), *type.item, pairs);
    } else if (type.kind == Kind::Object) {
        FieldList fields;
        type.visit(value, fields);
        for (const FieldList::Slot& field : fields.slots) Redirect(field.value, *field.type, pairs);
    } else if (type.kind == Kind::Optional || type.kind == Kind::Pointer) {
        if (void* inner = type.inner(value)) Redirect(inner, *type.item, pairs);
    }
}
}
}

std::unique_ptr<SceneObject> World::CopyInactive(const SceneObject& original) {
    Templates::Pairs pairs;
    std::vector<std::pair<Component*, Component*>> components;
    const auto copyObject = [&](const auto& self, const SceneObject& from, SceneObject& to) -> void {
        to._tag = from._tag;
        to._layer = from._layer;
        to._activeSelf = from._activeSelf;
        to._transform->_local = from._transform->_local;
        to._transform->_scale = from._transform->_scale;
        pairs.list.emplace_back(&from, &to);
        pairs.list.emplace_back(from._transform, to._transform);
        to._components.reserve(from._components.size());
        for (const auto& component : from._components) {
            if (component.get() == from._transform || !component->IsAlive()) continue;
            if (!component->_type) throw std::logic_error("a component of \"" + from._name + "\" isn't registered with COMPONENT");
            std::unique_ptr<Component> made(component->_type->make());
            made->_type = component->_type;
            made->_object = &to;
            made->_enabled = component->_enabled;
            pairs.list.emplace_back(component.get(), made.get());
            components.emplace_back(component.get(), made.get());
            to._components.push_back(std::move(made));
        }
        to._transform->_children.reserve(from._transform->_children.size());
        for (const auto& child : from._transform->_children) {
            std::unique_ptr<SceneObject> made(new SceneObject(child->_name));
            made->_transform->_parent = to._transform;
            SceneObject& target = *made;
            to._transform->_children.push_back(std::move(made));
            self(self, *child, target);
        }
    };
    auto root = MakeInactive(original._name);
    copyObject(copyObject, original, *root);
    pairs.Sort();
    FieldList from, to;
    for (const auto& [original, copy] : components) {
        from.slots.clear();
        to.slots.clear();
        original->VisitAllFields(from);
        copy->VisitAllFields(to);
        for (size_t i = 0; i < from.slots.size(); ++i) {
            const Type& type = *from.slots[i].type;
            if (type.copy) type.copy(to.slots[i].value, from.slots[i].value);
            Templates::Redirect(to.slots[i].value, type, pairs);
        }
    }
    return root;
}

namespace Templates {
std::unique_ptr<SceneObject> CopyInactive(const SceneObject& original) { return World::Get().CopyInactive(original); }

SceneObject* Find(std::string_view path) {
    if (const auto found = Known().find(path); found != Known().end()) return found->second.get();
    auto& entry = Known()[std::string(path)]; // null for now, so that a template that uses itself doesn't recurse
    std::unique_ptr<SceneObject> made;
    for (const Provider provider : Providers())
        if (!made) made = provider(path);
    if (!made && !path.empty()) made = SceneReader::ReadTemplate(std::string(path));
    if (!made) Log::Error("There is no template \"{}\"", path);
    return (entry = std::move(made)).get();
}

bool AddProvider(Provider provider) {
    Providers().push_back(provider);
    return true;
}
SceneObject& Put(std::string path, std::unique_ptr<SceneObject> root) { return *(Known()[std::move(path)] = std::move(root)); }
void Clear() { Known().clear(); }

SceneObject& Copy(const SceneObject& original, Transform* parent) { return World::Get().Release(CopyInactive(original), parent); }

SceneObject& Copy(const SceneObject& original, const Pose& pose, Transform* parent) {
    auto copy = CopyInactive(original);
    copy->GetTransform().SetLocalPosition(parent ? parent->InverseTransformPoint(pose.position) : pose.position);
    copy->GetTransform().SetLocalRotation(parent ? parent->Rotation().Inverse() * pose.rotation : pose.rotation);
    return World::Get().Release(std::move(copy), parent);
}

SceneObject* Make(std::string_view path, Transform* parent) {
    const SceneObject* original = Find(path);
    return original ? &Copy(*original, parent) : nullptr;
}
}
