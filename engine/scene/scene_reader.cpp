#include "engine/scene/scene_reader.h"

#include "engine/core/field_list.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/layers.h"
#include "engine/scene/world.h"

#include <pugixml.hpp>

#include <algorithm>
#include <cstring>
#include <unordered_set>

namespace fs = std::filesystem;

namespace {
std::vector<std::string> unsetReferences, errors;

using Slot = FieldList::Slot;

bool SameName(std::string_view field, std::string_view object) {
    if (!field.empty() && field[0] == '_') field.remove_prefix(1);
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; };
    return field.size() == object.size() && !field.empty() && lower(field[0]) == lower(object[0]) && field.substr(1) == object.substr(1);
}

constexpr int DeepestNesting = 100; // limited, since the reader is recursive

/// Creates objects from one XML file.
class Reader {
public:
    Reader(std::string file, const std::string& text) : _file(std::move(file)), _text(text) {}

    bool Parse() {
        const auto result = _document.load_buffer(_text.data(), _text.size(), pugi::parse_default | pugi::parse_trim_pcdata);
        if (!result) Complain(size_t(result.offset), result.description());
        struct : pugi::xml_tree_walker {
            bool for_each(pugi::xml_node&) override { return depth() < DeepestNesting; }
        } walker;
        const bool isFlat = _document.traverse(walker);
        if (!isFlat) Complain(0, "objects are nested too deeply");
        return result && isFlat;
    }
    pugi::xml_node Root() const { return _document.document_element(); }

    void ReadRoots(std::vector<std::unique_ptr<SceneObject>>& roots) {
        for (const auto node : Root().children()) {
            if (node.type() != pugi::node_element) continue;
            roots.push_back(ReadRoot(node));
            _roots.push_back(roots.back().get());
        }
    }

    std::unique_ptr<SceneObject> ReadRoot(pugi::xml_node node) {
        std::unique_ptr<SceneObject> root;
        if (const char* use = node.attribute("use").value(); *use) {
            if (const SceneObject* original = Templates::Find(use)) root = Templates::CopyInactive(*original);
            else Complain(node, Format("there is no template \"{}\"", use));
        }
        if (!root) {
            root = World::Get().MakeInactive(node.attribute("id").value());
            _bare.insert(root.get());
        }
        Fill(*root, node);
        return root;
    }

    void Wire() {
        for (const Link& link : _links) Connect(link);
        _links.clear();
    }

private:
    struct Link {
        SceneObject* object;
        const char* field;
        RefBase* reference; // set for a single reference
        void* list;         // set for a list of references
        const Type* type;   // type of the reference or list
        std::string target; // name of the object, or names for a list; if empty, the field's own name is searched for
        ptrdiff_t offset;
    };

    size_t LineOf(ptrdiff_t offset) const {
        return 1 + size_t(std::count(_text.begin(), _text.begin() + std::min(offset, ptrdiff_t(_text.size())), '\n'));
    }
    void Complain(size_t offset, const std::string& what) {
        errors.push_back(Format("{}:{}: {}", _file, LineOf(ptrdiff_t(offset)), what));
        Log::Error("{}", errors.back());
    }
    void Complain(pugi::xml_node node, const std::string& what) { Complain(size_t(std::max<ptrdiff_t>(0, node.offset_debug())), what); }

    static bool IsObject(pugi::xml_node node) { return !std::strcmp(node.name(), "object") || node.attribute("id"); }

