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

/// The copies of one template. They outlive scenes: what is still out when the last of them goes is switched off and free.
class PoolOfObjects {
public:
    /// A free copy, handed out but still switched off and where it was left: place it, then activate it. Null when there is
    /// no template.
    SceneObject* GetObject();
    template<class TItem> TItem* Get() {
        SceneObject* object = GetObject();
        return object ? object->Get<TItem>() : nullptr;
    }
    SceneObject* FindUnUseItem() const;
    int Count() const { return int(_items.size()); }
    /// Switches everything off.
    void FreeAll();

    std::string _template; ///< path of the template; its root holds the pool element

private:
    std::vector<Ref<SceneObject>> _items;
};
