#include "game/level/resource_pickups.h"

#include "engine/core/random.h"
#include "engine/navigation/navigation.h"
#include "game/actors/car_player.h"
#include "game/contracts/items.h"
#include "game/data/config/game_constants.h"
#include "game/foundation/pool_v2.h"
#include "game/level/level_controller.h"

COMPONENT(ResourceCollectible)
COMPONENT(ResourcesCollectibles_Controller)

void ResourceCollectible::OnEnabled() {
    if (_isInited && Object().Layer() == Layers::Scraps) Start(Rest());
}
void ResourceCollectible::SetTouch(bool touch) {
    if (ColliderTrigger) ColliderTrigger->SetEnabled(touch);
}
void ResourceCollectible::Init(OnCollect onCollect, bool addForce) {
    BaseCollectible::Init(std::move(onCollect), addForce);
    if (Body_Obj) Body_Obj->SetActive(true);
    if (Effect_Obj) Effect_Obj->SetActive(false);
    Object().SetLayer(Layers::Scraps);
    SetTouch(true);
    if (auto* body = Get<Body>()) {
        body->SetKinematic(false);
        if (addForce) body->AddForce(Vec3{throwDirection.x, 1, throwDirection.y} * Force, ForceMode::Impulse);
    }
    _isCollected = false;
    Start(Rest());
}
Routine ResourceCollectible::Rest() {
    co_await Seconds(TimeToCanCollect);
    if (!_isCollected) Object().SetLayer(Layers::CollectibleObject);
}
void ResourceCollectible::OnTriggerEnter(Collider& other) {
    if (!_isCollected && other.Object().Tag() == GameConstants::TagPlayer) Collect();
}
void ResourceCollectible::Collect() {
    BaseCollectible::Collect();
    Start(End());
}
Routine ResourceCollectible::End() {
    if (auto* body = Get<Body>()) body->SetKinematic(true);
    if (Body_Obj) Body_Obj->SetActive(false);
    if (Effect_Obj) Effect_Obj->SetActive(true);
    co_await Seconds(TimeToEndAfterCollect);
    Object().SetActive(false);
}

void ResourcesCollectibles_Controller::Init() {
    _resources.clear();
    const auto* level = Level_Controller::Instance();
    if (level && level->LevelInfo)
        for (const auto& resource : level->LevelInfo->ResourcesList) _resources.push_back({resource.ResourceType, resource.Percent()});
    Start(ScanScene());
}
Routine ResourcesCollectibles_Controller::ScanScene() {
    co_await Frames(2);
    for (auto* pickUp : Scenes::FindAll<ResourceCollectible>()) {
        pickUp->Init([this](BaseCollectible& taken) { OnCollect(taken); }, false);
        _resourcesCollectible.push_back(pickUp);
    }
}

ResourcesCollectibles_Controller::Type ResourcesCollectibles_Controller::Draw() const {
    float total = 0, before = 0;
    for (const Resource& resource : _resources) total += resource.Percent;
    const float roll = Random::Range(0.0f, total);
    for (const Resource& resource : _resources) {
        before += resource.Percent;
        if (roll <= before) return resource.TypeRes;
    }
    return Type::none;
}
ResourceCollectible* ResourcesCollectibles_Controller::Throw(Vec3 position, Type type, Vec2 direction) {
    auto* pickUp = PoolV2::Spawn<ResourceCollectible>(type, {position});
    if (!pickUp) return nullptr;
    const Ref<ResourcesCollectibles_Controller> self = this;
    pickUp->throwDirection = direction;
    pickUp->Init(
        [self](BaseCollectible& taken) {
            if (self) self->OnCollect(taken);
        },
        true);
    _resourcesCollectible.push_back(pickUp);
    return pickUp;
}
namespace {
Vec2 RandomDirection() { return {Random::Value(), Random::Value()}; }
}
void ResourcesCollectibles_Controller::ResourcesSpawn(Vec3 position, int num) {
    // The first pickups fly in fixed directions, since random ones would often make them overlap. Turbo lands closer than the others,
    // as it is thrown with less force.
    static constexpr Vec2 Directions[] = {{0, 0.92f}, {0.92f, 0}, {1, 1}, {0.7f, 1.7f}, {1.7f, 0.7f}};
    const bool isMirrored = Random::Value() < 0.5f;
    size_t thrown = 0;
    for (int i = 0; i < num; ++i) {
        const Type type = Draw();
        if (type == Type::none || type == Type::GoldKey_Box) continue;
        const Vec2 direction = thrown < std::size(Directions) ? Directions[thrown++] * Random::Range(0.95f, 1.0f) : RandomDirection();
        Throw(position, type, isMirrored ? Vec2{direction.y, direction.x} : direction);
    }
}
void ResourcesCollectibles_Controller::ResourcesTry(Vec3 position) {
    const auto* level = Level_Controller::Instance();
    if (!level || !level->LevelInfo || level->LevelInfo->ObjectsPercent < float(Random::Range(0, 100))) return;
    constexpr float Reach = 1.5f, // distance from the road, in units, at which a car can still collect things
        Farthest = 15;            // distance from the road to the farthest breakable objects
    Vec3 road;
    const bool isLost = !Navigation::NearestPoint(position, Reach, road) && Navigation::NearestPoint(position, Farthest, road);
    ResourcesSpawn(isLost ? road : position, 1);
}
void ResourcesCollectibles_Controller::SpawnResource(Vec3 position, Type type, bool addforce) { Start(ThrowHigh(position, type, addforce)); }
Routine ResourcesCollectibles_Controller::ThrowHigh(Vec3 position, Type type, bool addforce) {
    const Ref<ResourceCollectible> pickUp = Throw(position, type, RandomDirection());
    if (!pickUp) co_return;
    if (addforce) {
        pickUp->SetTouch(false);
        if (auto* body = pickUp->Get<Body>()) ThrowOut(*body);
        co_await Seconds(0.5f);
        if (!pickUp) co_return;
        pickUp->SetTouch(true);
    }
    pickUp->Object().SetLayer(Layers::CollectibleObject);
}

void ResourcesCollectibles_Controller::OnCollect(BaseCollectible& pickUp) {
    std::erase_if(_resourcesCollectible, [&](const auto& each) { return !each || each.Get() == &pickUp; });
    auto* level = Level_Controller::Instance();
    if (!level) return;
    switch (pickUp.Type) {
    case Type::Turbo:
        if (auto* player = level->Player()) player->TurboAdd(25, true);
        break;
    case Type::Alloy: level->AddResource(ResourcesType::Alloy, 1); break;
    case Type::Chems: level->AddResource(ResourcesType::Chem, 1); break;
    case Type::Electronics: level->AddResource(ResourcesType::Electronic, 1); break;
    case Type::Energycell: level->AddResource(ResourcesType::Energycell, 1); break;
    case Type::GoldKey_Box: ++level->Tally.GoldKey; break;
    case Type::SilverKey_Box: ++level->Tally.SilverKey; break;
    default: break;
    }
}