    void Fill(SceneObject& object, pugi::xml_node node) {
        Component* main = nullptr;
        if (std::strcmp(node.name(), "object")) main = GetOrAdd(object, node);
        std::vector<pugi::xml_attribute> rest;
        Transform& transform = object.GetTransform();
        for (const auto attribute : node.attributes()) {
            const std::string_view name = attribute.name(), value = attribute.value();
            Vec3 vector;
            bool ok = true;
            if (name == "id") object.SetName(std::string(value));
            else if (name == "use") continue;
            else if (name == "tag") object.SetTag(std::string(value));
            else if (name == "layer") {
                const int layer = LayerTable::Find(value);
                if ((ok = layer >= 0)) object.SetLayer(layer);
            } else if (name == "active") {
                const auto active = ParseBool(value);
                if ((ok = active.has_value())) object.SetActive(*active);
            } else if (name == "at") {
                if ((ok = ParseValue(vector, value))) transform.SetLocalPosition(vector);
            } else if (name == "turn") {
                if ((ok = ParseValue(vector, value))) transform.SetLocalEulerAngles(vector);
            } else if (name == "scale") {
                const auto all = ParseFloat(value);
                if (all) transform.SetLocalScale({*all, *all, *all});
                else if ((ok = ParseValue(vector, value))) transform.SetLocalScale(vector);
            } else {
                rest.push_back(attribute);
            }
            if (!ok) Complain(node, Format("{}=\"{}\" has no such value", name, value));
        }
        if (main) {
            ReadFields(*main, node, rest);
        } else {
            for (const auto attribute : rest) Complain(node, Format("an object has no attribute \"{}\"", attribute.name()));
        }
        for (const auto child : node.children()) {
            if (child.type() != pugi::node_element) continue;
            if (main && IsField(*main, child)) continue;
            if (IsObject(child)) FillChild(object, child);
            else if (Component* component = GetOrAdd(object, child)) {
                std::vector<pugi::xml_attribute> attributes(child.attributes_begin(), child.attributes_end());
                ReadFields(*component, child, attributes);
            }
        }
    }

    void FillChild(SceneObject& parent, pugi::xml_node node) {
        Transform& family = parent.GetTransform();
        const std::string_view id = node.attribute("id").value();
        if (!node.attribute("use") && !id.empty())
            if (SceneObject* changed = FindOfTemplate(parent, id)) {
                Fill(*changed, node);
                return;
            }
        if (const char* use = node.attribute("use").value(); *use) {
            if (const SceneObject* original = Templates::Find(use)) {
                SceneObject& child = World::Get().Release(Templates::CopyInactive(*original), &family);
                Fill(child, node);
                _addedChildren.insert(&child);
                return;
            }
            Complain(node, Format("there is no template \"{}\"", use));
        }
        SceneObject& child = SceneObject::Create(std::string(id), &family);
        _bare.insert(&child);
        Fill(child, node);
        _addedChildren.insert(&child);
    }

    /// Returns the nearest descendant of this name that comes from the template, not from this file; null if there is none.
    SceneObject* FindOfTemplate(SceneObject& parent, std::string_view name) const {
        if (_bare.contains(&parent)) return nullptr;
        SceneObject* found = nullptr;
        Search(
            parent,
            [&](SceneObject& each) {
                if (&each != &parent && each.Name() == name) found = &each;
                return found != nullptr;
            },
            &_addedChildren);
        return found;
    }

    Component* GetOrAdd(SceneObject& object, pugi::xml_node node) {
        const ComponentType* type = ComponentType::Find(node.name());
        if (!type || !type->make) {
            Complain(node, Format("there is no component \"{}\"", node.name()));
            return nullptr;
        }
        const bool hasTemplate = !_bare.contains(&object);
        for (const auto& component : object.Components()) {
            if (!hasTemplate) break;
            if (type->cast(component.get()) && !_added.contains(component.get())) return component.get(); // the template's component
        }
        Component& added = object.Add(*type);
        _added.insert(&added);
        if (hasTemplate) TakeOver(object, added);
        return &added;
    }

    /// If `replacement` derives from the class of one of the template's components, it takes over that component's field values and
    /// replaces it.
    void TakeOver(SceneObject& object, Component& replacement) const {
        for (const auto& component : object.Components()) {
            const Component& old = *component;
            const ComponentType* type = ComponentType::Find(typeid(old));
            if (&old == &replacement || !type || !type->cast(&replacement) || _added.contains(&old)) continue;
            FieldList from, to; // the base class's fields come first in both
            component->VisitAllFields(from);
            replacement.VisitAllFields(to);
            for (size_t i = 0; i < from.slots.size(); ++i) from.slots[i].type->copy(to.slots[i].value, from.slots[i].value);
            component->Destroy();
            return;
        }
    }

