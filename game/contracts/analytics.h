#pragma once

#include "engine/core/enums.h"

/// Names under which events are sent to analytics.
namespace Contracts::Analytics {
ENUM(EventCategoty, none, video, car_upgrade, equipment, cars_owned, result_level, result_boss, daily_bonus, cross_promotion, gdpr, lobby, prem_shop,
     level, missions, box_on_level, controls, testroom, tutorial_flow_new, revive, secret_places, stars, rocket_parts, weekly_missions,
     level_mission_new, tutorial_flow, cinematics = 100, arena)
ENUM(EventAction, none, ads_watched, cars_owned, win, lose, daily_bonus, clicks, resources, cards, rewarded, interstitial, controls, boss1, boss2,
     testroom, tutorial_flow_new, boss3, revive, found, gdpr, stars, collected, weekly_missions, progression, tutorial_flow, skip_new,
     tutorial_skipped, tutorial_new, arena)
}
