#pragma once

#include "engine/scene/scenes.h"
#include "engine/ui/effects.h"

class Backdrop;

/// The jaws between two scenes: they close over the old one and open on the next, whoever loads it. Where a screen has jaws of
/// its own, those are the ones that move.
class SceneJaws : public Component {
public:
    static constexpr float CloseTime = 0.25f, OpenTime = 0.35f; // seconds

    /// From now on they open on every scene that replaces the others.
    static void Watch();
    /// Nothing below them can be pressed any more until they open.
    static void Close();
    /// What they open on can be pressed at once. Does nothing while they stand open.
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

    Ref<Jaws> _between; // over scenes without jaws of their own
    Ref<Jaws> _own;
    Ref<Backdrop> _backdrop; // behind `_own`; they open when it can be seen
    float _rest = 0;         // bite of `_own` when nothing moves
    bool _isClosing = false, _isHeard = true;
    float _bite = 0, _from = 0;
    float _age = OpenTime; // seconds since they began to move
};
