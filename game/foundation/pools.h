#pragma once

#include "engine/scene/scenes.h"

#include <string>
#include <vector>

class IPoolElement {
public:
    virtual ~IPoolElement() = default;
    virtual bool IsUsing() const = 0;
    virtual void SetUse() = 0;
    virtual void SetUnUse() = 0;
};

/// Base of pooled objects. Derived classes return themselves to the pool when they are no longer needed.
class BasePoolElement : public Component, public IPoolElement {
public:
    bool IsUsing() const override { return _isUsing; }
    void SetUse() override { _isUsing = true; }
    void SetUnUse() override { _isUsing = false; }

    FIELDS_OF(Component)

private:
    bool _isUsing = false;
};

/// A pool of instances of one template. The instances outlive scenes; between two scenes, those still in use return to the pool.
class PoolOfObjects {
public:
    /// Returns a free instance, marked as used but still inactive and in its last position: place it, then activate it. Null if there
    /// is no template.
    SceneObject* GetObject();
    template<class TItem> TItem* Get() {
        SceneObject* object = GetObject();
        return object ? object->Get<TItem>() : nullptr;
    }
    SceneObject* FindUnUseItem() const;
    int Count() const { return int(_items.size()); }
    /// Deactivates all instances and marks them as unused.
    void FreeAll();

    std::string _template; ///< path of the template; its root object needs an `IPoolElement`

private:
    std::vector<Ref<SceneObject>> _items;
};
