#pragma once

#include "engine/render/mesh_renderer.h"
#include "engine/ui/controls.h"
#include "engine/ui/text_widget.h"

#include <array>
#include <functional>
#include <string>
#include <vector>

/// Marks the static scenery of a level.
class StaticObject : public Component {
public:
    std::vector<Ref<MeshRenderer>> sst; ///< meshes that can have an outline
    std::vector<Ref<SceneObject>> grn;  ///< the painted ground below the scenery
    FIELDS_OF(Component, sst, grn)
};

/// Marks an object that can be picked up.
class ResourcesAndCollectible : public Component {
    FIELDS_OF(Component)
};

/// Loads a level for the test scene, whose switches turn parts of that level off and on. Also marks the level's static scenery.
class Test_Drawing : public Component {
public:
    FIELDS_OF(Component, level)

protected:
    void OnFirstFrame() override;

private:
    Routine Mark();
    std::string level;
};

/// Turns one kind of object off and on again, to see what it costs.
class TESTOFFOBJETCS : public Component {
public:
    FIELDS_OF(Component, statObj, Bonuses, Enemy, CIvil, outline, outlineStatic, ground)

protected:
    void OnCreated() override;

private:
    Ref<Toggle> statObj, Bonuses, Enemy, CIvil, outline, outlineStatic, ground;
};

/// Turns outlines and shadows on and off. The player's own settings return with the next scene.
class TESTQUALITY : public Component {
public:
    FIELDS_OF(Component, outliners, shadow)

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    Ref<Toggle> outliners, shadow;
};

/// Q hides all meshes, E all shadows; pressing again restores them.
class ForTest : public Component {
public:
    ForTest();
    FIELDS_OF(Component)

protected:
    void OnFrame() override;

private:
    std::function<void(bool)> _showMeshes, _castShadows;
    bool _isEnableMeshRender = true, _isEnableShadow = true;
};

/// The frame rate, and its average over the last 60 frames.
class FPSCounter : public Component {
public:
    int FPS() const { return _fps; }
    int AvrFPS() const;
    FIELDS_OF(Component)

protected:
    void OnFrame() override;

private:
    int _fps = 0;
    std::array<int, 60> _lastFps{};
    size_t _indexLastFPS = 0;
};

/// Shows the frame rate and the draw calls per frame, and sets the render scale.
class TestGamePlayFPS : public Component {
public:
    void SetUrpScale(int level); ///< 0 to 2
    FIELDS_OF(Component, _fpsCounter, _txtFPS)
    METHODS_OF(Component, SetUrpScale)

protected:
    void OnFrame() override;

private:
    Ref<FPSCounter> _fpsCounter;
    Ref<Text> _txtFPS;
};
