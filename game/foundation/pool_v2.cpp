#include "game/foundation/pool_v2.h"

#include <map>
#include <string>

COMPONENT(GFX)

namespace PoolV2 {
namespace {
struct Pools {
    Pools() {
        // Returns all pooled objects to their pools between two scenes: after the old scene is unloaded, and before the new one takes
        // objects from the pools.
        Scenes::onUnloaded.AddForever([](const std::string&) {
            if (Scenes::All().size() == 1) FreeAll(); // only the persistent scene is left
        });
    }
    std::map<std::pair<std::string_view, int>, PoolOfObjects> byKind;
};
Pools& ThePools() {
    static Pools pools;
    return pools;
}
std::string FolderOf(std::string_view kinds) {
    static const std::map<std::string_view, const char*> folders = {{"BulletType", "bullets"},
                                                                    {"Enemy", "enemies"},
                                                                    {"Bomb", "bombs"},
                                                                    {"Exp", "explosions"},
                                                                    {"GFXs", "effects"},
                                                                    {"Trap", "traps"},
                                                                    {"ProjectilesImpacts", "impacts"},
                                                                    {"Bonus", "bonuses"},
                                                                    {"Type", "pickups"},
                                                                    {"GiftBox_Type", "gift_boxes"}};
    const auto found = folders.find(kinds);
    return found == folders.end() ? std::string(kinds) : found->second;
}
}

PoolOfObjects& Of(const EnumTable& kinds, const EnumTable::Member& kind) {
    PoolOfObjects& pool = ThePools().byKind[{kinds.Name(), kind.value}];
    if (pool._template.empty()) pool._template = FolderOf(kinds.Name()) + "/" + kind.name;
    return pool;
}
void FreeAll() {
    for (auto& [kind, pool] : ThePools().byKind) pool.FreeAll();
}
}

void GFX::OnEnabled() {
    if (seconds > 0) EndIn(seconds);
}
Routine GFX::End(float time) {
    co_await Seconds(time);
    Object().SetActive(false);
}
