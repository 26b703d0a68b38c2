#include "game/shop/offers/try_offer.h"

#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/ui/effects.h"
#include "engine/ui/text_widget.h"
#include "game/contracts/game_states.h"
#include "game/contracts/purchases.h"
#include "game/contracts/service_hooks.h"
#include "game/data/config/equipment.h"
#include "game/data/equipment_loan.h"
#include "game/data/goods.h"
#include "game/data/progress/cars.h"
#include "game/data/progress/equipments.h"
#include "game/data/progress/levels.h"
#include "game/data/purchaser.h"
#include "game/foundation/localization.h"
#include "game/foundation/time_left.h"
#include "game/map/recurring/gift_tile.h"
#include "game/shell/game.h"

COMPONENT(EquipmentScenePreviewOffer)
COMPONENT(EquipmentsOffersTryAtLevelManager)

Routine EquipmentScenePreviewOffer::Play() {
    constexpr float Tick = 0.1f;
    for (float left = _secondsPlaying; left > 0; left -= Tick) {
        onTick(left);
        co_await RealSeconds(Tick);
    }
    onEnd();
}

void EquipmentsOffersTryAtLevelManager::OnCreated() {
    ServiceHooks::Get().onTrialOffer.Add(*this, [this](Purchaser_v2::Type offer) { Show(offer); });
}

void EquipmentsOffersTryAtLevelManager::Show(Purchaser_v2::Type offer) {
    auto& config = PremiumShopConfig::Instance();
    const auto* row = config.FindEquipmentTryAtLevelBySKU(offer);
    const auto goods = Goods::RewardsWithOwned(offer);
    const auto sold = std::ranges::find(goods, Reward::Type::Equipment, &Reward::type);
    if (!row) return Log::Error("{} - not exist at list equipmentTryAtLevels", EnumName(offer));
    if (sold == goods.end()) return Log::Error("Special offer: {} doesn't have any equipment!", EnumName(offer));
    SceneObject* stand = Templates::Make(row->pathToScenePrefab);
    SceneObject* made = Templates::Make(row->pathToLargeInfoPanel, &GetTransform());
    if (!stand || !made) return;
    if (SceneObject* item = stand->Find(EnumName(offer))) item->SetActive(true);
    const EquipmentData item{sold->equipment, sold->id, sold->tier};
    made->Find("Description")->Get<Text>()->SetText(Localizator::ByKey(EquipmentsManager::GetAbstractEquipmentBy(item.type, item.id)->Description));

    auto& picture = *made->GetInChildren<ModelView>();
    picture.SetCamera(stand->GetInChildren<Camera>());
    auto& preview = *stand->Get<EquipmentScenePreviewOffer>();
    const Ref<Text> seconds = made->Find("TimeLeft")->Get<Text>();
    preview.onTick.Add(*seconds, [seconds](float left) { seconds->SetText("<icon=play> " + StrMinutes(int(std::ceil(left)))); });
    preview.onEnd.Add(*seconds, [seconds, shown = Ref<ModelView>(&picture), stand = Ref<SceneObject>(stand)] {
        seconds->SetText("");
        shown->isLive = false; // keeps showing its last frame
        stand->SetActive(false);
    });
    preview.Run();

    const auto car = Progress::cars().GetCurrentCar();
    auto& button = *made->Find("Try");
    button.SetActive(car && EquipmentLoan::HasSlotFor(ProgressPlayerModel(Teams::Team_1, *car, Progress::equipments()), item));
    button.Get<Button>()->onClick.Add(*this, [item] { Try(item); });

    auto& window = *made->Get<SpecOfferWindow>();
    window.Init([](Purchaser_v2::Type type) { TellStored(Purchaser_v2::EnrollmentItemToProgress(type)); }, {}, {});
    window.Show();
    window.ReInit(offer);
}

void EquipmentsOffersTryAtLevelManager::Try(const EquipmentData& item) {
    const auto& levels = Progress::levels();
    EquipmentLoan::Take(item);
    Game::LoadLevel(levels.LastLoad_Pack, levels.LastLoad_Level, Game::Scenes::Level);
}
