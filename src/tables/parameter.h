#pragma once

// The fixed numbers of the game's rules. Lengths of time are seconds, ids are items.
namespace qv::parameter {

inline constexpr int sync_vitality_gap = 360;         // one point of vitality comes back
inline constexpr int skill_level_up_chance_cd = 300;  // one skill point comes back

inline constexpr int default_normal_sweep_times = 10;
inline constexpr int default_elite_sweep_times = 3;
inline constexpr int pay_sweep_unit_price = 1;  // diamonds, without a sweep coin
inline constexpr int sweep_coin_id = 390;

// Free draws a day, and how long after a draw the next one is free.
inline constexpr int tavern_bronze_chance = 5;
inline constexpr int tavern_silver_chance = 1;
inline constexpr int tavern_gold_chance = 1;
inline constexpr int tavern_magic_chance = 1;
inline constexpr int tavern_bronze_cd = 600;
inline constexpr int tavern_silver_cd = 86400;
inline constexpr int tavern_gold_cd = 165600;
inline constexpr int tavern_magic_cd = 432000;

inline constexpr int universal_fragment_id = 335;
inline constexpr int experience_potion_id = 169;
inline constexpr int experience_creams_id = 218;
inline constexpr int starry_essence_id = 369;  // for enchanting, as the next one
inline constexpr int primal_essence_id = 370;
// Cards that an event takes, each for a prize of its kind.
inline constexpr int gold_card_id = 471;
inline constexpr int silver_card_id = 472;
inline constexpr int copper_card_id = 473;
inline constexpr int max_item_amount = 999;
inline constexpr int max_vitality_stock = 500;  // from here on no vitality is sold

inline constexpr int MaxChapter = 13;  // the last chapter of the campaign that is released, 14 at most
inline constexpr int team_level_max = 80;
inline constexpr int hero_max_star = 5;
inline constexpr int unit_max_rank = 10;
inline constexpr int display_equipale_hero_rank = unit_max_rank;
inline constexpr int join_excavate_hero_level_limit = 35;
inline constexpr int stren_health_ratio = 19;

inline constexpr const char* starshop_goodsname_small = "PARAMETER.SMALL_PLANET_DEBRIS_BOX";
inline constexpr const char* starshop_goodsname_middle = "PARAMETER.MEDIUM_STELLAR_SUITCASE";
inline constexpr const char* starshop_goodsname_large = "PARAMETER.LARGE_INTERSTELLAR_GALLERY";

}  // namespace qv::parameter
