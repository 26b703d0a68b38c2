#pragma once

#include "engine/ui/widget.h"
#include "game/foundation/multy_enums.h"

#include <vector>

/// The icon that flies when the player has won something.
class UI_MoveElement : public Component {
public:
    /// Shows the reward's icon, or keeps the current one. Refreshes the screen's badges two seconds later, even if nothing flies.
    void Init(const SerializedEnum& type, bool keepsPicture);
    FIELDS_OF(Component, Ico)

private:
    Ref<Image> Ico;
};

/// Moves an icon from where a reward was won to where it's stored.
class UI_MoveElementSystem : public Component {
public:
    /// Prepares a flight from one point of the canvas to another.
    void Init(const SerializedEnum& type, Vec2 destination, Vec2 origin);
    /// Does nothing on the map, where rewards don't fly anywhere.
    void StartMove();

    FIELDS_OF(Component, curveMove, curveScale, timeMove, objMove, moveElement, startMoveInEnableObject, IfUseStartMoveInEnableObject_Start,
              IfUseStartMoveInEnableObject_Finish)
    METHODS_OF(Component, StartMove)

protected:
    void OnEnabled() override;

private:
    using Curve = std::vector<Vec2>; // x: position, y: value of each key

    static float Evaluate(const Curve& curve, float x);
    Routine StartAutomatically();
    Routine Fly();

    Curve curveMove = {{0, 0}, {0.3f, 0.55f}, {0.65f, 0.9f}, {1, 1}}; ///< vertical progress by horizontal progress, both 0 to 1
    Curve curveScale = {{0, 1}, {0.3f, 1.1f}, {1, 0.5f}};             ///< scale by elapsed fraction of `timeMove`
    float timeMove = 0.5f;                                            ///< game seconds
    Ref<Widget> objMove;
    Ref<UI_MoveElement> moveElement;
    bool startMoveInEnableObject = false;
    Ref<Widget> IfUseStartMoveInEnableObject_Start, IfUseStartMoveInEnableObject_Finish;

    bool _reverseMove = false; // flies to the left: the same curve, backward
    Vec2 _left, _span;         // left end of the flight, and the offset to its right end
    RoutineHandle _flight;
};