    /// True if the element is a field's data rather than a child object: both may have an id.
    bool IsField(Component& component, pugi::xml_node node) {
        if (!std::strcmp(node.name(), "object") || ComponentType::Find(node.name())) return false;
        FieldList list;
        component.VisitAllFields(list);
        return list.Find(node.name());
    }

    void ReadFields(Component& component, pugi::xml_node node, const std::vector<pugi::xml_attribute>& attributes) {
        FieldList list;
        component.VisitAllFields(list);
        std::vector<const Slot*> written;
        for (const auto attribute : attributes) {
            if (!std::strcmp(attribute.name(), "enabled")) {
                component.SetEnabled(attribute.as_bool());
                continue;
            }
            const Slot* field = list.Find(attribute.name());
            if (!field) {
                Complain(node, Format("{} has no field \"{}\"", node.name(), attribute.name()));
                continue;
            }
            written.push_back(field);
            SetText(component, *field, attribute.value(), node);
        }
        for (const auto child : node.children()) {
            if (child.type() != pugi::node_element || !std::strcmp(child.name(), "object") || ComponentType::Find(child.name())) continue;
            const Slot* field = list.Find(child.name());
            if (!field && IsObject(child)) continue;
            if (!field) {
                Complain(child, Format("{} has neither a component nor a field \"{}\"", node.name(), child.name()));
                continue;
            }
            // List items may be written without an element around them. They replace the template's items.
            const bool isItem = field->type->kind == Type::Kind::List && child.first_attribute();
            if (isItem && std::find(written.begin(), written.end(), field) != written.end()) continue;
            written.push_back(field);
            if (isItem) SetItems(component, field->name, field->value, *field->type, node, child.name());
            else SetNode(component, field->name, field->value, *field->type, child);
        }
        for (const Slot& field : list.slots)
            if (field.type->kind == Type::Kind::Reference && !*static_cast<RefBase*>(field.value) &&
                std::find(written.begin(), written.end(), &field) == written.end())
                _links.push_back({&component.Object(), field.name, static_cast<RefBase*>(field.value), nullptr, field.type, "", node.offset_debug()});
    }

    void SetText(Component& component, const Slot& field, std::string_view text, pugi::xml_node node) {
        SetText(component, field.name, field.value, *field.type, text, node);
    }

    void SetText(Component& component, const char* name, void* value, const Type& type, std::string_view text, pugi::xml_node node) {
        using Kind = Type::Kind;
        const auto put = [&](auto parsed) {
            if (!parsed) return false;
            *static_cast<std::decay_t<decltype(*parsed)>*>(value) = *parsed;
            return true;
        };
        bool ok = true;
        switch (type.kind) {
        case Kind::Bool: ok = put(ParseBool(text)); break;
        case Kind::Int: ok = put(ParseInt(text)); break;
        case Kind::Long: ok = put(ParseLong(text)); break;
        case Kind::Float: ok = put(ParseFloat(text)); break;
        case Kind::Double: ok = put(ParseDouble(text)); break;
        case Kind::Text: *static_cast<std::string*>(value) = text; break;
        case Kind::Enum: {
            const auto* member = type.names->Find(Trim(text));
            if ((ok = member)) *static_cast<int*>(value) = member->value;
            break;
        }
        case Kind::Value: ok = type.parse(value, text); break;
        case Kind::Reference:
            if (!Trim(text).empty())
                _links.push_back(
                    {&component.Object(), name, static_cast<RefBase*>(value), nullptr, &type, std::string(Trim(text)), node.offset_debug()});
            break;
        case Kind::Optional:
        case Kind::Pointer: SetText(component, name, type.make(value), *type.item, text, node); return;
        case Kind::List:
            type.clear(value);
            if (type.item->kind == Kind::Reference) {
                _links.push_back({&component.Object(), name, nullptr, value, &type, std::string(text), node.offset_debug()});
                break;
            }
            while (!Trim(text).empty()) SetText(component, name, type.add(value), *type.item, Trim(TakeBefore(text, ';')), node);
            break;
        default: ok = false;
        }
        if (!ok) Complain(node, Format("{}: \"{}\" is no {}", name, text, type.name));
    }

