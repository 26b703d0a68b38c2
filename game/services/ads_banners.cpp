#include "game/services/ads_banners.h"

COMPONENT(ObjectsBanners)
COMPONENT(ControllerADSBanners)

void ObjectsBanners::OnCreated() {
    for (const auto& face : faces) face->SetActive(false);
}
void ObjectsBanners::ShowFirst() {
    if (!faces.empty()) faces.front()->SetActive(true);
}

void ControllerADSBanners::SomeSetBidstakOrGadsme() {
    const SceneObject* fresh = Templates::Find("stat_billboard_02");
    if (!fresh) return;
    for (ObjectsBanners* old : Scenes::FindAll<ObjectsBanners>(Scenes::Which::All)) {
        if (!old->Object().IsActive()) continue;
        const Transform& place = old->GetTransform();
        SceneObject& made = Templates::Copy(*fresh, {place.Position(), place.Rotation()}, place.Parent());
        made.Get<ObjectsBanners>()->ShowFirst();
        old->Object().Destroy();
    }
}
