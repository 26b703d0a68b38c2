#include "game/level/collectibles.h"

#include "engine/core/random.h"
#include "engine/scene/time.h"
#include "engine/sound/sound.h"
#include "game/actors/car_player.h"
#include "game/contracts/items.h"
#include "game/contracts/pool_keys.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/pool_v2.h"
#include "game/level/level_controller.h"

COMPONENT(CollectibleObject)
COMPONENT(ProgressBonus)
COMPONENT(CollectibleObject_Place)
COMPONENT(PickUpArt)
COMPONENT(CollectibleObjects_Level)
COMPONENT(BonusCollectibles_Controller)

void ThrowOut(Body& body) { body.AddForce({Random::Range(-3.0f, 3.0f), 8, Random::Range(-3.0f, 3.0f)}, ForceMode::Impulse); }

void BaseCollectible::Init(OnCollect onCollect, bool) {
    _isInited = true;
    _onCollect = std::move(onCollect);
}
void BaseCollectible::Collect() {
    _isCollected = true;
    if (const auto tell = std::exchange(_onCollect, nullptr)) tell(*this);
}

void CollectibleObject::OnEnabled() {
    _active = true;
    if (auto* body = Get<Body>()) body->SetKinematic(false);
    SetTouch(true);
    if (Art_Obj) Art_Obj->SetActive(true);
    if (Effect_Obj) Effect_Obj->SetActive(false);
}
void CollectibleObject::SetTouch(bool touch) {
    if (ColliderTrigger) ColliderTrigger->SetEnabled(touch);
}
void CollectibleObject::Collect() {
    BaseCollectible::Collect();
    if (TypeObj == Types::Ruby)
        if (auto* level = Level_Controller::Instance()) level->AddResource(ResourcesType::Ruby, int(Count));
}
void CollectibleObject::OnTriggerEnter(Collider& other) {
    auto* car = _active ? other.Object().Get<Car_Player>() : nullptr;
    if (!car) return;
    _active = false;
    if (auto* sound = Effect_Obj ? Effect_Obj->Get<SoundEmitter>() : nullptr) sound->SetEnabled(car->IsDrivenByPlayer());
    car->CollectObject(TypeObj, Count);
    Collect();
    if (Place) Place->BonusCollected();
    if (TypeObj == Types::Ruby || WithoutPlace) {
        Start(End());
        return;
    }
    if (Effect_Obj) Effect_Obj->SetActive(true); // the effect belongs to the stand, so it stays visible when this object is hidden
    Object().SetActive(false);
}
Routine CollectibleObject::End() {
    Object().SetLayer(Layers::NoCollision);
    if (Art_Obj) Art_Obj->SetActive(false);
    if (Effect_Obj) Effect_Obj->SetActive(true);
    if (auto* body = Get<Body>()) body->SetKinematic(true);
    co_await Seconds(TimeToEndAfterCollect);
    Object().SetLayer(Layers::CollectibleObject);
    Object().SetActive(false);
}

void PickUpArt::OnFrame() {
    Transform& art = GetTransform();
    if (_isResting) {
        const float left = Angle(art.LocalRotation(), Quat());
        art.SetLocalRotation(Slerp(art.LocalRotation(), Quat(), left > 0 ? Clamp01(speed * Time::Delta() / left) : 1));
        art.SetLocalPosition(MoveTowards(art.LocalPosition(), {}, 2 * height * Time::Delta()));
        return;
    }
    _time += Time::Delta();
    art.SetLocalPosition({0, height + 0.08f * std::sin(_time * 3), 0});
    art.SetLocalEulerAngles({0, _time * speed, 0});
}

void ProgressBonus::Show(float fraction) {
    const int count = GetTransform().ChildCount();
    for (int i = 0; i < count; ++i) GetTransform().Child(i).Get<GroundMark>()->color = float(i) <= fraction * float(count) ? lit : dark;
}

