#pragma once

#include "game/foundation/instances.h"

#include <vector>

/// A billboard beside the road, with faces of which one is shown.
class ObjectsBanners : public Component {
public:
    /// One of them, counted on and on.
    void Show(size_t face);

    FIELDS_OF(Component, faces)

protected:
    void OnCreated() override;

private:
    std::vector<Ref<SceneObject>> faces;
};

/// Puts this season's billboards into a level in place of those it was built with.
class ControllerADSBanners : public DontDestroyOnLoadInstance<ControllerADSBanners> {
public:
    /// For a service that would want to know what the player sees. These billboards are painted, so none does.
    void Init() {}
    void SomeSetBidstakOrGadsme();

    FIELDS_OF(DontDestroyOnLoadInstance<ControllerADSBanners>)
};
