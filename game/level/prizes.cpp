#include "game/level/prizes.h"

#include "engine/core/random.h"
#include "engine/sound/sound.h"
#include "game/contracts/items.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/game_constants.h"
#include "game/data/progress/game_section.h"
#include "game/data/progress/levels.h"
#include "game/level/level_controller.h"

COMPONENT(BoxOnLevel_Giftboxes)
COMPONENT(GiftBoxCollectible)
COMPONENT(GiftBoxesCollectibles_Controller)
COMPONENT(RocketPartOnLevel_Part)

namespace {
using GiftBox_Type = Contracts::GiftBoxesConfig::GiftBox_Type;

bool IsPlayer(const Collider& other) { return other.Object().Tag() == GameConstants::TagPlayer; }

void CountBox(GiftBox_Type type) {
    auto* level = Level_Controller::Instance();
    if (!level) return;
    level->onGiftBox();
    level->Tally.giftBoxesRewards.push_back(type);
}
/// Plays the sound, and shows the effect at that position.
void PlayPickUp(Vec3 position, const char* sound) {
    Sound::PlayOnce(sound);
    PoolV2::Show(Pool::GFXs::gfx_Revive, {position});
}
Routine Leave(Ref<SceneObject> object, float seconds) {
    co_await Seconds(seconds);
    if (object) object->SetActive(false);
}
}

void BoxOnLevel_Giftboxes::Init(GiftBox_Type typeInit) {
    _type = typeInit;
    if (BoxGold) BoxGold->SetActive(_type == GiftBox_Type::Golden);
    if (BoxSilver) BoxSilver->SetActive(_type != GiftBox_Type::Golden);
}
void BoxOnLevel_Giftboxes::OnTriggerEnter(Collider& other) {
    if (!IsPlayer(other) || std::exchange(_isTaken, true)) return;
    for (const auto& box : {BoxGold, BoxSilver})
        if (box) box->SetActive(false);
    if (const auto& effect = _type == GiftBox_Type::Golden ? PremiumGFX : MechanistGFX) effect->SetActive(true);
    Sound::PlayOnce("event:/UI/Pickups/gift_box");
    if (auto* level = Level_Controller::Instance()) level->Tally.BoxOnLevel_Collect = true;
    CountBox(_type);
    Object().SetLayer(Layers::NoCollision);
    Start(Leave(&Object(), 3.5f));
}

void GiftBoxCollectible::OnEnabled() {
    _active = true;
    if (Art) Art->SetActive(true);
    if (auto* body = Get<Body>()) body->SetKinematic(false);
    for (auto* collider : Object().GetAllInChildren<Collider>()) collider->SetEnabled(true);
}
void GiftBoxCollectible::Collect() {
    BaseCollectible::Collect();
    _active = false;
    if (Art) Art->SetActive(false);
    for (auto* collider : Object().GetAllInChildren<Collider>()) collider->SetEnabled(false);
    if (auto* body = Get<Body>()) body->SetKinematic(true);
    PlayPickUp(GetTransform().Position(), "event:/UI/Pickups/gift_box");
}
void GiftBoxCollectible::OnTriggerEnter(Collider& other) {
    if (!_active || !IsPlayer(other)) return;
    Collect();
    CountBox(TypeObj);
    Start(Leave(&Object(), 3));
}

Routine GiftBoxesCollectibles_Controller::Spawn(Vec3 position, GiftBox_Type boxType, bool addForce) {
    const Ref<GiftBoxCollectible> box = PoolV2::Spawn<GiftBoxCollectible>(boxType, {position});
    if (!box) co_return;
    box->Object().SetLayer(Layers::NoCollision);
    if (addForce) {
        if (auto* body = box->Get<Body>()) ThrowOut(*body);
        co_await Seconds(0.5f);
        if (!box) co_return;
    }
    box->Object().SetLayer(Layers::CollectibleObject);
}

void RocketPartOnLevel_Part::OnCreated() {
    if (!Progress::game().Tutorial_RocketDestroy_Cinematic_Compleate) Object().Destroy();
}
void RocketPartOnLevel_Part::OffAll() {
    for (const Part& part : Parts)
        if (part.Part_Obj) part.Part_Obj->SetActive(false);
}
void RocketPartOnLevel_Part::Init(int id) {
    _partID = id;
    OffAll();
    for (const Part& part : Parts)
        if (part.ID == id && part.Part_Obj) {
            part.Part_Obj->SetActive(true);
            break;
        }
}
void RocketPartOnLevel_Part::OnTriggerEnter(Collider& other) {
    auto* level = Level_Controller::Instance();
    if (!IsPlayer(other) || !level || Object().Layer() == Layers::NoCollision) return;
    PlayPickUp(GetTransform().Position(), "event:/UI/Pickups/rocket_part");
    if (Crater) Crater->SetParent(nullptr);
    OffAll();
    level->Tally.RocketPartOnLevel_Collect_ID = _partID;
    Object().SetLayer(Layers::NoCollision);
    Start(Leave(&Object(), 3.5f));
}

void PlacePrizes(int rocketPartID) {
    const auto boxes = Scenes::FindAll<BoxOnLevel_Giftboxes>();
    const auto& levels = Progress::levels();
    const int chosen = levels.IsBoxActivate_onCurrentLevel() ? Random::Range(0, int(boxes.size())) : -1;
    for (int i = 0; i < int(boxes.size()); ++i) {
        if (i == chosen) boxes[size_t(i)]->Init(levels.BoxOnLevel_Type);
        else boxes[size_t(i)]->Object().SetActive(false);
    }
    auto* part = Scenes::FindFirst<RocketPartOnLevel_Part>();
    if (!part) return;
    const auto saved = Progress::game().GetRocketPart(rocketPartID);
    if (rocketPartID != -1 && saved && !saved->IsFound) part->Init(rocketPartID);
    else part->Object().Destroy();
}
