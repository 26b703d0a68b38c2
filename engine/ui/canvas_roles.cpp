#include "engine/ui/canvas_roles.h"

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll.h"
#include "engine/ui/visuals.h"

#include <array>
#include <typeinfo>

namespace {
enum Kind : uint16_t { IsWidget = 1, IsGroup = 2, IsOpacity = 4, IsMask = 8, IsScroll = 16, IsButton = 32, IsCanvas = 64, IsTarget = 128 };

uint16_t Find(const Component& component) {
    const auto is = [&]<class T>(const T*, Kind kind) { return dynamic_cast<const T*>(&component) ? int(kind) : 0; };
    return uint16_t(is((Widget*)nullptr, IsWidget) | is((Group*)nullptr, IsGroup) | is((OpacityGroup*)nullptr, IsOpacity) |
                    is((Mask*)nullptr, IsMask) | is((ScrollView*)nullptr, IsScroll) | is((Button*)nullptr, IsButton) |
                    is((Canvas*)nullptr, IsCanvas) | is((PointerTarget*)nullptr, IsTarget));
}

uint16_t KindOf(const Component& component) {
    struct Known {
        const std::type_info* type = nullptr;
        uint16_t kind = 0;
    };
    static std::array<Known, 4096> table; // a hash table, several times larger than the number of types
    const std::type_info* type = &typeid(component);
    for (size_t i = reinterpret_cast<uintptr_t>(type) >> 4;; ++i) {
        Known& known = table[i % table.size()];
        if (!known.type) known = {type, Find(component)};
        if (known.type == type) return known.kind;
    }
}
}

CanvasRoles::CanvasRoles(const SceneObject& object) {
    for (const auto& each : object.Components()) {
        const uint16_t kind = KindOf(*each);
        if (kind == 0 || !each->IsAlive()) continue;
        if (kind & IsWidget && !widget) widget = static_cast<Widget*>(each.get());
        if (kind & IsGroup && !group) group = static_cast<Group*>(each.get());
        if (kind & IsOpacity) opacity = static_cast<const OpacityGroup*>(each.get());
        if (kind & IsMask && each->IsEnabled()) mask = static_cast<const Mask*>(each.get());
        if (kind & IsScroll) scroll = static_cast<ScrollView*>(each.get());
        if (kind & IsButton) button = static_cast<const Button*>(each.get());
        if (kind & IsCanvas && each->IsEnabled()) canvas = static_cast<const Canvas*>(each.get());
        if (kind & IsTarget && each->IsEnabled()) takesPointer = true;
    }
}
