#pragma once

#include "engine/scene/scenes.h"
#include "engine/ui/effects.h"

class Backdrop;

/// The jaws between two scenes: they close over the old one and open on the next, however it is loaded. If a scene has jaws of its
/// own, those move instead.
class SceneJaws : public Component {
public:
    static constexpr float CloseTime = 0.25f, OpenTime = 0.35f; // seconds

    /// From now on the jaws open on every scene that replaces the others.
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
    Ref<Jaws> _own;
    Ref<Backdrop> _backdrop; // behind `_own`; the jaws open when it has been drawn
    float _rest = 0;         // `bite` of the scene's own jaws while they are open
    bool _isClosing = false, _isHeard = true;
    float _bite = 0, _from = 0;
    float _age = OpenTime; // seconds since the jaws started to move
};
