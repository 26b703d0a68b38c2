#pragma once

#include "engine/scene/scene_object.h"

/// A bar over an actor's head that faces the camera. Bars that would cover each other move apart; the player's stay in place.
class BarSystem : public Component {
public:
    void SetValue(float fraction);
    void Show(bool show) { _isShown = show; }

    float width = 2.2f, height = 0.26f, lift = 2.1f; ///< units; `lift` is measured upward on the screen
    Color color = Color::Hex(0xFF3B30);
    bool hidesWhenFull = true, hidesWhenEmpty = true;
    bool changesSides = false;            ///< for large actors: moves below the actor where it would cover the player's car or touch the HUD
    bool tellsLosses = false;             ///< highlights damage: lost hit points stay gray for a while, and a large loss makes the bar pop up
    Ref<SceneObject> texts;               ///< moves with the bar
    Ref<SceneObject> textLeft, textRight; ///< the parts of `texts` beside the bar; the others are above it
    Vec2 room;                            ///< units that the texts take up at each end of the bar and above it
    FIELDS_OF(Component, width, height, lift, color, hidesWhenFull, hidesWhenEmpty, changesSides, tellsLosses, texts, textLeft, textRight, room)

protected:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    friend struct BarDrawing;
    bool IsVisible() const { return _isShown && (_value > 0 || !hidesWhenEmpty) && (_value < 1 || !hidesWhenFull); }

    float _value = 1;
    bool _isShown = true;

    // Updated in every frame
    bool _isPlayers = false;
    bool _isBelow = false;
    float _side = 1;   // 1 above the actor, -1 below it; in between while the bar changes sides
    Vec2 _shift;       // units to the right of and above the actor, as seen on the screen
    Rect _area;        // part of the screen that the bar and its texts take up, in units at a distance of 1 from the camera
    float _pushed = 0; // how far other bars have pushed this one up, in the same units
    float _rank = 0;   // of two bars that touch, the one with the higher rank goes up

    float _trail = 1, _trailStep = 0, _sinceLoss = 0;
    float _size = 1, _popFrom = 1, _popTo = 1, _sincePop = 10; // scale factors of the bar; `_sincePop` in seconds
};
