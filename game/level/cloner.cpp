#include "game/level/cloner.h"

#include "engine/scene/scenes.h"

#include <utility>

COMPONENT(Cloner)

void Cloner::OnCreated() {
    if (!std::exchange(IsClone, false)) return; // cleared first, or the copies would copy themselves
    Transform& own = GetTransform();
    for (int row = 0; row < Height; ++row)
        for (int column = 0; column < Width; ++column)
            if (row + column > 0)
                Templates::Copy(Object(), own.Parent())
                    .GetTransform()
                    .SetLocalPosition(own.LocalPosition() + Vec3{Offset * float(row), 0, Offset * float(column)});
}
