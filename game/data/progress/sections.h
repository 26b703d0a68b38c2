#pragma once

#include "engine/core/fields.h"

#include <memory>

/// The sections of the saved game, one per row: the class, and three names. The first is used in code and in the copy in the player's
/// account, the second on the disk, the third on the developer's server. Sections without the third name aren't stored on that server.
#define PROGRESS_SECTIONS(SECTION)                                                                                                                   \
    SECTION(Game, game, p_game, game)                                                                                                                \
    SECTION(PremiumShop, premShop, p_premShop, premiumShop)                                                                                          \
    SECTION(WeeklyMission, weeklyMission, p_weeklyMission, weeklyMission)                                                                            \
    SECTION(Cinema, cinema, p_cinema, cinema)                                                                                                        \
    SECTION(Levels, levels, p_levels, levels)                                                                                                        \
    SECTION(Cars, cars, p_cars, cars)                                                                                                                \
    SECTION(Drones, drones, p_drones, drones)                                                                                                        \
    SECTION(Bombs, bombs, p_bombs, bombs)                                                                                                            \
    SECTION(Gadgets, gadgets, p_gadgets, gadgets)                                                                                                    \
    SECTION(Equipments, equipments, p_equipments, equipments)                                                                                        \
    SECTION(Achievements, achievements, p_achievements, achievements)                                                                                \
    SECTION(Settings, settings, p_settings, settings)                                                                                                \
    SECTION(Analitics, analitics, p_analitics, analitics)                                                                                            \
    SECTION(IdentifiedGiftBoxesManeger, identifiedGiftBoxesManager, _identifiedGiftBoxesManager, identifiedGiftBoxesManeger)                         \
    SECTION(SlotsBoxUnlockingManager, slotsBoxUnlockingManager, _slotsBoxUnlockingManager, )                                                         \
    SECTION(LibraryProgress, libraryProgressManager, _libraryProgressManager, libraryProgress)                                                       \
    SECTION(Tutorial, tutorial, _tutorial, tutorial)                                                                                                 \
    SECTION(RepeatOffers, repeatOffers, _repeatOffers, repeatOffers)                                                                                 \
    SECTION(CachedData, cachedData, _cachedData, cachedData)                                                                                         \
    SECTION(Arena, arena, _arena, )                                                                                                                  \
    SECTION(User, user, _user, )
