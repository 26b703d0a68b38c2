#include "game/places/lamps.h"

#include "engine/physics/physics.h"
#include "engine/render/atmosphere.h"
#include "engine/render/marks.h"
#include "game/contracts/layers.h"

COMPONENT(OnlyInTheDark)
COMPONENT(Headlight)

void OnlyInTheDark::OnFirstFrame() { Object().SetActive(Atmosphere::Current().movers.has_value()); }

void Headlight::OnFirstFrame() {
    _beam = Get<LineRenderer>();
    if (!_beam || _beam->points.empty()) return;
    _end = _beam->points.back();
    _width = _beam->widthAtEnd;
}
void Headlight::OnLateFrame() {
    if (!_beam || _beam->points.empty()) return;
    const Vec3 start = _beam->points.front(), from = GetTransform().TransformPoint(start), beam = GetTransform().TransformPoint(_end) - from;
    const float length = beam.Length();
    RayHit hit;
    const bool meetsWall = Physics::Raycast(from, beam.Normalized(), length, hit, Physics::Mask(Layers::Object), false);
    const float fraction = meetsWall ? hit.distance / length : 1;
    _beam->points.back() = Lerp(start, _end, fraction);
    _beam->widthAtEnd = Lerp(_beam->width, _width, fraction);
    _beam->lightAtEnd = 1 - fraction;
}
