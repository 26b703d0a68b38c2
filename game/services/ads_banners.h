#pragma once

#include "game/foundation/instances.h"

#include <vector>

/// A billboard beside the road. Shows one of its faces.
class ObjectsBanners : public Component {
public:
    /// Shows one face; numbers beyond the last face wrap around.
    void Show(size_t face);

    FIELDS_OF(Component, faces)

protected:
    void OnCreated() override;

private:
    std::vector<Ref<SceneObject>> faces;
};

/// Replaces a level's own billboards with this season's.
class ControllerADSBanners : public DontDestroyOnLoadInstance<ControllerADSBanners> {
public:
    /// Meant for ad services that have to know what the player sees. Does nothing, since the billboards show only the game's own
    /// pictures.
    void Init() {}
    void SomeSetBidstakOrGadsme();

    FIELDS_OF(DontDestroyOnLoadInstance<ControllerADSBanners>)
};
