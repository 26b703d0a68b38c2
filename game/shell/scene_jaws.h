#pragma once

#include "engine/scene/scenes.h"
#include "engine/ui/effects.h"

class Backdrop;

/// The transition between scenes: a pair of jaws closes over the old scene and opens on the next, however that is loaded. If a scene
/// has jaws of its own, those move instead.
class SceneJaws : public Component {
public:
    static constexpr float CloseTime = 0.25f, OpenTime = 0.35f; // seconds

    /// Creates the jaws if necessary. They then open on each scene that replaces the previous ones.
    static void Watch();
    /// Closes the jaws. They block all input below them until they open.
    static void Close();
    /// Opens the jaws if they are closed. The scene below accepts input immediately.
    static void Open();
    static bool AreShut();

    FIELDS_OF(Component)

protected:
    void OnCreated() override;
    void OnFrame() override;

private:
    void FindOwn(const Scene& scene);
    void Move(bool isClosing);
    void Show();

    Ref<Jaws> _fallback; // for scenes without jaws of their own
    Ref<Jaws> _jaws;
    Ref<Backdrop> _backdrop; // the scene's background picture; the jaws don't open before it has been drawn
    float _rest = 0;         // how far the scene's own jaws are closed while they rest, 0 to 1
    bool _isClosing = false, _hasPlayedSound = true;
    float _bite = 0, _from = 0;
    float _age = OpenTime; // seconds since the jaws started to move
};
