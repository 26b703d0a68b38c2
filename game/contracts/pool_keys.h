#pragma once

#include "engine/core/enums.h"

/// Types of pooled objects. Assets refer to them by name; saved games don't contain them.
namespace Pool {
ENUM(BulletType, none, bulletType1, bulletType2, bulletType3, bulletType4_ForBomb, bulletType5_projectile_laser_small, Bullet_Gun_01, Bullet_Gun_02,
     Bullet_Gun_03, Bullet_Gun_05 = 10, Bullet_Gun_07 = 12, Bullet_Gun_08, Bullet_Gun_09, Bullet_Gun_tank, BulletGunBossScorpion)
ENUM(Enemy, none, enemy_01_01, enemy_01_02, enemy_02_01, enemy_02_02, enemy_01_03, enemy_02_03, enemy_03_01, enemy_03_02, enemy_03_03,
     Car_Enemy_Boss_01, Car_Enemy_Boss_02, Car_Enemy_Boss_03, enemy_00_01, enemy_00_02, enemy_01_01_minion = 20, Car_Enemy_Boss_04 = 100,
     Car_Enemy_Boss_05, Car_Enemy_Accelerator = 200, Car_Enemy_Acid, Car_Enemy_Alternator, Car_Enemy_Ash, Car_Enemy_Catapult_01,
     Car_Enemy_Catapult_02, Car_Enemy_Catapult_03)
ENUM(Bomb, none, cherry_bomb1, bomb2, frag_bomb3, flame_bomb4, spider_bomb5, cluster_bomb6, blackWhole_bomb7, frag_bomb8, bomb9, bomb10Mine,
     Bomb_Minion_boss_1 = 100, Enemy_Bomb_Flame, Enemy_Bomb_Acid, Enemy_Bomb_01, Bomb_ForDroneBombastik = 200, Bomb_FromCar)
ENUM(Exp, none, exp1, exp2, explosion_aerial_brizant_medium, explosion_aerial_firework_medium, explosion_blazing_medium, explosion_brizant_big,
     explosion_brizant_low, explosion_brizant_medium, explosion_flash_medium, explosion_energy_evilBlack_big, explosion_accid_medium = 12,
     explosion_alien_death_01, explotion_shock = 16, explosion_fragment = 100)
ENUM(GFXs, GFX_shockCharges_blue = 11, gfx_bombPlace_player = 14, gfx_bombPlace_alien = 17, burning_blazingFire_medium = 100,
     burning_blazingFire_evilBlack_medium, gfx_Revive = 200, gfx_propBreak = 300)
ENUM(Trap, none, poison, long_duration_poison, explosion_with_flame)
ENUM(ProjectilesImpacts, none, laser_small_alien_impact, laser_small_impact, bullet_small_impact)
ENUM(Bonus, none, bonus_box_bombs, bonus_box_turbo, bonus_box_armor, bonus_box_rubies)
ENUM(FlamesOnCar, none, burning_blazingFire_medium, burning_blazingFire_evilBlack_medium)
}
