#include "game/services/ads_banners.h"

COMPONENT(ObjectsBanners)
COMPONENT(ControllerADSBanners)

void ObjectsBanners::OnCreated() {
    for (const auto& face : faces) face->SetActive(false);
}
void ObjectsBanners::Show(size_t face) {
    if (!faces.empty()) faces[face % faces.size()]->SetActive(true);
}

void ControllerADSBanners::SomeSetBidstakOrGadsme() {
    const SceneObject* fresh = Templates::Find("stat_billboard_02");
    if (!fresh) return;
    size_t next = 0; // neighboring billboards show different ads
    for (ObjectsBanners* old : Scenes::FindAll<ObjectsBanners>(Scenes::Which::All)) {
        if (!old->Object().IsActive()) continue;
        const Transform& transform = old->GetTransform();
        SceneObject& made = Templates::Copy(*fresh, {transform.Position(), transform.Rotation()}, transform.Parent());
        made.Get<ObjectsBanners>()->Show(next++);
        old->Object().Destroy();
    }
}
