#include "game/foundation/pools.h"

#include "engine/core/log.h"

INTERFACE(IPoolElement)
COMPONENT(BasePoolElement)

SceneObject* PoolOfObjects::FindUnUseItem() const {
    for (const auto& item : _items)
        if (item && !item->Get<IPoolElement>()->IsUsing()) return item.Get();
    return nullptr;
}

SceneObject* PoolOfObjects::GetObject() {
    SceneObject* free = FindUnUseItem();
    if (!free) {
        const SceneObject* original = Templates::Find(_template);
        if (!original || !original->Get<IPoolElement>()) {
            Log::Error("The pool has no template \"{}\"", _template);
            return nullptr;
        }
        free = &Templates::Copy(*original);
        Scenes::MakePersistent(*free);
        std::erase_if(_items, [](const auto& item) { return !item; });
        _items.push_back(free);
    }
    free->Get<IPoolElement>()->SetUse();
    return free;
}

void PoolOfObjects::FreeAll() {
    for (const auto& item : _items) {
        if (!item) continue;
        item->SetActive(false);
        item->Get<IPoolElement>()->SetUnUse();
    }
}