    /// Fills a list from the child elements of `node`: only those called `only`, or all if that is empty. Adds all items before
    /// reading the first: references in them are set later, by address, so the items must not move in memory.
    void SetItems(Component& component, const char* name, void* list, const Type& type, pugi::xml_node node, std::string_view only = {}) {
        std::vector<pugi::xml_node> items;
        for (const auto item : node.children())
            if (item.type() == pugi::node_element && (only.empty() || only == item.name())) items.push_back(item);
        type.clear(list);
        for (size_t i = 0; i < items.size(); ++i) type.add(list);
        for (size_t i = 0; i < items.size(); ++i) SetNode(component, name, type.at(list, i), *type.item, items[i]);
    }
    void SetNode(Component& component, const char* name, void* value, const Type& type, pugi::xml_node node) {
        using Kind = Type::Kind;
        if (type.kind == Kind::List) {
            SetItems(component, name, value, type, node);
        } else if (type.kind == Kind::Pointer || type.kind == Kind::Optional) {
            void* inner = type.inner(value);
            SetNode(component, name, inner ? inner : type.make(value), *type.item, node);
        } else if (type.kind == Kind::Object) {
            FieldList list;
            type.visit(value, list);
            for (const auto attribute : node.attributes()) {
                const Slot* field = list.Find(attribute.name());
                if (field) SetText(component, *field, attribute.value(), node);
                else Complain(node, Format("{} has no field \"{}\"", type.name, attribute.name()));
            }
            for (const auto child : node.children()) {
                if (child.type() != pugi::node_element) continue;
                const Slot* field = list.Find(child.name());
                if (!field) Complain(child, Format("{} has no field \"{}\"", type.name, child.name()));
                else if (field->type->kind != Kind::List || !child.first_attribute())
                    SetNode(component, field->name, field->value, *field->type, child);
                else if (!child.previous_sibling(child.name())) SetItems(component, field->name, field->value, *field->type, node, child.name());
            }
        } else {
            const auto attribute = node.attribute("value");
            SetText(component, name, value, type, attribute ? attribute.value() : node.text().get(), node);
        }
    }

    // References

    static bool Take(RefBase& reference, const ComponentType& type, SceneObject& object) {
        if (void* typed = type.cast(&object)) {
            reference.Assign(&object, typed);
            return true;
        }
        for (const auto& component : object.Components())
            if (void* typed = type.cast(component.get())) {
                reference.Assign(component.get(), typed);
                return true;
            }
        return false;
    }

    /// Searches breadth first, so that the nearest object is found. Skips the subtrees in `without`.
    template<class Test> static bool Search(SceneObject& from, Test&& test, const std::unordered_set<const SceneObject*>* without = nullptr) {
        std::vector<SceneObject*> queue = {&from};
        for (size_t i = 0; i < queue.size(); ++i) {
            if (test(*queue[i])) return true;
            for (int c = 0; c < queue[i]->GetTransform().ChildCount(); ++c) {
                SceneObject& child = queue[i]->GetTransform().Child(c).Object();
                if (!without || !without->contains(&child)) queue.push_back(&child);
            }
        }
        return false;
    }

    /// Searches the object and its descendants, then those of each parent upward, then the whole scene.
    bool FindNamed(RefBase& reference, const ComponentType& type, SceneObject& from, std::string_view name) const {
        if (name == ".") return Take(reference, type, from);
        const auto fits = [&](SceneObject& each) { return each.Name() == name && Take(reference, type, each); };
        for (SceneObject* start = &from; start; start = start->Parent())
            if (Search(*start, fits)) return true;
        return std::ranges::any_of(_roots, [&](SceneObject* root) { return Search(*root, fits); });
    }

