#include "game/actors/offset_texture.h"

COMPONENT(OffsetTexture)

void OffsetTexture::OnFrame() {
    if (!_isActive || _percent == 0) return;
    _offsetX += speed * _percent;
    _offsetX -= std::floor(_offsetX);
    GetTransform().SetLocalPosition(_start + GetTransform().LocalRotation() * Vec3{0, 0, _offsetX * link});
}
