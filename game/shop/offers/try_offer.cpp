#include "game/shop/offers/try_offer.h"

#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/ui/effects.h"
#include "game/contracts/outside.h"
#include "game/data/purchaser.h"
#include "game/foundation/localization.h"

COMPONENT(EquipmentsOffersTryAtLevelManager)

void EquipmentsOffersTryAtLevelManager::OnCreated() {
    Outside::Get().onCouldTryEquipment.Add(*this, [this](Purchaser_v2::Type offer) { Show(offer); });
}

void EquipmentsOffersTryAtLevelManager::Show(Purchaser_v2::Type offer) {
    auto& config = PremiumShopConfig::Instance();
    const auto* row = config.FindEquipmentTryAtLevelBySKU(offer);
    if (!row) {
        Log::Error("{} - not exist at list equipmentTryAtLevels", EnumName(offer));
        return;
    }
    const SceneObject* stand = Templates::Make(row->pathToScenePrefab);
    SceneObject* made = Templates::Make(row->pathToLargeInfoPanel, &GetTransform());
    if (!stand || !made) return;
    if (SceneObject* item = stand->Find(EnumName(offer))) item->SetActive(true);
    for (const Reward& reward : Goods::AllOf(offer))
        if (reward.type == Reward::Type::Equipment)
            made->Find("Description")
                ->Get<Text>()
                ->SetText(Localizator::ByKey(EquipmentsManager::GetAbstractEquipmentBy(reward.equipment, reward.id)->Description));
    made->GetInChildren<ModelView>()->SetCamera(stand->GetInChildren<Camera>());

    auto& window = *made->Get<SpecOfferWindow>();
    window.Init(Purchaser_v2::EnrollmentItemToProgress, {}, {});
    window.Show();
    window.ReInit(offer);
}
