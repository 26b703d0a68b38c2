#pragma once

#include "engine/core/tracked.h"
#include "engine/scene/routine.h"

#include <functional>
#include <string>

/// Whoever fetches the levels that aren't part of the installed game.
class ILevelContent {
public:
    virtual ~ILevelContent() = default;
    virtual bool ThisLevelInAddressables(const std::string& sceneName) const = 0;
    /// In place of all other scenes. `ComleateLoad` is called when it stands; never, when it can't be loaded.
    virtual Routine LoadScene(std::string nextScene, std::function<void()> ComleateLoad) = 0;
};
inline Ref<ILevelContent>& LevelContent() {
    static Ref<ILevelContent> owner;
    return owner;
}
