#pragma once

#include "engine/ui/pointers.h"
#include "game/ui/equipment_views.h"

/// A place from which a finger can pull an item, or onto which it can drop one. It pulls sideways, or upright after it was held for
/// a while, since lists scroll so. All such places lie below a `DragAndDrop`.
class DragAndDropButton : public PointerTarget {
public:
    using Item = Progress::Equipments::Item;

    std::function<Item()> Holds; ///< what lies here; none, or null: there is nothing to pull
    Event<const Item&> OnDropAction;

    bool WantsDrag(Vec2 way) const override;
    void OnPointerDown(Vec2 point) override;
    void OnPointerDrag(Vec2 point) override;
    void OnPointerUp(Vec2 point, bool inside) override;
    void OnPointerCancel(Vec2 point) override;

    FIELDS_OF(PointerTarget, TimeToDrag)

private:
    float TimeToDrag = 0.3f; // real seconds
    double _downAt = 0;
};

/// The tile of the item that is being pulled, below the finger.
class DragAndDrop : public Component {
public:
    using Item = Progress::Equipments::Item;

    Event<const Item&> OnDrag; ///< one is being pulled, and whoever takes it may say so
    Event<> OnDragUp;          ///< it was let go; comes before the drop

    void DragButton(const Item& item, Vec2 point);
    /// Gives back what was pulled, if something was.
    Item Release();

    FIELDS_OF(Component, _tile)

private:
    Ref<ItemTile> _tile;
    Item _item;
};
