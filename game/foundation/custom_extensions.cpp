#include "game/foundation/custom_extensions.h"

namespace CustomExtensions {
bool TryStopCorutine(RoutineHandle& routine) {
    if (!routine.IsRunning()) return false;
    routine.Stop();
    return true;
}

Vec2 RotatePoint(Vec2 pointToRotate, Vec2 centerPoint, double angleInDegrees) {
    const Vec2 d = pointToRotate - centerPoint;
    const double angle = angleInDegrees * 3.14159265358979323846 / 180, c = std::cos(angle), s = std::sin(angle);
    return {float(centerPoint.x + d.x * c - d.y * s), float(centerPoint.y + d.x * s + d.y * c)};
}
}