    void Connect(const Link& link) {
        const bool isList = link.list;
        const Type& wanted = isList ? *link.type->item : *link.type;
        const ComponentType* type = ComponentType::Find(wanted.name);
        if (!type) {
            Complain(size_t(link.offset), Format("{}: nothing can refer to a {} yet", link.field, wanted.name));
            return;
        }
        const auto missing = [&](std::string_view name) {
            Complain(size_t(link.offset), Format("{}: there is no {} called \"{}\"", link.field, wanted.name, name));
        };
        if (!isList) {
            if (!link.target.empty()) {
                if (!FindNamed(*link.reference, *type, *link.object, link.target)) missing(link.target);
            } else if (!Search(*link.object,
                               [&](SceneObject& each) { return SameName(link.field, each.Name()) && Take(*link.reference, *type, each); })) {
                unsetReferences.push_back(Format("{}: {}.{}", _file, link.object->Name(), link.field));
            }
            return;
        }
        std::string_view names = link.target;
        while (!Trim(names).empty()) {
            const std::string_view name = Trim(TakeBefore(names, ';'));
            if (name == "*") {
                Search(*link.object, [&](SceneObject& each) {
                    RefBase found;
                    if (Take(found, *type, each)) static_cast<RefBase*>(link.type->add(link.list))->operator=(found);
                    return false;
                });
            } else {
                RefBase found;
                if (FindNamed(found, *type, *link.object, name)) static_cast<RefBase*>(link.type->add(link.list))->operator=(found);
                else missing(name);
            }
        }
    }

    std::string _file;
    const std::string& _text;
    pugi::xml_document _document;
    std::vector<Link> _links;
    std::unordered_set<const Component*> _added;
    /// `_addedChildren` are the child objects that this file adds, `_bare` the objects without a template.
    std::unordered_set<const SceneObject*> _addedChildren, _bare;
    std::vector<SceneObject*> _roots; // roots of the scene being read
};

std::vector<Scenes::Provider>& Providers() {
    static std::vector<Scenes::Provider> providers;
    return providers;
}

fs::path SceneFile(std::string_view name) { return Files::Assets() / "scenes" / (std::string(name) + ".xml"); }
}

namespace SceneReader {
bool ReadScene(const std::string& name, std::vector<std::unique_ptr<SceneObject>>& roots) {
    const auto text = name.empty() ? std::nullopt : Files::Read(SceneFile(name));
    if (!text) {
        for (const auto provider : Providers())
            if (provider(name, roots, false)) return true;
        return false;
    }
    Reader reader("scenes/" + name + ".xml", *text);
    if (!reader.Parse()) return false;
    reader.ReadRoots(roots);
    reader.Wire();
    return true;
}

std::unique_ptr<SceneObject> ReadTemplateText(const std::string& text, const std::string& fileName) {
    Reader reader(fileName, text);
    if (!reader.Parse()) return nullptr;
    auto root = reader.ReadRoot(reader.Root());
    reader.Wire();
    return root;
}

std::unique_ptr<SceneObject> ReadTemplate(const std::string& path) {
    const auto text = Files::Read(Files::Assets() / "templates" / (path + ".xml"));
    return text ? ReadTemplateText(*text, "templates/" + path + ".xml") : nullptr;
}

std::vector<std::string> TakeUnsetReferences() { return std::exchange(unsetReferences, {}); }
std::vector<std::string> TakeErrors() { return std::exchange(errors, {}); }

std::vector<std::string> FilesBelow(const std::string& folder, const std::string& ending) {
    std::vector<std::string> names;
    std::error_code error;
    const fs::path top = Files::Assets() / folder;
    for (const auto& entry : fs::recursive_directory_iterator(top, error)) {
        if (entry.path().extension() != ending) continue;
        std::string name = fs::relative(entry.path(), top).string();
        names.push_back(name.substr(0, name.size() - ending.size()));
    }
    std::ranges::sort(names);
    return names;
}
}

namespace Scenes {
bool Exists(std::string_view name) {
    std::error_code error;
    if (name.empty()) return false;
    if (fs::is_regular_file(SceneFile(name), error)) return true;
    std::vector<std::unique_ptr<SceneObject>> none;
    return std::ranges::any_of(Providers(), [&](Provider provider) { return provider(std::string(name), none, true); });
}

bool AddProvider(Provider provider) {
    Providers().push_back(provider);
    return true;
}
std::unique_ptr<SceneObject> MakeRoot(std::string name) { return World::Get().MakeInactive(std::move(name)); }
}
