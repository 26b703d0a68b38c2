#include "game/actors/offset_texture.h"

#include "engine/scene/time.h"

COMPONENT(OffsetTexture)

void OffsetTexture::OnFrame() {
    if (!_isActive || _percent == 0) return;
    _offsetX += speed * _percent * Time::Scale();
    _offsetX -= std::floor(_offsetX);
    GetTransform().SetLocalPosition(_start + GetTransform().LocalRotation() * Vec3{0, 0, _offsetX * link});
}
