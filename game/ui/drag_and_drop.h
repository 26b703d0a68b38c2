#pragma once

#include "engine/ui/pointers.h"
#include "game/ui/equipment_views.h"

/// A slot from which items can be dragged, or onto which they can be dropped. Drags start sideways, or in any direction after a short
/// hold, as lists scroll vertically. Must be below a `DragAndDrop`.
class DragAndDropButton : public PointerTarget {
public:
    using Item = Progress::Equipments::Item;

    std::function<Item()> GetItem; ///< the item in this slot; unset or null: nothing to drag
    Event<const Item&> OnDropAction;

    bool WantsDrag(Vec2 offset) const override;
    void OnPointerDown(Vec2 point) override;
    void OnPointerDrag(Vec2 point) override;
    void OnPointerUp(Vec2 point, bool inside) override;
    void OnPointerCancel(Vec2 point) override;

    FIELDS_OF(PointerTarget, TimeToDrag)

private:
    float TimeToDrag = 0.3f; // real seconds
    double _downAt = 0;
};

/// Shows the dragged item under the finger.
class DragAndDrop : public Component {
public:
    using Item = Progress::Equipments::Item;

    Event<const Item&> OnDrag; ///< a drag has started: slots can show whether they take the item
    Event<> OnDragUp;          ///< the item was released; fired before the drop

    void DragButton(const Item& item, Vec2 point);
    /// Ends the drag. Returns the item, or null if there was none.
    Item Release();

    FIELDS_OF(Component, _tile)

private:
    Ref<ItemTile> _tile;
    Item _item;
};
