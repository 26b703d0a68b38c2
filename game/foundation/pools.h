#pragma once

#include "engine/core/log.h"
#include "engine/scene/scenes.h"
#include "game/foundation/inspector_map.h"

#include <string>
#include <vector>

class IPoolElement {
public:
    virtual ~IPoolElement() = default;
    virtual bool IsUsing() const = 0;
    virtual void SetUse() = 0;
    virtual void SetUnUse() = 0;
};

/// Base of what is taken from a pool; each kind gives itself back when it is done.
class BasePoolElement : public Component, public IPoolElement {
public:
    bool IsUsing() const override { return _isUsing; }
    void SetUse() override { _isUsing = true; }
    void SetUnUse() override { _isUsing = false; }

    FIELDS_OF(Component)

private:
    bool _isUsing = false;
};

/// The copies of one template. They outlive scenes: what is still out when a new scene takes over is switched off and free.
class PoolOfObjects {
public:
    /// A free copy, handed out but still switched off and where it was left: place it, then activate it. Null when there is
    /// no template.
    SceneObject* GetObject();
    SceneObject* FindUnUseItem() const;
    int Count() const { return int(_items.size()); }
    /// Switches everything off.
    void FreeAll();

    std::string _template; ///< path of the template; its root holds the pool element

    FIELDS(_template)

private:
    std::vector<Ref<SceneObject>> _items;
};

template<class TItem> class PoolOf : public PoolOfObjects {
public:
    TItem* Get() {
        SceneObject* object = GetObject();
        return object ? object->template Get<TItem>() : nullptr;
    }
    FIELDS_OF(PoolOfObjects)
};

/// A pool for each value of a key enum.
template<NamedEnum TType, class TItem> class PoolMap {
public:
    TItem* Get(TType type) {
        if (auto* pair = _itemsMap.GetInspectorKeyValuePairByKey(type)) return pair->_value.Get();
        Log::Error("PoolMap [{} - {}] Undefined Type: {}", EnumTableOf(type).Name(), TypeName<TItem>(), EnumName(type));
        return nullptr;
    }
    void FreeAll() {
        for (auto& pair : _itemsMap._keyValuePairs) pair._value.FreeAll();
    }
    InspectorMap<TType, PoolOf<TItem>>& Items() { return _itemsMap; }

    InspectorMap<TType, PoolOf<TItem>> _itemsMap;

    FIELDS(_itemsMap)
};
