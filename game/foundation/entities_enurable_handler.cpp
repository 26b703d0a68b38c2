#include "game/foundation/entities_enurable_handler.h"

#include <array>

namespace TeamsUtility {
std::span<const Teams> GetOpponentTeams(Teams team) {
    static const auto opponents = [] {
        std::vector<std::vector<Teams>> all;
        for (const Teams own : EnumValues<Teams>()) {
            all.emplace_back();
            for (const Teams other : EnumValues<Teams>())
                if (other != own) all.back().push_back(other);
        }
        return all;
    }();
    return opponents.at(size_t(team));
}
}

namespace ActorsTypesUtility {
std::span<const ActorType> GetActorTypesBy(bool alien, bool civil, bool player) {
    static const auto combinations = [] {
        using enum ActorType;
        std::array<std::vector<ActorType>, 8> all;
        for (size_t flags = 0; flags < all.size(); ++flags) {
            if (flags & 1) all[flags].insert(all[flags].end(), {Enemy, Boss, Minion, AlienWagon, AlienTurret});
            if (flags & 2) all[flags].insert(all[flags].end(), {Civil, Wagon});
            if (flags & 4) all[flags].push_back(Player);
        }
        return all;
    }();
    return combinations[size_t(alien) | size_t(civil) << 1 | size_t(player) << 2];
}
}
