#include "game/ui/drag_and_drop.h"

#include "engine/scene/time.h"
#include "engine/ui/canvas.h"

#include <cmath>

COMPONENT(DragAndDropButton)
COMPONENT(DragAndDrop)

bool DragAndDropButton::WantsDrag(Vec2 offset) const {
    if (!GetItem || !GetItem()) return false;
    return std::abs(offset.x) > std::abs(offset.y) || Time::RealNow() - _downAt > TimeToDrag;
}

void DragAndDropButton::OnPointerDown(Vec2) { _downAt = Time::RealNow(); }

void DragAndDropButton::OnPointerDrag(Vec2 point) {
    constexpr float Slip = 14; // units that a finger may slip during a tap
    const auto* widget = Get<Widget>();
    const bool isOutside = (point - widget->Center()).Length() > widget->Width() / 2 + Slip;
    if (auto* carrier = GetInParents<DragAndDrop>(); carrier && isOutside && GetItem && GetItem()) carrier->DragButton(GetItem(), point);
}

void DragAndDropButton::OnPointerUp(Vec2 point, bool) {
    auto* carrier = GetInParents<DragAndDrop>();
    const Item item = carrier ? carrier->Release() : nullptr;
    const Widget* below = item ? Canvas::WidgetAt(point) : nullptr;
    auto* target = below ? below->GetInParents<DragAndDropButton>() : nullptr;
    if (target && target != this) target->OnDropAction(item);
}

void DragAndDropButton::OnPointerCancel(Vec2) {
    if (auto* carrier = GetInParents<DragAndDrop>()) carrier->Release();
}

void DragAndDrop::DragButton(const Item& item, Vec2 point) {
    _tile->Get<Widget>()->MoveTo(point);
    if (_item) return; // the drag goes on with its first item, even if the slot has changed since
    _item = item;
    _tile->Insert(EquipmentModel(*item));
    _tile->Object().SetActive(true);
    OnDrag(_item);
}

DragAndDrop::Item DragAndDrop::Release() {
    if (!_item) return nullptr;
    _tile->Object().SetActive(false);
    const Item item = std::exchange(_item, nullptr);
    OnDragUp();
    return item;
}
