#pragma once

#include "engine/ui/visuals.h"
#include "game/data/config/leagues.h"

/// A league's badge: a shield on the league's color. Made from the template `arena/badge`.
namespace LeagueBadge {
inline void Show(Box& badge, int leagueId) {
    const auto* league = LeaguesConfig::Instance().TryGetById(leagueId);
    badge.Object().SetActive(league != nullptr);
    if (Color color; league && ParseValue(color, league->ico)) badge.fill = color;
}
}
