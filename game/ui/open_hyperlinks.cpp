#include "game/ui/open_hyperlinks.h"

#include "engine/device/device.h"
#include "game/services/build_settings.h"

COMPONENT(OpenHyperlinks)

void OpenHyperlinks::OnPointerUp(Vec2 point, bool inside) {
    const Text* text = pTextMeshPro ? pTextMeshPro.Get() : Get<Text>();
    if (!inside || !text) return;
    const std::string link = text->LinkAt(point);
    if (!link.empty()) Device::OpenPage(link.front() == '/' ? BuildSettings::Get().site + link : link);
}
