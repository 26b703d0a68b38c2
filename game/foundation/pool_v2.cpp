#include "game/foundation/pool_v2.h"

#include "engine/animation/animator.h"

COMPONENT(GFX)

namespace PoolV2 {
namespace {
struct Pools {
    Pools() {
        // A new scene begins without what the old one left.
        Scenes::onLoaded.AddForever([](const Scene&, LoadMode mode) {
            if (mode == LoadMode::Single) FreeAll();
        });
    }
    std::map<std::pair<const EnumTable*, int>, PoolOfObjects> byKind;
};
Pools& ThePools() {
    static Pools pools;
    return pools;
}
std::string FolderOf(std::string_view kinds) {
    static const std::map<std::string_view, const char*> folders = {
        {"BulletType", "bullets"}, {"Enemy", "enemies"}, {"Bomb", "bombs"}, {"Exp", "explosions"}, {"GFXs", "effects"}, {"Trap", "traps"},
        {"ProjectilesImpacts", "impacts"}, {"Bonus", "bonuses"}, {"Type", "pickups"}, {"GiftBox_Type", "gift_boxes"}};
    const auto found = folders.find(kinds);
    return found == folders.end() ? std::string(kinds) : found->second;
}
}

PoolOfObjects& Of(const EnumTable& kinds, int kind) {
    PoolOfObjects& pool = ThePools().byKind[{&kinds, kind}];
    if (pool._template.empty()) {
        const auto* member = kinds.Find(kind);
        if (!member) Log::Error("PoolMap [{}] Undefined Type: {}", kinds.Name(), kind);
        pool._template = FolderOf(kinds.Name()) + "/" + (member ? member->name : "none");
    }
    return pool;
}
void FreeAll() {
    for (auto& [kind, pool] : ThePools().byKind) pool.FreeAll();
}
}

void GFX::OnEnabled() {
    if (seconds > 0) Start(End());
}
Routine GFX::End() {
    co_await Seconds(seconds);
    Object().SetActive(false);
}
