#pragma once

#include "engine/ui/widget.h"
#include "game/foundation/multy_enums.h"

#include <vector>

/// The picture that flies when something was won.
class UI_MoveElement : public Component {
public:
    /// Shows what was won, unless it keeps its picture. Two seconds later the screen's markers are reckoned anew, whether it
    /// flies or not.
    void Init(const SerializedEnum& type, bool keepsPicture);
    FIELDS_OF(Component, Ico)

private:
    Ref<Image> Ico;
};

/// Lets a picture fly from where a reward was won to where it is kept.
class UI_MoveElementSystem : public Component {
public:
    /// From one point of the canvas to another.
    void Init(const SerializedEnum& type, Vec2 destination, Vec2 origin);
    /// Not on the map: there rewards don't go anywhere.
    void StartMove();

    FIELDS_OF(Component, curveMove, curveScale, timeMove, objMove, moveElement, startMoveInEnableObject, IfUseStartMoveInEnableObject_Start,
              IfUseStartMoveInEnableObject_Finish)
    METHODS_OF(Component, StartMove)

protected:
    void OnEnabled() override;

private:
    using Curve = std::vector<Vec2>; // place and value of each key

    static float Evaluate(const Curve& curve, float place);
    Routine StartByItself();
    Routine Fly();

    Curve curveMove = {{0, 0}, {0.3f, 0.55f}, {0.65f, 0.9f}, {1, 1}}; ///< how far up it is, by how far to the right: 0 to 1 both
    Curve curveScale = {{0, 1}, {0.3f, 1.1f}, {1, 0.5f}};             ///< its size, by the share of time
    float timeMove = 0.5f;                                            ///< game seconds
    Ref<Widget> objMove;
    Ref<UI_MoveElement> moveElement;
    bool startMoveInEnableObject = false;
    Ref<Widget> IfUseStartMoveInEnableObject_Start, IfUseStartMoveInEnableObject_Finish;

    bool _reverseMove = false; // to the left: the same bow, from its end to its beginning
    Vec2 _left, _way;          // the left end of the flight and what leads from there to the right one
    RoutineHandle _flight;
};