void CollectibleObject_Place::OnFirstFrame() {
    _lamps = GetInChildren<ProgressBonus>();
    ShowProgress(0);
    auto* bonus = Bonus ? Bonus->Get<CollectibleObject>() : nullptr;
    if (!bonus) return;
    bonus->Place = this;
    if (bonus->Effect_Obj) bonus->Effect_Obj->GetTransform().SetParent(&GetTransform());
}
void CollectibleObject_Place::BonusCollected() {
    if (!_isWaiting) Start(Return());
}
Routine CollectibleObject_Place::Return() {
    _isWaiting = true;
    for (float left = TimeToNext; left > 0 && !Fight::IsOver(); left -= Time::Delta()) {
        ShowProgress(left / TimeToNext);
        co_await NextFrame();
    }
    if (Fight::IsOver()) { // the bonus stays away, or a car standing here would collect it again and again
        Ring->Object().SetActive(false);
        SpriteProgress->points.clear();
        co_return;
    }
    ShowProgress(0);
    _isWaiting = false;
    if (!Bonus) co_return;
    Bonus->GetTransform().SetLocalPosition({});
    Bonus->GetTransform().SetLocalRotation(Quat());
    Bonus->SetActive(true);
}

void CollectibleObject_Place::ShowProgress(float left) {
    constexpr int Corners = 36; // vertices of a full circle
    Ring->Object().SetActive(left <= 0);
    auto& arc = SpriteProgress->points;
    arc.clear();
    for (int i = 0; left > 0 && i <= int(left * Corners) + 1; ++i) {
        const float angle = std::min(float(i) / Corners, left) * 360 * DegToRad;
        arc.push_back({Ring->radius * std::sin(angle), 0.1f, Ring->radius * std::cos(angle)});
    }
    if (_lamps) _lamps->Show(1 - left);
}

void CollectibleObjects_Level::Init() {
    for (auto* bonus : Scenes::FindAll<CollectibleObject>()) {
        AddCollectibleObject(*bonus);
        using Types = CollectibleObject::Types;
        if (bonus->TypeObj != Types::HP && bonus->TypeObj != Types::Turbo && bonus->TypeObj != Types::Bomb) AddToMagnetList(*bonus);
    }
}
void CollectibleObjects_Level::AddCollectibleObject(CollectibleObject& bonus) {
    if (!ExistInList(bonus)) Collectibles.push_back(&bonus);
}
bool CollectibleObjects_Level::ExistInList(const CollectibleObject& bonus) const {
    return std::ranges::any_of(Collectibles, [&](const auto& each) { return each && each->Object().Id() == bonus.Object().Id(); });
}

Routine CollectibleObjects_Level::Drop(Vec3 position) {
    const Ref<CollectibleObject> ruby = PoolV2::Spawn<CollectibleObject>(BaseCollectible::ResourceType::Rubies, {position});
    if (!ruby) co_return;
    ruby->Object().SetLayer(Layers::Scraps);
    ruby->SetTouch(false);
    ruby->Get<Body>()->AddForce({Random::Value() * 2.5f, 2.5f, Random::Range(0.5f, 1.0f) * 2.5f}, ForceMode::Impulse);
    co_await Seconds(0.45f);
    if (!ruby->Object().IsActive()) co_return;
    ruby->SetTouch(true);
    ruby->Object().SetLayer(Layers::CollectibleObject);
    AddCollectibleObject(*ruby);
    AddToMagnetList(*ruby);
}

void BonusCollectibles_Controller::SpawnBonus(Vec3 position, Pool::Bonus bonusType, bool addForce) { Start(Spawn(position, bonusType, addForce)); }
Routine BonusCollectibles_Controller::Spawn(Vec3 position, Pool::Bonus bonusType, bool addForce) {
    const Ref<CollectibleObject> bonus = PoolV2::Spawn<CollectibleObject>(bonusType, {position});
    if (!bonus) co_return;
    bonus->Object().SetLayer(Layers::NoCollision);
    if (addForce) {
        bonus->SetTouch(false);
        if (auto* body = bonus->Get<Body>()) ThrowOut(*body);
        if (_collectibleObjects) {
            _collectibleObjects->AddCollectibleObject(*bonus);
            _collectibleObjects->AddToMagnetList(*bonus);
        }
        co_await Seconds(0.5f);
        if (!bonus) co_return;
        bonus->SetTouch(true);
    }
    bonus->Object().SetLayer(Layers::CollectibleObject);
}
