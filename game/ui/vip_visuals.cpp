#include "game/ui/vip_visuals.h"

#include "game/contracts/shop.h"
#include "game/data/progress/game_section.h"

INTERFACE(UI_VIP_ChangerAbstract)
COMPONENT(UI_VIP_ChangerSpriteAndColor)
COMPONENT(UI_VIP_VisualManager)

void UI_VIP_ChangerSpriteAndColor::ReInit() { Get<Box>()->edgeColor = Progress::game().VIP_Active ? clrVIP : _clrDefault; }

void UI_VIP_VisualManager::OnFirstFrame() {
    ReInit();
    if (Shop()) Shop()->onBuyVIP().Add(*this, &UI_VIP_VisualManager::ReInit);
}
void UI_VIP_VisualManager::ReInit() {
    for (const auto& changer : arrUI_VIP_Abstaracts) changer->ReInit();
}
